/*
 * Runs the registered handlers in a real browser with files made on the spot: a photo marked as
 * turned, a short video and a silent sound. File dialogs are answered by a click listener that
 * must be set before the handler is called. Results are judged by reading their addresses back,
 * for size, text or the colour of a pixel. Spies are undone after each test, so that the next one
 * meets the browser's own functions.
 */
import {
  AudioBufferSource,
  BufferTarget,
  CanvasSource,
  Output,
  WavOutputFormat,
  WebMOutputFormat,
} from 'mediabunny';
import { pictures } from '../../platform';
import { NativeHandlers } from '../root/native/NativeHandlers';
import { defaultNativeHandlers as handlers } from './defaultNativeHandlers';

/**
 * The left half is red and the right half blue, so one pixel tells which way round a copy is.
 */
function paint(width: number, height: number) {
  const canvas = new OffscreenCanvas(width, height);
  const pen = canvas.getContext('2d') as OffscreenCanvasRenderingContext2D;
  pen.fillStyle = 'red';
  pen.fillRect(0, 0, width / 2, height);
  pen.fillStyle = 'blue';
  pen.fillRect(width / 2, 0, width / 2, height);
  return canvas;
}

/** Stored 400 wide with its red half on the left, and marked to be turned so that red is on top. */
async function turnedPhoto() {
  const jpeg = await paint(400, 200).convertToBlob({ quality: 1, type: 'image/jpeg' });
  const exif = 'ffe10022 457869660000 4d4d002a00000008 0001 011200030000000100060000 00000000';
  // The pattern takes two digits at a time and passes over the spaces, so each pair becomes one
  // byte.
  const bytes = Uint8Array.from(exif.match(/\w\w/g) ?? [], (byte) => Number.parseInt(byte, 16));
  // The block is put in after the first two bytes, with which a JPEG begins, and the rest of the
  // picture follows unchanged.
  return new File([jpeg.slice(0, 2), bytes, jpeg.slice(2)], 'beach.jpg', { type: 'image/jpeg' });
}

async function twoSecondVideo() {
  const output = new Output({ format: new WebMOutputFormat(), target: new BufferTarget() });
  const frames = new CanvasSource(paint(320, 180), { bitrate: 200_000, codec: 'vp8' });
  output.addVideoTrack(frames);
  await output.start();
  // Four frames of half a second each, the last starting at 1.5, make the 2000 milliseconds that
  // are expected below.
  for (const second of [0, 0.5, 1, 1.5]) await frames.add(second, 0.5);
  await output.finalize();
  return new File([output.target.buffer ?? ''], 'steps.webm', { type: 'video/webm' });
}

async function twoSecondSong() {
  const output = new Output({ format: new WavOutputFormat(), target: new BufferTarget() });
  const silence = new AudioBufferSource({ codec: 'pcm-s16' });
  output.addAudioTrack(silence);
  await output.start();
  // 16,000 samples at 8000 a second last two seconds; a new buffer holds silence.
  await silence.add(new AudioBuffer({ length: 16_000, sampleRate: 8000 }));
  await output.finalize();
  return new File([output.target.buffer ?? ''], 'song.wav', { type: 'audio/wav' });
}

/**
 * Compares red and blue only, and wants one of them at 200 or more, which leaves room for lossy
 * compression. A pixel that could not be read counts as zero and so as 'dark'.
 */
async function colorAt(uri: string | undefined, x: number, y: number) {
  const bitmap = await createImageBitmap(await (await fetch(uri ?? '')).blob());
  const pen = new OffscreenCanvas(bitmap.width, bitmap.height).getContext('2d');
  pen?.drawImage(bitmap, 0, 0);
  const [red = 0, , blue = 0] = pen?.getImageData(x, y, 1, 1).data ?? [];
  if (Math.max(red, blue) < 200) return 'dark';
  return red > blue ? 'red' : 'blue';
}

/** Answers the next file dialog; without files it is cancelled. */
function willChoose(...files: File[]) {
  const answer = (event: Event) => {
    // Keeps the browser from opening its real dialog, which no test could answer.
    event.preventDefault();
    // A file input accepts only a FileList, and a DataTransfer is the way to build one.
    const choice = new DataTransfer();
    for (const file of files) choice.items.add(file);
    const input = Object.assign(event.target as HTMLInputElement, { files: choice.files });
    input.dispatchEvent(new Event(files.length ? 'change' : 'cancel'));
  };
  // Listens for one click only, so each dialog needs its own call. The click has to bubble up to
  // the document to be seen.
  document.addEventListener('click', answer, { once: true });
}

afterEach(() => vi.restoreAllMocks());

test('the adapters register themselves', () => {
  // This member is left out of the comparison; the others must be registered just as the table has
  // them.
  const { overrideAudioRecordingConfiguration: _appliedOnce, ...members } = handlers;
  expect(NativeHandlers).toMatchObject({ ...members, SDK: 'dravel-chat-phone' });
});

test('picked media come with their upright size, and a video with its length and a still', async () => {
  // The photo is stored 400 by 200, so its upright size is 200 wide and 400 high.
  const [photo, video] = [await turnedPhoto(), await twoSecondVideo()];
  willChoose(photo, video);
  const result = await handlers.pickImage!();

  // A cancelled pick gives an empty list, which fails the comparison that follows.
  const assets = result.cancelled ? [] : result.assets;
  expect(assets).toMatchObject([
    {
      height: 400,
      name: 'beach.jpg',
      size: photo.size,
      thumb_url: undefined,
      type: 'image/jpeg',
      width: 200,
    },
    { duration: 2000, height: 180, name: 'steps.webm', type: 'video/webm', width: 320 },
  ]);
  // At 300 of 320 across, the point lies in the right half, so the still shows the video's picture
  // and not a blank.
  expect(await colorAt(assets[1]?.thumb_url, 300, 90)).toBe('blue');
});

