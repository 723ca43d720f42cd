const modules = vi.hoisted(() => new Map<string, object>());

vi.mock('expo', () => ({
  requireNativeModule(name: string) {
    if (!modules.has(name)) throw new Error(`Cannot find native module '${name}'`);
    return modules.get(name);
  },
}));

async function load() {
  vi.resetModules();
  const log = vi.spyOn(console, 'log').mockImplementation(() => {});
  log.mockClear();
  const { photoLibrary } = await import('./photoLibrary');
  return { lines: log.mock.calls.flat().filter((line) => line.includes('photo library')), photoLibrary };
}

test('a build without the module has no library, and says so once', async () => {
  expect(await load()).toEqual({
    lines: [expect.stringContaining('expo-media-library')],
    photoLibrary: undefined,
  });
});

test('with the module it asks to read photos and videos only, and gets the newest first', async () => {
  const echo = async (...given: unknown[]) => given;
  modules.set('ExpoMediaLibrary', { getAssetsAsync: echo, requestPermissionsAsync: echo });
  const { photoLibrary } = await load();
  expect(await photoLibrary?.askForAccess()).toEqual([false, ['photo', 'video']]);
  expect(await photoLibrary?.page({ after: '25', first: 25 })).toEqual([
    { after: '25', first: 25, mediaType: ['photo', 'video'], sortBy: ['modificationTime DESC'] },
  ]);
});
