import { ImageManipulator, type ImageManipulatorContext, SaveFormat } from 'expo-image-manipulator';
import { getThumbnailAsync } from 'expo-video-thumbnails';
import { Image } from 'react-native';
import type { Pictures } from './types';

const PHOTO = /\.(jpe?g|hei[cf])$/i;

// Left to the garbage collector, the bitmaps of ten photos would be in memory together.
async function save(context: ImageManipulatorContext, quality: number, format = SaveFormat.JPEG) {
  const image = await context.renderAsync().finally(() => context.release());
  const copy = await image.saveAsync({ compress: quality, format }).finally(() => image.release());
  return copy.uri;
}

const jpeg = (uri: string, quality: number) => save(ImageManipulator.manipulate(uri), quality);

export const pictures: Pictures = {
  compress: async (uri, quality) => (PHOTO.test(uri) ? jpeg(uri, quality) : uri),
  jpeg,
  measure: (uri) => Image.getSize(uri),
  // The phone's picker has already cut it square. Its JPEG would make a clear ground black.
  square: (uri, side, quality) =>
    save(
      ImageManipulator.manipulate(uri).resize({ width: side }),
      quality,
      PHOTO.test(uri) ? SaveFormat.JPEG : SaveFormat.PNG,
    ),
  videoStill: async (uri) => (await getThumbnailAsync(uri, { quality: 0.8 })).uri,
};
