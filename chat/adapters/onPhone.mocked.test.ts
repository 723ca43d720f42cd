/*
 * Checks picking, taking, deleting and sharing of files against a mocked phone, for answers that
 * are hard to get from a real one. One object of mocks stands for the pickers, the pictures, the
 * local files and the speaker at once. Before each test the clock is set and the mocks get working
 * defaults: access to the camera, a measured size and a still for each video.
 */
import { deleteFile, shareImage } from './files';
import { createGenerateVideoThumbnails } from './generateThumbnails';
import { pickDocument, pickImage } from './pickFiles';
import { takePhoto } from './takePhoto';

const phone = vi.hoisted(() => ({
  askForCamera: vi.fn(),
  camera: vi.fn(),
  createPlayer: vi.fn(),
  documents: vi.fn(),
  jpeg: vi.fn(),
  library: vi.fn(),
  measure: vi.fn(),
  remove: vi.fn(),
  share: vi.fn(),
  videoStill: vi.fn(),
}));

// The four exports share one object, so a test can set up any function of the phone in the same
// place.
vi.mock('../../platform', () => ({ localFiles: phone, pickers: phone, pictures: phone, speaker: phone }));

const SIZE = { height: 30, width: 40 };
const warn = vi.spyOn(console, 'warn');

beforeEach(() => {
  vi.resetAllMocks();
  // The names of camera shots contain the time, so it has to stand still for them to be compared.
  vi.setSystemTime('2025-03-04T05:06:07.089Z');
  warn.mockImplementation(() => {});
  phone.askForCamera.mockResolvedValue('granted');
  // The reverse of SIZE, so that a result shows whether its size was measured or taken from the
  // picker.
  phone.measure.mockResolvedValue({ height: 40, width: 30 });
  phone.videoStill.mockImplementation(async (uri) => `${uri}.jpg`);
});

describe('the library', () => {
  // The rows go down the order in which a type is looked for: the stated MIME type, the extension
  // of the name, that of the address, and at last whether there is a duration.
  test.each([
    [{ name: 'a.png', mimeType: 'image/webp' }, 'image/webp'],
    [{ name: 'a.png' }, 'image/png'],
    [{ uri: 'file:///a.mp4' }, 'video/mp4'],
    [{ duration: 900, name: 'a.unheard' }, 'video/*'],
    [{ name: 'a' }, 'image/*'],
  ])('takes %o as %s', async (asset, type) => {
    // The row is spread last, so it can replace the address too.
    phone.library.mockResolvedValue([{ ...SIZE, uri: 'file:///a', ...asset }]);
    expect(await pickImage()).toMatchObject({ assets: [{ type }] });
  });

  test('makes one still for a video that was picked twice, and keeps a video whose still failed', async () => {
    const video = (uri: string) => ({ ...SIZE, duration: 1500, size: 9, mimeType: 'video/mp4', uri });
    phone.library.mockResolvedValue([video('bad'), video('good'), video('good')]);
    // Only the first call fails, and that is for 'bad', the first address in the list.
    phone.videoStill.mockRejectedValueOnce(new Error('No frame'));

    expect(await pickImage({ maxNumberOfFiles: 3 })).toMatchObject({
      assets: [
        { duration: 1500, size: 9, thumb_url: undefined },
        { thumb_url: 'good.jpg' },
        { thumb_url: 'good.jpg' },
      ],
    });
    // Three videos with two different addresses need two stills.
    expect(phone.videoStill).toHaveBeenCalledTimes(2);
    expect(phone.library).toHaveBeenCalledWith(3);
    expect(warn).toHaveBeenCalledWith('Failed to generate thumbnail for bad: No frame');
  });

  test('hands a HEIF photo on as a JPEG, which everyone can see', async () => {
    // The extension is in capitals here, and must be recognised and replaced all the same:
    // IMG_1.HEIC becomes IMG_1.jpg.
    phone.library.mockResolvedValue([{ ...SIZE, name: 'IMG_1.HEIC', uri: 'file:///a.heic' }]);
    phone.jpeg.mockResolvedValue('file:///b.jpg');
    expect(await pickImage()).toMatchObject({
      assets: [{ ...SIZE, name: 'IMG_1.jpg', type: 'image/jpeg', uri: 'file:///b.jpg' }],
    });
  });

  test('counts a failure as cancelled', async () => {
    phone.library.mockRejectedValue(new Error('No activity'));
    // A picker that fails does not reject; the caller sees the same answer as for a closed dialog.
    expect(await pickImage()).toEqual({ cancelled: true });
  });
});

