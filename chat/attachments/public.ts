export { clamp } from '../../common';
export { Attachment, type AttachmentProps } from './Attachment';
export { AudioAttachment, type AudioAttachmentProps } from './audio/AudioAttachment';
export { FileAttachment, type FileAttachmentProps } from './files/FileAttachment';
export { FileAttachmentGroup, type FileAttachmentGroupProps } from './files/FileAttachmentGroup';
export { FileIcon, type FileIconProps } from './files/FileIcon';
export type { FilePreviewProps } from './files/FilePreview';
export type { UnsupportedAttachmentProps } from './files/UnsupportedAttachment';
export {
  ImageGalleryFooter,
  type ImageGalleryFooterProps,
  ImageGalleryFooterWithContext,
} from './gallery/bars/ImageGalleryFooter';
export { ImageGalleryHeader, type ImageGalleryHeaderProps } from './gallery/bars/ImageGalleryHeader';
export {
  ImageGalleryVideoControl,
  type ImageGalleryVideoControlProps,
} from './gallery/bars/ImageGalleryVideoControl';
export { HasPinched, IsSwiping } from './gallery/gestures/useImageGalleryGestures';
export {
  ImageGallery,
  type ImageGalleryProps,
  ImageGalleryWithContext,
  type ImageGalleryWithContextProps,
} from './gallery/ImageGallery';
export {
  ImageGalleryContext,
  type ImageGalleryContextValue,
  ImageGalleryProvider,
  useImageGalleryContext,
  useImageGalleryVideoPlayer,
} from './gallery/ImageGalleryContext';
export { ImageGalleryGrid, type ImageGalleryGridProps } from './gallery/ImageGalleryGrid';
export type { ImageGalleryAsset, ImageGalleryStateStore } from './gallery/ImageGalleryStateStore';
export { AnimatedGalleryImage, type AnimatedGalleryImageProps } from './gallery/slides/AnimatedGalleryImage';
export { AnimatedGalleryVideo, type AnimatedGalleryVideoProps } from './gallery/slides/AnimatedGalleryVideo';
export { Giphy, type GiphyProps } from './giphy/Giphy';
export { GiphyImage, type GiphyImageProps } from './giphy/GiphyImage';
export type { URLPreviewProps } from './links/LinkCard';
export { URLPreview, URLPreviewCompact } from './links/URLPreview';
export { buildGallery, type GalleryTile, type MediaGridLayout } from './media/buildGallery';
export { Gallery, type GalleryProps } from './media/Gallery';
export type { ImageLoadingFailedIndicatorProps } from './media/ImageLoadingFailedIndicator';
export { VideoThumbnail, type VideoThumbnailProps } from './media/VideoThumbnail';
export {
  AttachmentUploadIndicator,
  type AttachmentUploadIndicatorProps,
  AttachmentUploadIndicatorUI,
} from './upload/AttachmentUploadIndicator';
