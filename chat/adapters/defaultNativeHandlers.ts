import { hasModule, pictures, playHaptic, VideoPlayerView } from '../../platform';
import { type NativeHandlerRegistration, registerNativeHandlers } from '../root/native/NativeHandlers';
import { ShimmerView } from '../ui/indicators/ShimmerView';
import { Audio, overrideAudioRecordingConfiguration } from './Audio';
import { deleteFile, saveFile, shareImage } from './files';
import { pickDocument, pickImage } from './pickFiles';
import { Sound } from './Sound';
import { setClipboardString } from './setClipboardString';
import { takePhoto } from './takePhoto';

const given = <Handler>(module: Parameters<typeof hasModule>[0], handler: Handler) =>
  hasModule(module) ? handler : null;

const compressImage: NativeHandlerRegistration['compressImage'] = ({ compressImageQuality, uri }) =>
  pictures.compress(uri, compressImageQuality);

/** The phone's services as the kit calls them, null where a build lacks the module. Loading this module registers them. */
export const defaultNativeHandlers = {
  Audio,
  compressImage: given('imageManipulator', compressImage),
  deleteFile: given('fileSystem', deleteFile),
  NativeShimmerView: ShimmerView,
  overrideAudioRecordingConfiguration,
  pickDocument: given('documentPicker', pickDocument),
  pickImage: given('imagePicker', pickImage),
  saveFile: given('fileSystem', saveFile),
  setClipboardString: given('clipboard', setClipboardString),
  shareImage: given('sharing', shareImage),
  Sound: { ...Sound, initializeSound: given('audio', Sound.initializeSound) },
  takePhoto: given('imagePicker', takePhoto),
  triggerHaptic: playHaptic,
  Video: given('video', VideoPlayerView),

  // The app asks for no access to the whole photo library: the phone's own picker needs none.
  getLocalAssetUri: async () => undefined,
  getPhotos: null,
  iOS14RefreshGallerySelection: null,
  oniOS14GalleryLibrarySelectionChange: null,
} satisfies NativeHandlerRegistration;

registerNativeHandlers({ ...defaultNativeHandlers, SDK: 'dravel-chat-phone' });
