import { deleteFile, saveFile, shareImage } from './files';
import { createGenerateVideoThumbnails } from './generateThumbnails';
import { pickDocument, pickImage } from './pickFiles';
import { takePhoto } from './takePhoto';

const phone = vi.hoisted(() => ({
  downloadFileAsync: vi.fn(),
  getCameraPermissionsAsync: vi.fn(),
  getDocumentAsync: vi.fn(),
  getSize: vi.fn(),
  getThumbnailAsync: vi.fn(),
  launchCameraAsync: vi.fn(),
  launchImageLibraryAsync: vi.fn(),
  requestCameraPermissionsAsync: vi.fn(),
  shareAsync: vi.fn(),
}));

vi.mock('expo-document-picker', () => phone);
vi.mock('expo-image-manipulator', () => ({}));
vi.mock('expo-image-picker', () => ({
  ...phone,
  UIImagePickerPreferredAssetRepresentationMode: { Current: 'current' },
}));
vi.mock('expo-sharing', () => phone);
vi.mock('expo-video-thumbnails', () => phone);
vi.mock('react-native', () => ({ Image: phone }));
vi.mock('expo-file-system', () => ({
  File: class {
    static downloadFileAsync = phone.downloadFileAsync;
    exists = false;
    uri: string;
    constructor(...parts: string[]) {
      this.uri = parts.join('');
    }
  },
  Paths: { cache: 'file:///cache/' },
}));
vi.mock('../../platform', async () => ({
  ...(await import('../../platform/media/localFiles')),
  ...(await import('../../platform/media/pickers')),
  ...(await import('../../platform/media/pictures')),
}));

const chosen = (...assets: object[]) => ({ assets, canceled: false });
const SIZE = { height: 30, width: 40 };
const warn = vi.spyOn(console, 'warn');

beforeEach(() => {
  vi.resetAllMocks();
  vi.setSystemTime('2025-03-04T05:06:07.089Z');
  warn.mockImplementation(() => {});
  phone.downloadFileAsync.mockImplementation(async (_url, target) => target);
  phone.getCameraPermissionsAsync.mockResolvedValue({ granted: true });
  phone.getSize.mockResolvedValue({ height: 40, width: 30 });
  phone.getThumbnailAsync.mockImplementation(async (uri) => ({ uri: `${uri}.jpg` }));
});

describe('the library', () => {
  test.each([
    [{ fileName: 'a.png', mimeType: 'image/webp' }, 'image/webp'],
    [{ fileName: 'a.png' }, 'image/png'],
    [{ fileName: null, uri: 'file:///a.mp4' }, 'video/mp4'],
    [{ duration: 900, fileName: 'a.unheard' }, 'video/*'],
    [{ duration: null, fileName: 'a' }, 'image/*'],
  ])('takes %o as %s', async (asset, type) => {
    phone.launchImageLibraryAsync.mockResolvedValue(chosen({ ...SIZE, uri: 'file:///a', ...asset }));
    expect(await pickImage()).toMatchObject({ assets: [{ type }] });
  });

  test('makes one still for a video that was picked twice, and keeps a video whose still failed', async () => {
    const video = (uri: string) => ({ ...SIZE, duration: 1500, fileSize: 9, mimeType: 'video/mp4', uri });
    phone.launchImageLibraryAsync.mockResolvedValue(chosen(video('bad'), video('good'), video('good')));
    phone.getThumbnailAsync.mockRejectedValueOnce(new Error('No frame'));

    expect(await pickImage({ maxNumberOfFiles: 3 })).toMatchObject({
      assets: [
        { duration: 1500, size: 9, thumb_url: undefined },
        { thumb_url: 'good.jpg' },
        { thumb_url: 'good.jpg' },
      ],
    });
    expect(phone.getThumbnailAsync).toHaveBeenCalledTimes(2);
    expect(phone.launchImageLibraryAsync.mock.lastCall).toMatchObject([{ selectionLimit: 3 }]);
    expect(warn).toHaveBeenCalledWith('Failed to generate thumbnail for bad: No frame');
  });

  test('counts a failure as cancelled', async () => {
    phone.launchImageLibraryAsync.mockRejectedValue(new Error('No activity'));
    expect(await pickImage()).toEqual({ cancelled: true });
  });
});

