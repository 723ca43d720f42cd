/*
 * Reads the phone's photo library page by page and turns its assets into picked files with stills
 * for the videos. Access is settled before the first read, and any failure on the way comes out as
 * one error with its cause. Where the platform has no library, the exported handlers are null,
 * except for the address lookup.
 */
import type { PickedFile } from '../../clients/chat';
import { type LibraryAsset, type PhotoLibrary, photoLibrary } from '../../platform';
import type { NativeHandlerTable, PhotoPage } from '../root/native/types';
import { generateThumbnails } from './generateThumbnails';
import { isVideo, toPickedFile } from './pickedFiles';

const ADVICE =
  "Reading the whole photo library needs a wide permission. The phone's own picker (expo-image-picker) needs none: consider it in place of expo-media-library.";

/** On Android an asset's own address is that of its file. */
export const getLocalAssetUri = async (_assetId: string): Promise<string | undefined> => undefined;

async function toLibraryFile(asset: LibraryAsset): Promise<PickedFile> {
  const { duration, filename: name, height, id, mediaType, width } = asset;
  // An empty answer falls back to the address that the library gave.
  const uri = (await getLocalAssetUri(id)) || asset.uri;
  const unknownType = mediaType === 'video' ? 'video/*' : 'image/*';
  // The library counts in seconds: 7.2 becomes 7200 milliseconds. The second argument is the type
  // for a file whose own cannot be told.
  return toPickedFile({ duration: Math.round(duration * 1000), height, name, uri, width }, unknownType);
}

async function readPage(library: PhotoLibrary, page: { after?: string; first: number }): Promise<PhotoPage> {
  let access = await library.access();
  // Prompts only if access is not granted yet, and keeps the newer answer, from which the limit is
  // read below.
  if (access.status !== 'granted') access = await library.askForAccess();
  if (access.status !== 'granted') throw new Error('Access to the photo library was refused.');

  const { assets, endCursor, hasNextPage } = await library.page(page);
  const files = await Promise.all(assets.map(toLibraryFile));
  // Photos contribute an empty list, which flatMap removes, so only videos are asked for stills.
  const stills = await generateThumbnails(files.flatMap((file) => (isVideo(file) && file.uri) || []));
  // Stills are looked up by address, so the order of the page is kept. A photo, or a video whose
  // still failed, has thumb_url undefined.
  return {
    assets: files.map((file) => ({ ...file, thumb_url: stills[file.uri]?.uri ?? undefined })),
    endCursor,
    hasNextPage,
    iOSLimited: access.accessPrivileges === 'limited',
  };
}

const photosOf = (library: PhotoLibrary) => async (page: { after?: string; first: number }) => {
  // Once for each look into the library: its further pages would only fill the log.
  if (!page.after) console.warn(ADVICE);
  try {
    // Awaited here, since a rejection of a promise returned as it is would pass by the catch.
    return await readPage(library, page);
  } catch (cause) {
    throw new Error('getPhotos Error', { cause });
  }
};

export const getPhotos: NativeHandlerTable['getPhotos'] = photoLibrary ? photosOf(photoLibrary) : null;

// Only another platform widens a limited selection from within an app, and tells of its changes.
export const iOS14RefreshGallerySelection: NativeHandlerTable['iOS14RefreshGallerySelection'] = photoLibrary
  ? async () => {}
  : null;

export const oniOS14GalleryLibrarySelectionChange: NativeHandlerTable['oniOS14GalleryLibrarySelectionChange'] =
  photoLibrary ? () => ({ unsubscribe() {} }) : null;
