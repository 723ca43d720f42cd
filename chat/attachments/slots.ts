/*
 * Ties each replaceable piece of the attachment UI to a slot name. The interface fixes which props
 * a component in that slot must accept, and the object below fills the slots with the kit's own
 * components. Both have to change together when a slot is added or renamed.
 */
import type { ComponentType } from 'react';
import type { Piece } from '../root/components/Piece';
import { Attachment, type AttachmentProps } from './Attachment';
import { AudioAttachment, type AudioAttachmentProps } from './audio/AudioAttachment';
import { FileAttachment, type FileAttachmentProps } from './files/FileAttachment';
import { FileAttachmentGroup, type FileAttachmentGroupProps } from './files/FileAttachmentGroup';
import { FileIcon, type FileIconProps } from './files/FileIcon';
import { FilePreview, type FilePreviewProps } from './files/FilePreview';
import { UnsupportedAttachment, type UnsupportedAttachmentProps } from './files/UnsupportedAttachment';
import { ImageGalleryFooter, type ImageGalleryFooterProps } from './gallery/bars/ImageGalleryFooter';
import { ImageGalleryHeader, type ImageGalleryHeaderProps } from './gallery/bars/ImageGalleryHeader';
import {
  ImageGalleryVideoControl,
  type ImageGalleryVideoControlProps,
} from './gallery/bars/ImageGalleryVideoControl';
import { ImageGalleryGrid, type ImageGalleryGridProps } from './gallery/ImageGalleryGrid';
import { Giphy, type GiphyProps } from './giphy/Giphy';
import type { URLPreviewProps } from './links/LinkCard';
import { URLPreview, URLPreviewCompact } from './links/URLPreview';
import { Gallery, type GalleryProps } from './media/Gallery';
import {
  ImageLoadingFailedIndicator,
  type ImageLoadingFailedIndicatorProps,
} from './media/ImageLoadingFailedIndicator';
import { ImageLoadingIndicator } from './media/ImageLoadingIndicator';
import { VideoThumbnail, type VideoThumbnailProps } from './media/VideoThumbnail';
import {
  AttachmentUploadIndicator,
  type AttachmentUploadIndicatorProps,
} from './upload/AttachmentUploadIndicator';

export interface AttachmentSlots {
  Attachment: ComponentType<AttachmentProps>;
  /**
   * The string keys in the second type argument must be props of the component's own type, so
   * renaming such a prop means changing it here as well.
   */
  AttachmentUploadIndicator: Piece<AttachmentUploadIndicatorProps, 'localId' | 'sourceUrl' | 'variant'>;
  AudioAttachment: ComponentType<AudioAttachmentProps>;
  FileAttachment: Piece<FileAttachmentProps, 'attachment'>;
  FileAttachmentGroup: Piece<FileAttachmentGroupProps>;
  FileAttachmentIcon: ComponentType<FileIconProps>;
  FilePreview: Piece<
    FilePreviewProps,
    'attachment' | 'attachmentIconSize' | 'indicator' | 'styles' | 'titleNumberOfLines'
  >;
  /**
   * Required turns the optional gallery props into ones this slot's type counts as given.
   */
  Gallery: Piece<Required<GalleryProps>, 'images' | 'videos'>;
  Giphy: Piece<GiphyProps, 'attachment'>;
  /**
   * This slot and the three after it accept null as well as a component, so code that reads them
   * has to handle null before rendering.
   */
  ImageGalleryFooter: ComponentType<ImageGalleryFooterProps> | null;
  ImageGalleryGrid: ComponentType<ImageGalleryGridProps> | null;
  ImageGalleryHeader: ComponentType<ImageGalleryHeaderProps> | null;
  ImageGalleryVideoControls: ComponentType<ImageGalleryVideoControlProps> | null;
  ImageLoadingFailedIndicator: ComponentType<ImageLoadingFailedIndicatorProps>;
  /**
   * Declares no props of its own, unlike the failed indicator above.
   */
  ImageLoadingIndicator: ComponentType;
  UnsupportedAttachment: Piece<UnsupportedAttachmentProps, 'attachment'>;
  UrlPreview: Piece<URLPreviewProps, 'attachment'>;
  URLPreviewCompact: Piece<URLPreviewProps, 'attachment'>;
  VideoThumbnail: Piece<VideoThumbnailProps, 'localId' | 'style' | 'thumb_url'>;
}

/**
 * The annotation makes a missing or misspelt slot a type error, and keeps null in the type of the
 * four gallery slots although each has a component here. Three slot names differ from their
 * component: FileAttachmentIcon, ImageGalleryVideoControls and UrlPreview. Note the casing of
 * UrlPreview beside URLPreviewCompact.
 */
export const attachmentSlots: AttachmentSlots = {
  Attachment,
  AttachmentUploadIndicator,
  AudioAttachment,
  FileAttachment,
  FileAttachmentGroup,
  FileAttachmentIcon: FileIcon,
  FilePreview,
  Gallery,
  Giphy,
  ImageGalleryFooter,
  ImageGalleryGrid,
  ImageGalleryHeader,
  ImageGalleryVideoControls: ImageGalleryVideoControl,
  ImageLoadingFailedIndicator,
  ImageLoadingIndicator,
  UnsupportedAttachment,
  UrlPreview: URLPreview,
  URLPreviewCompact,
  VideoThumbnail,
};
