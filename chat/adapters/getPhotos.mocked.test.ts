/*
 * Checks how a page of the photo library is read, with the library and the video stills replaced
 * by mocks. The tests cover the conversion of assets, the request for access and the single error
 * that stands for every failure. Each begins with granted access and an empty page, and changes
 * only what it is about.
 */
import { getPhotos } from './getPhotos';

/**
 * Vitest moves vi.mock above the imports, so the mocks its factory uses must be hoisted as well.
 */
const { library, videoStill } = vi.hoisted(() => ({
  library: { page: vi.fn(), access: vi.fn(), askForAccess: vi.fn() },
  videoStill: vi.fn(),
}));

vi.mock('../../platform', () => ({ photoLibrary: library, pictures: { videoStill } }));

const asset = (fields: object) => ({
  duration: 0,
  height: 30,
  id: '1',
  mediaType: 'photo',
  width: 40,
  ...fields,
});

beforeEach(() => {
  // The reset also drops what the previous test set up, so the defaults have to follow it.
  vi.resetAllMocks();
  // The first page of a look into the library logs advice, which would fill the test output.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  library.access.mockResolvedValue({ accessPrivileges: 'all', status: 'granted' });
  library.page.mockResolvedValue({ assets: [], endCursor: '0', hasNextPage: false });
  videoStill.mockImplementation(async (uri) => `${uri}.jpg`);
});

test('a page keeps its order, with types, milliseconds and the stills of its videos', async () => {
  const assets = [
    asset({ duration: 7.2, filename: 'a.mp4', mediaType: 'video', uri: 'file:///a' }),
    asset({ uri: 'file:///b.png' }),
    asset({ filename: 'c', mediaType: 'video', uri: 'file:///c' }),
    asset({ filename: 'd', uri: 'file:///d' }),
  ];
  library.page.mockResolvedValue({ assets, endCursor: '29', hasNextPage: true });

  expect(await getPhotos?.({ after: '25', first: 4 })).toMatchObject({
    assets: [
      { duration: 7200, name: 'a.mp4', size: 0, thumb_url: 'file:///a.jpg', type: 'video/mp4', width: 40 },
      { thumb_url: undefined, type: 'image/png', uri: 'file:///b.png' },
      { thumb_url: 'file:///c.jpg', type: 'video/*' },
      { type: 'image/*' },
    ],
    endCursor: '29',
    hasNextPage: true,
    iOSLimited: false,
  });
  expect(library.page.mock.calls).toMatchObject([[{ after: '25', first: 4 }]]);
  expect(library.askForAccess).not.toHaveBeenCalled();
});

test('a selection that was granted at the prompt counts as limited at once', async () => {
  library.access.mockResolvedValue({ accessPrivileges: 'none', status: 'undetermined' });
  library.askForAccess.mockResolvedValue({ accessPrivileges: 'limited', status: 'granted' });
  // The limit comes from the answer to the prompt, not from the earlier 'none'.
  expect(await getPhotos?.({ first: 25 })).toMatchObject({ iOSLimited: true });
});

test('a refusal and a failed query reject alike', async () => {
  // Fails once only; the refusal below must come from the access check.
  library.page.mockRejectedValueOnce(new Error('Could not read'));
  await expect(getPhotos?.({ first: 25 })).rejects.toThrow('getPhotos Error');

  library.access.mockResolvedValue({ status: 'denied' });
  library.askForAccess.mockResolvedValue({ status: 'denied' });
  await expect(getPhotos?.({ first: 25 })).rejects.toThrow('getPhotos Error');
  // The one call is that of the failed query: after a refusal the library is not read.
  expect(library.page).toHaveBeenCalledOnce();
});
