import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import { getThumbnailAsync } from 'expo-video-thumbnails';
import { Image } from 'react-native';
import type { Pictures } from './types';

const PHOTO = /\.(jpe?g|hei[cf])$/i;

export const pictures: Pictures = {
  async compress(uri, quality) {
    if (!PHOTO.test(uri)) return uri;
    // Left to the garbage collector, the bitmaps of ten photos would be in memory together.
    const context = ImageManipulator.manipulate(uri);
    const image = await context.renderAsync().finally(() => context.release());
    const copy = await image
      .saveAsync({ compress: quality, format: SaveFormat.JPEG })
      .finally(() => image.release());
    return copy.uri;
  },
  measure: (uri) => Image.getSize(uri),
  videoStill: async (uri) => (await getThumbnailAsync(uri, { quality: 0.8 })).uri,
};
