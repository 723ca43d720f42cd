import { microphone } from './microphone';

const phone = vi.hoisted(() => ({
  known: vi.fn(),
  recorder: {
    prepareToRecordAsync: vi.fn(),
    record: vi.fn(),
    release: vi.fn(),
    stop: vi.fn(),
    uri: 'file:///a.aac',
  },
  request: vi.fn(async () => ({ granted: true })),
}));

vi.mock('../optionalModules', () => ({
  hasModule: () => true,
  moduleOf: () => ({
    AudioModule: {
      AudioRecorder: class {
        constructor() {
          Object.assign(this, phone.recorder);
        }
      },
    },
    getRecordingPermissionsAsync: phone.known,
    requestRecordingPermissionsAsync: phone.request,
  }),
}));

beforeEach(() => vi.clearAllMocks());

test.each([
  ['undetermined', true],
  ['denied', false],
])('with a permission that is %s, asking gives %s', async (status, expected) => {
  phone.known.mockResolvedValue({ granted: false, status });
  expect(await microphone.ask()).toBe(expected);
});

test('a recorder that cannot start is given back', async () => {
  phone.recorder.prepareToRecordAsync.mockRejectedValueOnce(new Error('In use'));
  await expect(microphone.createRecorder({}).start()).rejects.toThrow('In use');
  expect(phone.recorder.release).toHaveBeenCalled();
});

test.each([
  [{ url: 'file:///a.aac' }, 'file:///a.aac'],
  [{ durationMillis: 20 }, null],
])('a stop that answers %o gives the file %s', async (status, uri) => {
  phone.recorder.stop.mockResolvedValue(status);
  expect(await microphone.createRecorder({}).stop()).toBe(uri);
});
