import type { ComponentType } from 'react';
import {
  CircularProgressIndicator,
  type CircularProgressIndicatorProps,
} from './progress/CircularProgressIndicator';
import {
  MediaUploadProgressOverlay,
  type MediaUploadProgressOverlayProps,
} from './progress/MediaUploadProgressOverlay';
import { Reply, type ReplyProps } from './reply/Reply';

export interface ComposerSlots {
  CircularProgressIndicator: ComponentType<CircularProgressIndicatorProps>;
  MediaUploadProgressOverlay: ComponentType<MediaUploadProgressOverlayProps>;
  Reply: ComponentType<ReplyProps>;
}

export const composerSlots: ComposerSlots = {
  CircularProgressIndicator,
  MediaUploadProgressOverlay,
  Reply,
};
