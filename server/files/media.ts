import { openAsBlob } from 'node:fs';
import { ALL_FORMATS, CustomSource, Input } from 'mediabunny';
import sharp, { type FitEnum } from 'sharp';
import { type Turn, Workers } from '../core/FairQueue';

// Uploads come from outside: only the decoders for photos ever see them, not those for drawings and documents.
sharp.block({ operation: ['VipsForeignLoad'] });
sharp.unblock({
  operation: ['Jpeg', 'Png', 'Webp', 'Nsgif', 'Heif'].map((kind) => `VipsForeignLoad${kind}`),
});
// Its cache would keep deleted pictures open.
sharp.cache(false);

export interface Media {
  type: string;
  width?: number;
  height?: number;
}

async function inspectPicture(file: string): Promise<Media> {
  const { format, compression, autoOrient } = await sharp(file).metadata();
  const kind = format === 'heif' ? (compression === 'av1' ? 'avif' : 'heic') : format;
  return { type: `image/${kind}`, ...autoOrient };
}

// The table of contents of an hour's film is smaller. It is parsed in one go, while nobody else is served.
const MAX_INSPECTED_BYTES = 4 * 1024 * 1024;
// To find the main one, each is compared with all others.
const MAX_TRACKS = 100;

function rationed(content: Blob) {
  let left = MAX_INSPECTED_BYTES;
  return new CustomSource({
    getSize: () => content.size,
    async read(start, end) {
      left -= end - start;
      if (left < 0) throw new Error('Too much to inspect');
      return new Uint8Array(await content.slice(start, end).arrayBuffer());
    },
    prefetchProfile: 'fileSystem',
    handleUnhandledError: () => {},
  });
}

async function inspectRecording(file: string): Promise<Media | undefined> {
  const input = new Input({ source: rationed(await openAsBlob(file)), formats: ALL_FORMATS });
  try {
    const { mimeType } = await input.getFormat();
    if (!/^(video\/|audio\/|application\/ogg$)/.test(mimeType)) return undefined;
    if ((await input.getTracks()).length > MAX_TRACKS) return undefined;
    const video = await input.getPrimaryVideoTrack();
    // A container's own type says nothing of what it holds.
    const isSound = !video && (await input.getPrimaryAudioTrack());
    const type = isSound ? mimeType.replace(/^\w+/, 'audio').replace('quicktime', 'mp4') : mimeType;
    return { type, width: await video?.getDisplayWidth(), height: await video?.getDisplayHeight() };
  } finally {
    input.dispose();
  }
}

/** Tells a picture, video or sound by its bytes, never by its name; the size is the one it has when shown upright. */
export const inspectMedia = (file: string): Promise<Media | undefined> =>
  inspectPicture(file)
    .catch(() => inspectRecording(file))
    .catch(() => undefined);

const FITS = { clip: 'inside', crop: 'cover', fill: 'contain', scale: 'fill' } satisfies Record<
  string,
  keyof FitEnum
>;

export const RESIZE_MODES = Object.keys(FITS) as (keyof typeof FITS)[];

export interface Resize {
  w?: number;
  h?: number;
  resize: keyof typeof FITS;
}

// Encoding takes about five bytes for each pixel.
const MAX_SIDE = 4096;
// A file of a few kilobytes can unpack to a picture that takes a gigabyte.
const MAX_PIXELS = 25_000_000;

// Reading any file takes one of four threads, so some stay free. A heavy picture takes a quarter of a gigabyte.
const light = new Workers(2);
const heavy = new Workers(1);
const openers = new Workers(2);
const MAX_LIGHT_SIDE = 2048;

async function planResizing(source: string | Buffer, { w, h, resize }: Resize) {
  const picture = sharp(source, { autoOrient: true, failOn: 'error' });
  const { format, isProgressive, autoOrient } = await picture.metadata();
  // Only a plain JPEG, as cameras write it, is never held whole.
  const isStreamed = format === 'jpeg' && !isProgressive;
  if (!isStreamed && autoOrient.width * autoOrient.height > MAX_PIXELS)
    throw new Error('Too large to unpack');
  // "fill" would pad the smallest picture to whatever size is asked for.
  const width = Math.min(w ?? MAX_SIDE, autoOrient.width);
  const height = Math.min(h ?? MAX_SIDE, autoOrient.height);
  const scale = Math.min(1, MAX_SIDE / Math.max(width, height));
  picture
    .resize(Math.ceil(width * scale), Math.ceil(height * scale), { fit: w && h ? FITS[resize] : 'inside' })
    .webp({ quality: 82, effort: 2 });
  const isLight = isStreamed && Math.max(width, height) * scale <= MAX_LIGHT_SIDE;
  return { isLight, make: () => picture.toBuffer() };
}

/**
 * In its turn, has `take` make an upright WebP that is never larger than its source and carries none of its metadata.
 */
export async function resizePicture<Result>(
  source: string | Buffer,
  size: Resize,
  turn: Turn,
  take: (make: () => Promise<Buffer>) => Promise<Result>,
): Promise<Result> {
  const { isLight, make } = await openers.do(turn, () => planResizing(source, size));
  return (isLight ? light : heavy).do(turn, () => take(make));
}
