/*
 * Shares one attachment picker's settings and store with the views below a provider. The provider
 * takes the settings from its `value`, adds the store it made at its first draw, fills in missing
 * insets and passes the merged record down. Views read that record through the hook, which hands
 * `useRequiredContext` a message naming the Channel component.
 */
import { type PropsWithChildren, type RefObject, useMemo, useState } from 'react';
import { AttachmentPickerStore } from '../AttachmentPickerStore';
import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

export interface AttachmentPickerSheet {
  close: () => void;
  snapToIndex: (index: number) => void;
}

/** What the channel screen says of its picker. */
export interface AttachmentPickerSettings {
  attachmentPickerBottomSheetHeight: number;
  attachmentSelectionBarHeight: number;
  bottomInset?: number;
  bottomSheetRef: RefObject<AttachmentPickerSheet | null>;
  closePicker: () => void;
  /** The kit's own picker is off. */
  disableAttachmentPicker: boolean;
  numberOfAttachmentImagesToLoadPerCall: number;
  numberOfAttachmentPickerImageColumns: number;
  openPicker: () => void;
  shouldRenderAttachmentPicker: boolean;
  topInset?: number;
}

export interface AttachmentPickerContextValue extends AttachmentPickerSettings {
  attachmentPickerStore: AttachmentPickerStore;
  bottomInset: number;
  topInset: number;
}

const MISSING = withDocumentation(
  'The useAttachmentPickerContext hook was called outside the AttachmentPickerContext provider. Make sure you have configured Channel component correctly',
);

export const AttachmentPickerContext =
  createScopedContext<AttachmentPickerContextValue>('AttachmentPickerContext');
export const useAttachmentPickerContext = () => useRequiredContext(AttachmentPickerContext, MISSING);

/** Completes the settings with a store that lives as long as the provider. */
export function AttachmentPickerProvider({
  children,
  value,
}: PropsWithChildren<{ value?: AttachmentPickerSettings }>) {
  const [attachmentPickerStore] = useState(() => new AttachmentPickerStore());
  // Keyed on the identity of `value`: a caller that builds a new settings object at each draw also
  // makes a new record each time, and so redraws the readers.
  const completed = useMemo(() => {
    // The insets are taken out before the spread, so an explicit `undefined` cannot overwrite the
    // zero: `{ topInset: 44, bottomInset: undefined }` gives 44 and 0.
    const { bottomInset = 0, topInset = 0, ...settings } = value ?? {};
    return { bottomInset, topInset, attachmentPickerStore, ...settings } as AttachmentPickerContextValue;
  }, [attachmentPickerStore, value]);
  return <AttachmentPickerContext value={completed}>{children}</AttachmentPickerContext>;
}