describe('the camera', () => {
  // Only 'blocked' advises a way to the settings; after a plain refusal the result says no more
  // than cancelled.
  test.each([
    ['blocked', { askToOpenSettings: true, cancelled: true }],
    ['refused', { cancelled: true }],
  ])('stays shut when access is %s', async (access, result) => {
    phone.askForCamera.mockResolvedValue(access);
    expect(await takePhoto()).toEqual(result);
    expect(phone.camera).not.toHaveBeenCalled();
  });

  // The extension comes from the address, without its query, or else from the MIME type. With
  // neither, the name ends after the time. The dot in 'v=1.2' must not be taken for an extension.
  test.each([
    ['file:///app.vinto/a.jpeg?v=1.2', undefined, 'image_2025-03-04T05_06_07_089Z.jpeg'],
    ['content://app.vinto/17', 'video/mp4', 'video_recording_2025-03-04T05_06_07_089Z.mp4'],
    ['content://app.vinto/17', undefined, 'image_2025-03-04T05_06_07_089Z'],
  ])('names %s (%s) as %s', async (uri, mimeType, name) => {
    phone.camera.mockResolvedValue([{ ...SIZE, mimeType, uri }]);
    expect(await takePhoto()).toMatchObject({ cancelled: false, name });
  });

  test('believes the picture about its size, not the camera', async () => {
    phone.camera.mockResolvedValue([{ ...SIZE, uri: 'file:///a.jpg' }]);
    expect(await takePhoto()).toMatchObject({ height: 40, width: 30 });
    // If the picture cannot be measured, the camera's own size is not used in its place: the width
    // is left out.
    phone.measure.mockRejectedValue(new Error('Unreadable'));
    expect(await takePhoto()).not.toHaveProperty('width');
  });

  test.each([
    [1.5, 1],
    [-0.2, 0],
  ])('takes quality %s as %s, and drops an empty picture', async (compressImageQuality, quality) => {
    // A width of 0 marks the picture as empty, so the result is cancelled although the camera
    // answered. The quality is brought into the range from 0 to 1 before the camera gets it.
    phone.camera.mockResolvedValue([{ height: 30, uri: 'file:///a.jpg', width: 0 }]);
    expect(await takePhoto({ compressImageQuality, mediaType: 'mixed' })).toEqual({ cancelled: true });
    expect(phone.camera).toHaveBeenCalledWith(['images', 'videos'], quality);
  });
});

// A document of unknown type stays 'application/octet-stream' and is not taken for a picture, as
// it would be from the library. Only pictures and videos are measured, and only a video gets a
// still.
test.each([
  ['a.unheard', { thumb_url: undefined, type: 'application/octet-stream' }],
  ['a.png', { thumb_url: undefined, type: 'image/png', width: 30 }],
  ['a.mp4', { thumb_url: 'file:///a.jpg', type: 'video/mp4', width: 30 }],
])('the document %s comes as %o', async (name, file) => {
  phone.documents.mockResolvedValue([{ name, uri: 'file:///a' }]);
  expect(await pickDocument()).toMatchObject({ assets: [file] });
});

// 62.5 seconds become 62,500 milliseconds. An endless or unreadable length is left undefined,
// though both reports end the wait.
test.each([
  [{ duration: 62.5, error: null }, 62_500],
  [{ duration: Number.POSITIVE_INFINITY, error: null }, undefined],
  [{ duration: Number.NaN, error: 'Unreadable' }, undefined],
])('a sound of which its player reports %o comes with the length %s', async (report, duration) => {
  const release = vi.fn();
  const onReport = (listener: (told: object) => void) => {
    // The first report has neither a length nor an error, so the measuring has to wait for the
    // second.
    listener({ duration: 0, error: null });
    listener(report);
  };
  phone.createPlayer.mockReturnValue({ onReport, release });
  phone.documents.mockResolvedValue([{ mimeType: 'audio/mpeg', name: 'song.mp3', uri: 'file:///song' }]);
  const picked = await pickDocument();
  // A cancelled pick would give false here, which matches none of the expected lengths, not even
  // undefined.
  expect(!picked.cancelled && picked.assets[0]?.duration).toBe(duration);
  // The player must be let go after a failure as well as after a success.
  expect(release).toHaveBeenCalledOnce();
});

test("the phone's further fields come with every file but a photo just taken", async () => {
  // The name ends in .png and the phone's own type says just 'video', so the expected 'video/mp4'
  // shows that neither decides.
  const video = { ...SIZE, assetId: '17', duration: 900, name: 'a.png', type: 'video', uri: 'file:///a.mp4' };
  for (const picker of [phone.camera, phone.documents, phone.library])
    picker.mockResolvedValue([{ ...video, mimeType: 'video/mp4' }]);
  const kept = { assetId: '17', type: 'video/mp4' };
  expect([await pickImage(), await pickDocument()]).toMatchObject([{ assets: [kept] }, { assets: [kept] }]);
  // Now without a MIME type, so the type has to come from the address, which ends in .mp4.
  phone.camera.mockResolvedValue([video]);
  expect(await takePhoto({ mediaType: 'video' })).toMatchObject(kept);

  phone.camera.mockResolvedValue([{ ...SIZE, assetId: '17', size: 9, uri: 'file:///a.jpg' }]);
  // Compared as a whole, so that an assetId left in the result would fail the test.
  expect(await takePhoto()).toEqual({
    cancelled: false,
    height: 40,
    name: 'image_2025-03-04T05_06_07_089Z.jpg',
    size: 9,
    type: 'image/jpeg',
    uri: 'file:///a.jpg',
    width: 30,
  });
});

test('a generator that answers too little leaves errors for the rest', async () => {
  // Answers with one result however many addresses it gets, so the second address has none at its
  // index.
  const generate = createGenerateVideoThumbnails({ createVideoThumbnails: async () => [{ uri: 'a.jpg' }] });
  expect(await generate(['a', 'b'])).toEqual({
    a: { uri: 'a.jpg' },
    b: { error: 'Thumbnail generation returned no result', uri: null },
  });
});

// Callers get false and need no catch of their own.
test('a failed deletion or sharing answers false', async () => {
  phone.remove.mockRejectedValue(new Error('Locked'));
  phone.share.mockRejectedValue(new Error('Busy'));
  expect(await deleteFile({ uri: 'file:///a.png' })).toBe(false);
  expect(await shareImage({ type: 'image/png', url: 'file:///a.png' })).toBe(false);
});
