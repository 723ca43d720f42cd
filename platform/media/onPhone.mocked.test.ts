import { localFiles } from './localFiles';
import { pickers } from './pickers';
import { pictures } from './pictures';

const expo = vi.hoisted(() => ({
  getCameraPermissionsAsync: vi.fn(),
  getDocumentAsync: vi.fn(),
  launchImageLibraryAsync: vi.fn(),
  requestCameraPermissionsAsync: vi.fn(),
  UIImagePickerPreferredAssetRepresentationMode: { Current: 'current' },
}));

const fileSystem = vi.hoisted(() => ({
  File: class {
    static downloadFileAsync = async (_url: string, target: unknown) => target;
    exists = false;
    uri: string;
    constructor(...parts: string[]) {
      this.uri = parts.join('');
    }
  },
  Paths: { cache: 'file:///cache/' },
}));

const manipulator = vi.hoisted(() => {
  const image = {
    release() {},
    saveAsync: async ({ format }: { format: string }) => ({ uri: `file:///copy.${format}` }),
  };
  const context = { release() {}, renderAsync: async () => image, resize: () => context };
  return { ImageManipulator: { manipulate: () => context }, SaveFormat: { JPEG: 'jpg', PNG: 'png' } };
});

vi.mock('react-native', () => ({ Image: {} }));

vi.mock('../optionalModules', () => ({
  hasModule: () => true,
  moduleOf: () => ({ ...expo, ...fileSystem, ...manipulator }),
}));

test.each([
  [{ granted: true }, false, 'granted'],
  [{ canAskAgain: true, granted: false }, true, 'granted'],
  [{ canAskAgain: true, granted: false }, false, 'refused'],
  [{ canAskAgain: false, granted: false }, true, 'blocked'],
])('a camera permission of %o, answered with %s, is %s', async (permission, granted, access) => {
  expo.getCameraPermissionsAsync.mockResolvedValue(permission);
  expo.requestCameraPermissionsAsync.mockResolvedValue({ granted });
  expect(await pickers.askForCamera()).toBe(access);
});

test('a cancelled choice holds no file', async () => {
  expo.getDocumentAsync.mockResolvedValue({ assets: null, canceled: true });
  expo.launchImageLibraryAsync.mockResolvedValue({ assets: null, canceled: true });
  expect([await pickers.documents(), await pickers.library()]).toEqual([[], []]);
});

test('no name leads a download out of the cache', async () => {
  const save = (fileName: string) => localFiles.download('https://files.example/a', fileName);
  expect(await save('../a ü.jpg')).toBe('file:///cache/..%2Fa%20%C3%BC.jpg');
  await expect(save('..')).rejects.toThrow('That is no name for a file.');
});

test('a file that is gone needs no removing', async () => {
  await expect(localFiles.remove('file:///gone')).resolves.toBeUndefined();
});

test.each([
  ['file:///me.JPG', 'file:///copy.jpg'],
  ['file:///me.png', 'file:///copy.png'],
  ['file:///me.webp', 'file:///copy.png'],
])('the portrait of %s is %s, since a JPEG would make a clear ground black', async (picked, copy) => {
  expect(await pictures.square(picked, 512, 0.85)).toBe(copy);
});
