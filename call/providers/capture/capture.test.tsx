import type { FakeCallScene } from '../../../clients/call/testing';
import { fakeTheClock, passTime, prepareCall, renderHook, stillPicture } from '../../testing';
import { CallKitNativeModule } from '../CallKitNativeModule';
import { useLoopbackRecording } from './useLoopbackRecording';
import { useScreenshot } from './useScreenshot';

const RECORDING = { uri: 'file:///cache/1.mp4', durationMs: 1000 };

/** A recorder in a call, on a module whose recording lasts until it is stopped. */
async function recording(scene: FakeCallScene = { participants: 1 }) {
  let finish = () => {};
  const start = vi
    .spyOn(CallKitNativeModule, 'startTrackRecording')
    .mockImplementation(() => new Promise((resolve) => (finish = () => resolve(RECORDING))));
  const stop = vi.spyOn(CallKitNativeModule, 'stopTrackRecording').mockImplementation(async () => finish());
  const fake = await prepareCall(scene);
  const { result, unmount } = renderHook(useLoopbackRecording, fake);
  const isIn = (state: string) => expect.poll(() => result.current.recordingState).toBe(state);
  return { ...fake, isIn, result, start, stop, unmount };
}

type Scene = Awaited<ReturnType<typeof recording>>;

test.each([
  ['it is stopped', ({ result }: Scene) => result.current.stopRecording()],
  ['somebody joins', ({ service }: Scene) => service.seat({ id: 'ben' })],
  ['the call is left', ({ call }: Scene) => call.leave()],
  ['its caller goes away', ({ unmount }: Scene) => unmount()],
])('a recording ends when %s', async (_, end) => {
  const scene = await recording();
  const { isIn, logs, result, start } = scene;
  const made = result.current.startRecording({ maxDurationMs: 5 });
  await isIn('recording');
  const [sound] = result.current.loopbackAudioStream!.getTracks();
  const videoTrackId = result.current.loopbackVideoStream!.getTracks()[0]!.id;
  expect(start.mock.calls[0]![0]).toEqual({
    videoTrackId,
    maxDurationMs: 1000,
    targetWidth: 640,
    targetHeight: 360,
  });
  expect(sound!.enabled).toBe(true);
  expect(await result.current.startRecording()).toBeNull();
  expect(logs).toContain('warn: a recording is already running');

  await end(scene);
  expect([await made, sound!.enabled]).toEqual([RECORDING, false]);
});

test('nothing is recorded beside others', async () => {
  const { logs, result } = await recording({ participants: 2 });
  expect(await result.current.startRecording()).toBeNull();
  expect(logs).toContain('warn: cannot start recording with other participants present');
});

test('the wait for a picture can be stopped, and times out', async () => {
  const { call, isIn, logs, result, start } = await recording();
  await call.camera.disable();
  const stopped = result.current.startRecording();
  await isIn('awaiting-streams');
  await result.current.stopRecording();
  expect(await stopped).toBeNull();

  fakeTheClock();
  const late = result.current.startRecording();
  await passTime(10_000);
  expect([await late, result.current.recordingState, start.mock.calls]).toEqual([null, 'idle', []]);
  expect(logs.filter((line) => line.startsWith('warn'))).toEqual([
    'warn: timed out waiting for loopback streams',
  ]);
});

test("the module's failures are named, and leave the recorder ready", async () => {
  const { isIn, logs, result, start, stop } = await recording();
  start.mockRejectedValueOnce(new Error());
  await expect(result.current.startRecording()).rejects.toThrow('failed to start recording');
  void result.current.startRecording({ includeVideo: false });
  await isIn('recording');
  expect(start.mock.lastCall![0].videoTrackId).toBeUndefined();
  stop.mockRejectedValueOnce(new Error());
  await expect(result.current.stopRecording()).rejects.toThrow('failed to stop recording');

  vi.spyOn(CallKitNativeModule, 'clearTrackRecordings').mockRejectedValue(new Error());
  vi.spyOn(CallKitNativeModule, 'getTrackRecordings')
    .mockResolvedValueOnce(undefined)
    .mockRejectedValue(new Error());
  await expect(result.current.clearRecordings()).rejects.toThrow('failed to clear recordings');
  expect(await result.current.getRecordings()).toEqual([]);
  await expect(result.current.getRecordings()).rejects.toThrow('failed to get recordings');
  expect(logs.filter((line) => line.startsWith('error'))).toHaveLength(4);
});

test('a browser keeps its recordings until they are cleared', async () => {
  const { result } = renderHook(useLoopbackRecording, await prepareCall({ participants: 1 }));
  const made = result.current.startRecording({ maxDurationMs: 60_000 });
  await expect.poll(() => result.current.recordingState).toBe('recording');
  await result.current.stopRecording();
  expect(await result.current.getRecordings()).toEqual([await made]);
  const { uri } = (await made)!;
  expect((await fetch(uri)).ok).toBe(true);
  await result.current.clearRecordings();
  expect(await result.current.getRecordings()).toEqual([]);
  await expect(fetch(uri)).rejects.toThrow();
});

test('a still is of the track that was named, and null where none can be taken', async () => {
  const fake = await prepareCall();
  const { takeScreenshot } = renderHook(useScreenshot, fake).result.current;
  const videoStream = fake.call.camera.state.mediaStream;
  const participant = { videoStream, screenShareStream: stillPicture(30, 20) };
  async function widthOf(trackType: 'videoTrack' | 'screenShareTrack') {
    const picture = Object.assign(new Image(), { src: await takeScreenshot(participant, trackType) });
    await picture.decode();
    return picture.width;
  }
  expect([await widthOf('screenShareTrack'), await widthOf('videoTrack')]).toEqual([30, 640]);

  const take = vi.spyOn(CallKitNativeModule, 'takeScreenshot').mockRejectedValue(new Error());
  expect([await takeScreenshot({}, 'videoTrack'), take.mock.calls]).toEqual([null, []]);
  expect(await takeScreenshot(participant, 'videoTrack')).toBeNull();
  expect(fake.logs).toContain('error: Error taking screenshot');
});
