import { loadImage, seek, toJpeg, untilDrawn, withVideo } from './browserMedia';
import type { Pictures } from './types';

const PHOTO = /^image\/(jpeg|hei[cf])$/;
const STILL = { atSeconds: 0.1, longestSide: 1280, quality: 0.8 };

const sizeOf = (image: HTMLImageElement) => ({ height: image.naturalHeight, width: image.naturalWidth });

async function wholeAsJpeg(uri: string, quality: number) {
  const image = await loadImage(uri);
  return toJpeg(image, sizeOf(image), quality);
}

export const pictures: Pictures = {
  async compress(uri, quality) {
    const original = await (await fetch(uri)).blob();
    if (!PHOTO.test(original.type)) return uri;
    const copy = await wholeAsJpeg(uri, quality);
    return copy.size < original.size ? URL.createObjectURL(copy) : uri;
  },
  jpeg: async (uri, quality) => URL.createObjectURL(await wholeAsJpeg(uri, quality)),
  measure: (uri) => loadImage(uri).then(sizeOf),
  async square(uri, side, quality) {
    const image = await loadImage(uri);
    const { height, width } = sizeOf(image);
    const cut = Math.min(height, width);
    const middle = await createImageBitmap(image, (width - cut) / 2, (height - cut) / 2, cut, cut);
    const copy = await toJpeg(middle, { height: side, width: side }, quality).finally(() => middle.close());
    return URL.createObjectURL(copy);
  },
  videoStill: (uri) =>
    withVideo(uri, async (video) => {
      await seek(video, STILL.atSeconds);
      await untilDrawn(video);
      const { videoHeight, videoWidth } = video;
      const scale = Math.min(1, STILL.longestSide / Math.max(videoHeight, videoWidth));
      const size = { height: Math.round(videoHeight * scale), width: Math.round(videoWidth * scale) };
      return URL.createObjectURL(await toJpeg(video, size, STILL.quality));
    }),
};
