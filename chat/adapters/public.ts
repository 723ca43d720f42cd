export { AndroidAudioEncoder, AndroidOutputFormat, IOSAudioQuality, IOSOutputFormat } from './Audio';
export { defaultNativeHandlers } from './defaultNativeHandlers';
export {
  createGenerateVideoThumbnails,
  generateThumbnails,
  type VideoThumbnailResult,
} from './generateThumbnails';
