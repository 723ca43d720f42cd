/*
 * Collects the platform's functions and those of the neighbouring adapters into one table and
 * passes it on for registration. Entries that rest on an optional module are checked once, at
 * load; others, such as those for recording and the photo library, settle in their own files
 * whether they are null.
 */
import {
  ConversationList,
  hasModule,
  nativeUploader,
  pictures,
  playHaptic,
  VideoPlayerView,
} from '../../platform';
import { type NativeHandlerRegistration, registerNativeHandlers } from '../root/native/NativeHandlers';
import { ShimmerView } from '../ui/indicators/ShimmerView';
import { Audio, overrideAudioRecordingConfiguration } from './Audio';
import { deleteFile, saveFile, shareImage } from './files';
import {
  getLocalAssetUri,
  getPhotos,
  iOS14RefreshGallerySelection,
  oniOS14GalleryLibrarySelectionChange,
} from './getPhotos';
import { pickDocument, pickImage } from './pickFiles';
import { Sound } from './Sound';
import { setClipboardString } from './setClipboardString';
import { takePhoto } from './takePhoto';
import { createNativeMultipartUpload } from './upload/createNativeMultipartUpload';
import { createNativeMultipartUploader } from './upload/createNativeMultipartUploader';

/**
 * Answers the handler itself or null, so a caller can test for a feature before offering it.
 */
const given = <Handler>(module: Parameters<typeof hasModule>[0], handler: Handler) =>
  hasModule(module) ? handler : null;

/**
 * Only the address and the quality are used; a height and width that come with the request change
 * nothing.
 */
const compressImage: NativeHandlerRegistration['compressImage'] = ({ compressImageQuality, uri }) =>
  pictures.compress(uri, compressImageQuality);

/**
 * Unlike the checked entries, a missing upload is left out of the table below altogether instead
 * of standing there as null, because spreading a falsy value adds no key.
 */
const multipartUpload = createNativeMultipartUpload({
  getLocalAssetUri,
  uploadMultipart: createNativeMultipartUploader(nativeUploader),
});

/** The phone's services as the kit calls them, null where a build lacks the module. Loading this module registers them. */
export const defaultNativeHandlers = {
  Audio,
  compressImage: given('imageManipulator', compressImage),
  deleteFile: given('fileSystem', deleteFile),
  FlatList: ConversationList,
  getLocalAssetUri,
  getPhotos,
  iOS14RefreshGallerySelection,
  ...(multipartUpload && { multipartUpload }),
  NativeShimmerView: ShimmerView,
  oniOS14GalleryLibrarySelectionChange,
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
} satisfies NativeHandlerRegistration;

// The SDK name is added only to what is registered; the exported table does not have it.
registerNativeHandlers({ ...defaultNativeHandlers, SDK: 'dravel-chat-phone' });
