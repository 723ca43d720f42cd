import type { ComponentType } from 'react';
import { FileIcon, type FileIconProps } from './files/FileIcon';
import { FilePreview, type FilePreviewProps } from './files/FilePreview';
import { ImageLoadingIndicator } from './media/ImageLoadingIndicator';

export interface AttachmentSlots {
  FileAttachmentIcon: ComponentType<FileIconProps>;
  FilePreview: ComponentType<FilePreviewProps>;
  ImageLoadingIndicator: ComponentType;
}

export const attachmentSlots: AttachmentSlots = {
  FileAttachmentIcon: FileIcon,
  FilePreview,
  ImageLoadingIndicator,
};
