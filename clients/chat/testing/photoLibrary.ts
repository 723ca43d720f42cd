import type { PickedFile } from '../records';
import { makePickedFile } from './builders';
import { picture } from './picture';

/** Every seventh is a video. */
function assetAt(index: number): PickedFile {
  const still = `${picture(index)}#${index}`;
  if (index % 7 !== 4) return makePickedFile({ name: `${index}.jpg`, size: 0, uri: still });
  const video = { duration: 7200 + index * 1000, thumb_url: still, type: 'video/mp4' };
  return makePickedFile({ ...video, name: `${index}.mp4`, size: 0, uri: `file:///${index}.mp4` });
}

/** Reads pages of a made-up photo library, as the kit's handler `getPhotos` does. */
export const makePhotoLibrary =
  (count: number, iOSLimited = false) =>
  async ({ after = '0', first }: { after?: string; first: number }) => {
    const start = Number(after);
    const end = Math.min(start + first, count);
    const assets = Array.from({ length: end - start }, (_, at) => assetAt(start + at));
    return { assets, endCursor: String(end), hasNextPage: end < count, iOSLimited };
  };
