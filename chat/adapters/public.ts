export { AndroidAudioEncoder, AndroidOutputFormat, IOSAudioQuality, IOSOutputFormat } from './Audio';
export { defaultNativeHandlers } from './defaultNativeHandlers';
export {
  createGenerateVideoThumbnails,
  type VideoThumbnailResult,
} from './generateThumbnails';
