import type { ComponentType } from 'react';
import { FileIcon, type FileIconProps } from './files/FileIcon';
import { FilePreview, type FilePreviewProps } from './files/FilePreview';
import { ImageLoadingIndicator } from './media/ImageLoadingIndicator';
import {
  AttachmentFileUploadProgressIndicator,
  type AttachmentFileUploadProgressIndicatorProps,
} from './upload/AttachmentFileUploadProgressIndicator';
import {
  AttachmentUploadIndicator,
  type AttachmentUploadIndicatorProps,
} from './upload/AttachmentUploadIndicator';

export interface AttachmentSlots {
  AttachmentFileUploadProgressIndicator: ComponentType<AttachmentFileUploadProgressIndicatorProps>;
  AttachmentUploadIndicator: ComponentType<AttachmentUploadIndicatorProps>;
  FileAttachmentIcon: ComponentType<FileIconProps>;
  FilePreview: ComponentType<FilePreviewProps>;
  ImageLoadingIndicator: ComponentType;
}

export const attachmentSlots: AttachmentSlots = {
  AttachmentFileUploadProgressIndicator,
  AttachmentUploadIndicator,
  FileAttachmentIcon: FileIcon,
  FilePreview,
  ImageLoadingIndicator,
};