describe('the camera', () => {
  test.each([
    [false, { askToOpenSettings: true, cancelled: true }],
    [true, { cancelled: true }],
  ])('stays shut without permission (can ask again: %s)', async (canAskAgain, result) => {
    phone.getCameraPermissionsAsync.mockResolvedValue({ canAskAgain, granted: false });
    phone.requestCameraPermissionsAsync.mockResolvedValue({ granted: false });
    expect(await takePhoto()).toEqual(result);
    expect(phone.launchCameraAsync).not.toHaveBeenCalled();
  });

  test.each([
    ['file:///app.vinto/a.jpeg?v=1.2', undefined, 'image_2025-03-04T05_06_07_089Z.jpeg'],
    ['content://app.vinto/17', 'video/mp4', 'video_recording_2025-03-04T05_06_07_089Z.mp4'],
    ['content://app.vinto/17', undefined, 'image_2025-03-04T05_06_07_089Z'],
  ])('names %s (%s) as %s', async (uri, mimeType, name) => {
    phone.launchCameraAsync.mockResolvedValue(chosen({ ...SIZE, mimeType, uri }));
    expect(await takePhoto()).toMatchObject({ cancelled: false, name });
  });

  test('believes the picture about its size, not the camera', async () => {
    phone.launchCameraAsync.mockResolvedValue(chosen({ ...SIZE, uri: 'file:///a.jpg' }));
    expect(await takePhoto()).toMatchObject({ height: 40, width: 30 });
    phone.getSize.mockRejectedValue(new Error('Unreadable'));
    expect(await takePhoto()).toMatchObject({ cancelled: false, height: undefined, width: undefined });
  });

  test.each([
    [1.5, 1],
    [-0.2, 0],
  ])('takes quality %s as %s, and drops an empty picture', async (compressImageQuality, quality) => {
    phone.launchCameraAsync.mockResolvedValue(chosen({ height: 30, uri: 'file:///a.jpg', width: 0 }));
    expect(await takePhoto({ compressImageQuality, mediaType: 'mixed' })).toEqual({ cancelled: true });
    expect(phone.launchCameraAsync).toHaveBeenCalledWith({ mediaTypes: ['images', 'videos'], quality });
  });
});

test.each([
  ['a.unheard', { thumb_url: undefined, type: 'application/octet-stream', width: undefined }],
  ['a.png', { thumb_url: undefined, type: 'image/png', width: 30 }],
  ['a.mp4', { thumb_url: 'file:///a.jpg', type: 'video/mp4', width: 30 }],
])('the document %s comes as %o', async (name, file) => {
  phone.getDocumentAsync.mockResolvedValue(chosen({ name, uri: 'file:///a' }));
  expect(await pickDocument()).toMatchObject({ assets: [file] });
});

test('a generator that answers too little leaves errors for the rest', async () => {
  const generate = createGenerateVideoThumbnails({ createVideoThumbnails: async () => [{ uri: 'a.jpg' }] });
  expect(await generate(['a', 'b'])).toEqual({
    a: { uri: 'a.jpg' },
    b: { error: 'Thumbnail generation returned no result', uri: null },
  });
});

test('no name leads a saved file out of the cache', async () => {
  const save = (fileName: string) => saveFile({ fileName, fromUrl: 'https://files.example/a' });
  expect(await save('../a ü.jpg')).toBe('file:///cache/..%2Fa%20%C3%BC.jpg');
  await expect(save('..')).rejects.toThrow('Downloading image failed...');
});

test('a file that is gone counts as deleted, and a failed sharing answers false', async () => {
  phone.shareAsync.mockRejectedValue(new Error('Busy'));
  expect(await deleteFile({ uri: 'file:///gone' })).toBe(true);
  expect(await shareImage?.({ type: 'image/png', url: 'file:///a.png' })).toBe(false);
});
