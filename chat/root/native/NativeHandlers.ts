import { ConversationList } from '../../../platform';
import type { AudioRecordingConfiguration } from './mediaTypes';
import type { NativeHandlerTable } from './types';

function notRegistered(): never {
  throw new Error('Native handler was not registered, you should import chat/index.ts or chat/adapters');
}

/** The kit's one seam to the phone. The adapters fill it while the kit loads, so read a member when it is needed. */
export const NativeHandlers: NativeHandlerTable = {
  Audio: null,
  compressImage: notRegistered,
  deleteFile: notRegistered,
  FlatList: ConversationList,
  getLocalAssetUri: notRegistered,
  getPhotos: notRegistered,
  iOS14RefreshGallerySelection: notRegistered,
  multipartUpload: notRegistered,
  NativeShimmerView: null,
  oniOS14GalleryLibrarySelectionChange: notRegistered,
  PerfText: null,
  pickDocument: notRegistered,
  pickImage: notRegistered,
  saveFile: notRegistered,
  SDK: '',
  setClipboardString: notRegistered,
  shareImage: notRegistered,
  Sound: null,
  takePhoto: notRegistered,
  triggerHaptic: notRegistered,
  Video: null,
};

export interface NativeHandlerRegistration extends Partial<Omit<NativeHandlerTable, 'compressImage'>> {
  compressImage?: NativeHandlerTable['compressImage'] | null;
  /** Rewrites the recording configuration of `Audio`, also of one registered earlier. */
  overrideAudioRecordingConfiguration?:
    | ((current: AudioRecordingConfiguration) => AudioRecordingConfiguration)
    | null;
}

const NEVER_EMPTIED = new Set(['compressImage', 'SDK', 'Sound']);

/** Replaces the members that `handlers` gives. Null says that the phone lacks a service, and turns its probe false. */
export function registerNativeHandlers({
  overrideAudioRecordingConfiguration,
  ...handlers
}: NativeHandlerRegistration) {
  const given = Object.entries(handlers).filter(([name, handler]) =>
    NEVER_EMPTIED.has(name) ? Boolean(handler) : handler !== undefined,
  );
  Object.assign(NativeHandlers, Object.fromEntries(given));

  const { Audio } = NativeHandlers;
  if (Audio && overrideAudioRecordingConfiguration) {
    Audio.audioRecordingConfiguration = overrideAudioRecordingConfiguration(
      Audio.audioRecordingConfiguration,
    );
  }
}

/** Offers to widen a limited photo selection, through the handler registered at the time of the call. */
export const iOS14RefreshGallerySelection = () =>
  (NativeHandlers.iOS14RefreshGallerySelection ?? notRegistered)();

export const isImagePickerAvailable = () => Boolean(NativeHandlers.takePhoto);
export const isDocumentPickerAvailable = () => Boolean(NativeHandlers.pickDocument);
export const isClipboardAvailable = () => Boolean(NativeHandlers.setClipboardString);
export const isVideoPlayerAvailable = () => Boolean(NativeHandlers.Video);
export const isShareImageAvailable = () => Boolean(NativeHandlers.shareImage);
export const isFileSystemAvailable = () => Boolean(NativeHandlers.saveFile ?? NativeHandlers.deleteFile);
/** @public The kit's own views are silent on a phone that cannot tremble, and need not ask. */
export const isHapticFeedbackAvailable = () => Boolean(NativeHandlers.triggerHaptic);
export const isAudioRecorderAvailable = () => Boolean(NativeHandlers.Audio?.startRecording);
export const isSoundPackageAvailable = () =>
  Boolean(NativeHandlers.Sound?.Player ?? NativeHandlers.Sound?.initializeSound);

export const isImageMediaLibraryAvailable = () =>
  Boolean(
    NativeHandlers.getPhotos &&
      NativeHandlers.iOS14RefreshGallerySelection &&
      NativeHandlers.oniOS14GalleryLibrarySelectionChange &&
      NativeHandlers.getLocalAssetUri,
  );

export const isNativeMultipartUploadAvailable = () =>
  Boolean(NativeHandlers.multipartUpload) && NativeHandlers.multipartUpload !== notRegistered;