test('a sound comes with its length', async () => {
  willChoose(await twoSecondSong());
  expect(await handlers.pickDocument!()).toMatchObject({ assets: [{ duration: 2000, type: 'audio/wav' }] });
});

// The contents are a single character, so neither length, size nor still can be had. The file
// without a type of its own comes as 'application/octet-stream'.
test('files that the browser cannot read are picked all the same', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  willChoose(
    new File(['?'], 'old.mov', { type: 'video/quicktime' }),
    new File(['?'], 'new.heic'),
    new File(['?'], 'odd.mp3', { type: 'audio/mpeg' }),
  );

  expect(await handlers.pickImage!()).toMatchObject({
    assets: [
      { name: 'old.mov', thumb_url: undefined },
      { name: 'new.heic', type: 'application/octet-stream' },
      { name: 'odd.mp3', type: 'audio/mpeg' },
    ],
  });
});

test.each(['pickImage', 'pickDocument', 'takePhoto'] as const)(
  'a cancelled %s leaves nothing behind',
  async (name) => {
    // Without files the listener sends 'cancel' instead of 'change'.
    willChoose();
    expect(await handlers[name]!()).toEqual({ cancelled: true });
    // The input must be taken out of the page after a cancelled dialog too.
    expect(document.querySelector('input[type=file]')).toBeNull();
  },
);

test('a shot is named by the time and its type, since a blob has no extension', async () => {
  willChoose(await turnedPhoto());
  expect(await handlers.takePhoto!()).toMatchObject({
    height: 400,
    name: expect.stringMatching(/^image_\d{4}-\d\d-\d\dT\d\d_\d\d_\d\d_\d{3}Z\.jpg$/),
  });
});

test('a shot has the quality that was asked for', async () => {
  const photo = await turnedPhoto();
  willChoose(photo);
  const shot = await handlers.takePhoto!({ compressImageQuality: 0.3 });
  const { size = 0, uri = '' } = shot.cancelled ? {} : shot;
  expect(size).toBeLessThan(photo.size);
  // The size that is told must be that of the bytes at the address, and the smaller copy must
  // still be upright.
  expect([(await (await fetch(uri)).blob()).size, await pictures.measure(uri)]).toEqual([
    size,
    { height: 400, width: 200 },
  ]);
});

describe('compressing', () => {
  // The height and width of 1 must have no effect: the copy below is expected at 200 by 400.
  const compress = (uri: string) =>
    handlers.compressImage!({ compressImageQuality: 0.3, height: 1, uri, width: 1 });

  test('makes a photo smaller and keeps it upright', async () => {
    const photo = await turnedPhoto();
    const copy = await compress(URL.createObjectURL(photo));

    expect((await (await fetch(copy)).blob()).size).toBeLessThan(photo.size);
    expect(await pictures.measure(copy)).toEqual({ height: 400, width: 200 });
    // Turned upright, red lies on top: the point near the top right is red and the one near the
    // bottom left is blue.
    expect([await colorAt(copy, 190, 10), await colorAt(copy, 10, 390)]).toEqual(['red', 'blue']);
  });

  test('leaves alone what may be transparent', async () => {
    const drawing = URL.createObjectURL(await paint(2000, 2000).convertToBlob({ type: 'image/png' }));
    // Getting the same address back shows that no copy was made.
    expect(await compress(drawing)).toBe(drawing);
  });
});

test('a saved file can be read until it is deleted, and an error answer is not saved', async () => {
  const uri = await handlers.saveFile!({ fileName: 'note.txt', fromUrl: 'data:text/plain,Hello' });
  expect(await (await fetch(uri)).text()).toBe('Hello');
  expect(await handlers.deleteFile!({ uri })).toBe(true);
  // Once the file is deleted, its address no longer leads anywhere and fetching it fails.
  await expect(fetch(uri)).rejects.toThrow();

  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Fetch resolves even for a 404, so the handler has to look at the status itself. The spy comes
  // last because the steps above need the real fetch.
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response('Gone', { status: 404 }));
  await expect(handlers.saveFile!({ fileName: 'a.jpg', fromUrl: '/files/a' })).rejects.toThrow(
    'Downloading image failed...',
  );
});

describe('where the browser refuses its clipboard', () => {
  // Turns the handler's two callbacks into a promise, so that a failure can be expected as a
  // rejection.
  const copy = () =>
    new Promise((onSuccess, onFailure) =>
      handlers.setClipboardString!('Sunday', { onFailure, onSuccess: () => onSuccess(true) }),
    );
  beforeEach(() => {
    vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValue(new Error('Not allowed'));
  });

  test('the copy command takes the text', async () => {
    const clipboardData = new DataTransfer();
    // Plays the part of the browser by sending a copy event whose data the test can read. The
    // event is not cancelable, so dispatchEvent returns true even if a listener prevents the
    // default, and the command counts as done.
    vi.spyOn(document, 'execCommand').mockImplementation(() =>
      document.dispatchEvent(new ClipboardEvent('copy', { clipboardData })),
    );
    await copy();
    expect(clipboardData.getData('text/plain')).toBe('Sunday');
  });

  test('a refused command is a failure', async () => {
    // The command reports a refusal by returning false, not by throwing.
    vi.spyOn(document, 'execCommand').mockReturnValue(false);
    await expect(copy()).rejects.toThrow('Copying to clipboard failed');
  });
});
