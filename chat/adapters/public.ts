export { defaultNativeHandlers } from './defaultNativeHandlers';
export {
  createGenerateVideoThumbnails,
  generateThumbnails,
  type VideoThumbnailResult,
} from './generateThumbnails';
