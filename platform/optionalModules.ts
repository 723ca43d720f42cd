/*
 * The phone modules that the chat kit can do without. A build that lacks one throws when that module loads, and an
 * `import` cannot be guarded.
 */

import { requireNativeModule } from 'expo';
import type { MediaLibraryModule } from './media/types';

function load<Module>(name: string, feature: string, loadIt: () => Module): Module | undefined {
  try {
    return loadIt();
  } catch {
    console.log(`${name} is not installed. Installing it enables ${feature}.`);
    return undefined;
  }
}

const optionalModules = {
  audio: load<typeof import('expo-audio')>('expo-audio', 'playing and recording sound', () =>
    require('expo-audio'),
  ),
  clipboard: load<typeof import('expo-clipboard')>('expo-clipboard', 'copying to the clipboard', () =>
    require('expo-clipboard'),
  ),
  documentPicker: load<typeof import('expo-document-picker')>('expo-document-picker', 'the file picker', () =>
    require('expo-document-picker'),
  ),
  fileSystem: load<typeof import('expo-file-system')>('expo-file-system', 'saving and deleting files', () =>
    require('expo-file-system'),
  ),
  haptics: load<typeof import('expo-haptics')>('expo-haptics', 'haptic feedback', () =>
    require('expo-haptics'),
  ),
  imageManipulator: load<typeof import('expo-image-manipulator')>(
    'expo-image-manipulator',
    'compressing pictures',
    () => require('expo-image-manipulator'),
  ),
  imagePicker: load<typeof import('expo-image-picker')>(
    'expo-image-picker',
    'choosing and taking photos and videos',
    () => require('expo-image-picker'),
  ),
  keepAwake: load<typeof import('expo-keep-awake')>(
    'expo-keep-awake',
    'recording for longer than the screen stays on',
    () => require('expo-keep-awake'),
  ),
  // Asked for by its native name, since the package is not among ours: installing it adds its permissions to the app.
  mediaLibrary: load(
    'expo-media-library',
    "the photo library's grid, which the phone's own picker can replace",
    () => requireNativeModule<MediaLibraryModule>('ExpoMediaLibrary'),
  ),
  sharing: load<typeof import('expo-sharing')>('expo-sharing', 'sharing attachments', () =>
    require('expo-sharing'),
  ),
  video: load<typeof import('expo-video')>('expo-video', 'playing videos in the app', () =>
    require('expo-video'),
  ),
  videoThumbnails: load<typeof import('expo-video-thumbnails')>(
    'expo-video-thumbnails',
    'stills of videos',
    () => require('expo-video-thumbnails'),
  ),
};

/** Whether the service behind a module can be offered. */
export const hasModule = (name: keyof typeof optionalModules): boolean => Boolean(optionalModules[name]);

/** For a service that was offered. */
export function moduleOf<Name extends keyof typeof optionalModules>(name: Name) {
  const module = optionalModules[name];
  if (!module) throw new Error('This app was built without that feature.');
  return module;
}
