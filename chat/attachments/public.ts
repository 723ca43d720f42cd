export * from './Attachment';
export { AudioAttachment, type AudioAttachmentProps } from './audio/AudioAttachment';
export * from './files/FileAttachment';
export * from './files/FileAttachmentGroup';
export * from './files/FileIcon';
export * from './files/FilePreview';
export * from './files/UnsupportedAttachment';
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
export { clamp } from './gallery/geometry';
export { HasPinched, IsSwiping } from './gallery/gestures/useImageGalleryGestures';
export { ImageGallery, type ImageGalleryProps, ImageGalleryWithContext } from './gallery/ImageGallery';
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
export * from './links/URLPreview';
export { buildGallery, type GalleryTile } from './media/buildGallery';
export * from './media/Gallery';
export * from './media/GalleryImage';
export * from './media/getUrlOfImageAttachment';
export * from './media/ImageLoadingFailedIndicator';
export * from './media/ImageLoadingIndicator';
export * from './media/VideoThumbnail';
export * from './upload/AttachmentFileUploadProgressIndicator';
export * from './upload/AttachmentUploadIndicator';
export * from './upload/usePendingAttachmentUpload';
