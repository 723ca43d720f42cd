import { pictures, playHaptic } from '../../platform';
import { type NativeHandlerRegistration, registerNativeHandlers } from '../root/native/NativeHandlers';
import { ShimmerView } from '../ui/indicators/ShimmerView';
import { Audio, overrideAudioRecordingConfiguration } from './Audio';
import { deleteFile, saveFile, shareImage } from './files';
import { pickDocument, pickImage } from './pickFiles';
import { Sound } from './Sound';
import { setClipboardString } from './setClipboardString';
import { takePhoto } from './takePhoto';

/** The phone's services as the kit calls them. Loading this module registers them. */
export const defaultNativeHandlers = {
  Audio,
  compressImage: ({ compressImageQuality, uri }) => pictures.compress(uri, compressImageQuality),
  deleteFile,
  NativeShimmerView: ShimmerView,
  overrideAudioRecordingConfiguration,
  pickDocument,
  pickImage,
  saveFile,
  setClipboardString,
  shareImage,
  Sound,
  takePhoto,
  triggerHaptic: playHaptic,

  // The app asks for no access to the whole photo library: the phone's own picker needs none.
  getLocalAssetUri: async () => undefined,
  getPhotos: null,
  iOS14RefreshGallerySelection: null,
  oniOS14GalleryLibrarySelectionChange: null,
} satisfies NativeHandlerRegistration;

registerNativeHandlers({ ...defaultNativeHandlers, SDK: 'dravel-chat-phone' });
