// Checks how registration changes the handler table and how the probes and compressedImageURI read
// it afterwards. The platform is replaced by a stub, because the table takes its list component
// from there on loading.
vi.mock('../../../platform', () => ({ ConversationList: () => null }));

/** The table is one for the whole app, so each test loads its own. */
async function loadRegistry() {
  // Clears the module cache, so the imports below run afresh. Both follow the same reset and
  // therefore share one new table.
  vi.resetModules();
  return { ...(await import('./NativeHandlers')), ...(await import('./compressedImageURI')) };
}

test('before registration an operation counts as available and says what to import', async () => {
  const kit = await loadRegistry();

  // The placeholder is a function and so counts as present, though calling it throws.
  expect(kit.isImagePickerAvailable()).toBe(true);
  // Video starts as null, and the upload probe compares with the placeholder itself.
  expect([kit.isVideoPlayerAvailable(), kit.isNativeMultipartUploadAvailable()]).toEqual([false, false]);
  expect(() => kit.NativeHandlers.takePhoto?.({})).toThrow(
    'Native handler was not registered, you should import',
  );
});

test('null empties a member, while one that is left out or undefined stays', async () => {
  const kit = await loadRegistry();
  kit.registerNativeHandlers({
    getPhotos: null,
    iOS14RefreshGallerySelection: null,
    pickDocument: undefined,
  });

  // The probe needs four handlers, so one null among them is enough to turn it false.
  expect(kit.isImageMediaLibraryAvailable()).toBe(false);
  expect([kit.isDocumentPickerAvailable(), kit.isClipboardAvailable()]).toEqual([true, true]);
  // The exported wrapper falls back on the throwing placeholder when its member is null.
  expect(kit.iOS14RefreshGallerySelection).toThrow('Native handler was not registered');
});

test('the compressor, the sound and the name cannot be emptied', async () => {
  const kit = await loadRegistry();
  const handlers = {
    compressImage: vi.fn(),
    SDK: 'dravel-chat-x',
    Sound: { initializeSound: vi.fn(), Player: null },
  };
  kit.registerNativeHandlers(handlers);
  // For these three names any falsy value is dropped, so the first registration stays.
  kit.registerNativeHandlers({ compressImage: null, SDK: '', Sound: null });

  expect(kit.NativeHandlers).toMatchObject(handlers);
  // `Player` is null here, so the probe goes on to `initializeSound`.
  expect(kit.isSoundPackageAvailable()).toBe(true);
});

test('an override rewrites the configuration of a recorder registered earlier, and needs none', async () => {
  const kit = await loadRegistry();
  const override = {
    overrideAudioRecordingConfiguration: (current: object) => ({ ...current, options: { channels: 1 } }),
  };
  // Does nothing yet: there is no `Audio` to rewrite, and the override is not kept for later. That
  // is why it is given again after the recorder.
  kit.registerNativeHandlers(override);
  kit.registerNativeHandlers({
    Audio: {
      audioRecordingConfiguration: { mode: { loud: true } },
      startRecording: vi.fn(),
      stopRecording: vi.fn(),
    },
  });
  kit.registerNativeHandlers(override);

  expect(kit.NativeHandlers.Audio?.audioRecordingConfiguration).toEqual({
    mode: { loud: true },
    options: { channels: 1 },
  });
});

const picture = { height: 3, uri: 'picked', width: 4 };

// Quality 0 is still a number and compresses, while 1 and undefined return the address as it is. A
// width of 0 counts as unknown, and a missing address becomes an empty string.
test.each([
  [picture, 0.8, 'compressed'],
  [picture, 0, 'compressed'],
  [picture, 1, 'picked'],
  [picture, undefined, 'picked'],
  [{ ...picture, width: 0 }, 0.8, 'picked'],
  [{}, 0.8, ''],
])('%j at quality %s uploads %j', async (image, quality, expected) => {
  const kit = await loadRegistry();
  kit.registerNativeHandlers({ compressImage: async () => 'compressed' });

  expect(await kit.compressedImageURI(image, quality)).toBe(expected);
});
