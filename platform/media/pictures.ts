import { Image } from 'react-native';
import { moduleOf } from '../optionalModules';
import type { Pictures } from './types';

const PHOTO = /\.(jpe?g|hei[cf])$/i;

async function saveCopy(uri: string, quality: number, format: 'JPEG' | 'PNG' = 'JPEG', width?: number) {
  const { ImageManipulator, SaveFormat } = moduleOf('imageManipulator');
  const whole = ImageManipulator.manipulate(uri);
  const context = width ? whole.resize({ width }) : whole;
  // Left to the garbage collector, the bitmaps of ten photos would be in memory together.
  const image = await context.renderAsync().finally(() => context.release());
  const copy = await image
    .saveAsync({ compress: quality, format: SaveFormat[format] })
    .finally(() => image.release());
  return copy.uri;
}

export const pictures: Pictures = {
  compress: async (uri, quality) => (PHOTO.test(uri) ? saveCopy(uri, quality) : uri),
  jpeg: saveCopy,
  measure: (uri) => Image.getSize(uri),
  // The phone's picker has already cut it square. Its JPEG would make a clear ground black.
  square: (uri, side, quality) => saveCopy(uri, quality, PHOTO.test(uri) ? 'JPEG' : 'PNG', side),
  videoStill: async (uri) => (await moduleOf('videoThumbnails').getThumbnailAsync(uri, { quality: 0.8 })).uri,
};
