import { capture } from './capture';

const modules = vi.hoisted(() => new Map<string, unknown>());
vi.mock('react-native', () => ({ TurboModuleRegistry: { get: (name: string) => modules.get(name) } }));
afterEach(() => modules.clear());

const stream = { toURL: () => 'stream-7' } as unknown as MediaStream;

test("the phone's module is given addresses and ids, since no stream or track can cross over to it", async () => {
  const recording = { uri: 'file:///cache/1.mp4', durationMs: 1000 };
  const startTrackRecording = vi.fn(async () => recording);
  modules.set('CallCapture', {
    startTrackRecording,
    takeScreenshot: async (address: string) => `file:///cache/${address}.png`,
  });
  const request = { videoTrackId: 'track-1', maxDurationMs: 1000 };
  expect(await capture.startTrackRecording(request, [{} as MediaStreamTrack])).toBe(recording);
  expect(startTrackRecording.mock.calls).toEqual([[request]]);
  expect(await capture.takeScreenshot(stream)).toBe('file:///cache/stream-7.png');
});

test('a build without the module says what it lacks', async () => {
  await expect(capture.takeScreenshot(stream)).rejects.toThrow('no native module "CallCapture"');
  await expect(capture.getTrackRecordings()).rejects.toThrow('no native module "CallCapture"');
});
