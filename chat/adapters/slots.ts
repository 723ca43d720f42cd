/*
 * Names the parts of the picker that are reached through slots, and gives each its default
 * component. The interface fixes the props that a replacement receives, so it must change together
 * with the default it describes.
 */
import type { ComponentType } from 'react';
import { AttachmentPicker } from './picker/AttachmentPicker';
import { AttachmentPickerContent } from './picker/AttachmentPickerContent';
import type { AttachmentPickerContentProps } from './picker/AttachmentPickerGenericContent';
import {
  ImageOverlaySelectedComponent,
  type ImageOverlaySelectedComponentProps,
} from './picker/AttachmentPickerItem';
import { AttachmentPickerSelectionBar } from './picker/AttachmentPickerSelectionBar';

export interface PickerSlots {
  /** How the channel's shell reaches the sheet. An app replaces its bar and its content. */
  AttachmentPicker: ComponentType;
  AttachmentPickerContent: ComponentType<AttachmentPickerContentProps>;
  AttachmentPickerSelectionBar: ComponentType;
  ImageOverlaySelectedComponent: ComponentType<ImageOverlaySelectedComponentProps>;
}

/**
 * The keys are the components' own names, so renaming an import here would rename its slot too.
 */
export const pickerSlots: PickerSlots = {
  AttachmentPicker,
  AttachmentPickerContent,
  AttachmentPickerSelectionBar,
  ImageOverlaySelectedComponent,
};
