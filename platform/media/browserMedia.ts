import type { PixelSize } from './types';

// A browser may neither decode a video nor say that it cannot.
const PATIENCE_MS = 10_000;

function reach(video: HTMLVideoElement, event: 'loadedmetadata' | 'seeked') {
  let timer: ReturnType<typeof setTimeout>;
  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error('The video cannot be read.'));
    timer = setTimeout(fail, PATIENCE_MS);
    video.onerror = fail;
    video.addEventListener(event, resolve, { once: true });
  }).finally(() => clearTimeout(timer));
}

export function seek(video: HTMLVideoElement, seconds: number) {
  video.currentTime = seconds;
  return reach(video, 'seeked');
}

const LOOKS = { side: 8, pauseMs: 100, count: 10 };

/** Safari tells of a sought place before its frame can be drawn, which is black until then. */
export async function untilDrawn(video: HTMLVideoElement) {
  const { side, pauseMs, count } = LOOKS;
  const canvas = Object.assign(document.createElement('canvas'), { height: side, width: side });
  const context = canvas.getContext('2d', { willReadFrequently: true });
  for (let look = 0; context && look < count; look++) {
    context.drawImage(video, 0, 0, side, side);
    const { data } = context.getImageData(0, 0, side, side);
    if (data.some((value, index) => index % 4 < 3 && value > 0)) return;
    await new Promise((resolve) => setTimeout(resolve, pauseMs));
  }
}

/** Lends a video whose size is known, and gives its decoder back afterwards. */
export async function withVideo<Result>(uri: string, read: (video: HTMLVideoElement) => Promise<Result>) {
  const video = document.createElement('video');
  Object.assign(video, { muted: true, playsInline: true, preload: 'auto', src: uri });
  try {
    await reach(video, 'loadedmetadata');
    return await read(video);
  } finally {
    video.removeAttribute('src');
    video.load();
  }
}

export const measureVideo = (uri: string) =>
  withVideo(uri, async (video) => {
    // What a browser has recorded tells its length only once its end was sought.
    if (!Number.isFinite(video.duration)) await seek(video, Number.MAX_SAFE_INTEGER);
    const duration = Number.isFinite(video.duration) ? Math.round(video.duration * 1000) : undefined;
    return { duration, height: video.videoHeight, width: video.videoWidth };
  });

export function loadImage(uri: string) {
  return new Promise<HTMLImageElement>((resolve, reject) => {
    const image = new Image();
    image.onload = () => resolve(image);
    image.onerror = () => reject(new Error('The picture cannot be read.'));
    image.src = uri;
  });
}

export async function toJpeg(source: CanvasImageSource, { height, width }: PixelSize, quality: number) {
  const canvas = Object.assign(document.createElement('canvas'), { height, width });
  const context = canvas.getContext('2d');
  if (context) {
    // A JPEG has no clear ground, and would make it black.
    context.fillStyle = 'white';
    context.fillRect(0, 0, width, height);
    context.imageSmoothingQuality = 'high';
    context.drawImage(source, 0, 0, width, height);
  }
  const jpeg = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
  if (!jpeg) throw new Error('The picture cannot be drawn.');
  return jpeg;
}
