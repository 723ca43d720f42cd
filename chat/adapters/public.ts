export { AndroidAudioEncoder, AndroidOutputFormat, IOSAudioQuality, IOSOutputFormat } from './Audio';
export { defaultNativeHandlers } from './defaultNativeHandlers';
export {
  createGenerateVideoThumbnails,
  type VideoThumbnailResult,
} from './generateThumbnails';
export {
  AttachmentCommandNativePickerItem,
  AttachmentCommandPicker,
  AttachmentCommandPickerItem,
  type AttachmentCommandPickerItemProps,
} from './picker/AttachmentCommandPicker';
export { AttachmentMediaPicker, AttachmentMediaPickerIcon } from './picker/AttachmentMediaPicker';
export { AttachmentPicker } from './picker/AttachmentPicker';
export {
  AttachmentCameraPicker,
  type AttachmentCameraPickerProps,
  AttachmentFilePicker,
  AttachmentPickerContent,
  AttachmentPollPicker,
} from './picker/AttachmentPickerContent';
export {
  type AttachmentPickerContentProps,
  AttachmentPickerGenericContent,
  type AttachmentPickerGenericContentProps,
} from './picker/AttachmentPickerGenericContent';
export {
  ImageOverlaySelectedComponent,
  type ImageOverlaySelectedComponentProps,
  renderAttachmentPickerItem,
} from './picker/AttachmentPickerItem';
export {
  AttachmentPickerSelectionBar,
  AttachmentTypePickerButton,
  type AttachmentTypePickerButtonProps,
  CameraPickerButton,
  CommandsPickerButton,
  FilePickerButton,
  MediaPickerButton,
  PollPickerButton,
} from './picker/AttachmentPickerSelectionBar';
export { IOS_LIMITED_DEEPLINK, isIosLimited, type PickerEntry } from './picker/PhotoPager';
export { recoverPhoto } from './takePhoto';
export {
  createNativeMultipartUpload,
  type NativeMultipartUploadOptions,
} from './upload/createNativeMultipartUpload';
export {
  createNativeMultipartUploader,
  type NativeMultipartUploader,
} from './upload/createNativeMultipartUploader';
