/*
 * Runs the recorder and the sound against a phone made of mock functions, to check what remains
 * after a failed start or stop and which unit of time each side uses. The mocks live in one shared
 * object, which the tests both steer and read. Before each test their answers are reset and the
 * timers are faked.
 */
import { AudioRecordingHandler } from './Audio';
import { Sound } from './Sound';

/**
 * `vi.mock` is lifted above the imports, so its factory can only use values that are lifted with
 * it.
 */
const phone = vi.hoisted(() => ({
  listeners: new Set<(report: object) => void>(),
  player: { pause: vi.fn(), play: vi.fn(), seekTo: vi.fn(), setRate: vi.fn() },
  recorder: { start: vi.fn(), stop: vi.fn() },
}));

vi.mock('../../platform', () => ({
  microphone: { ask: async () => true, createRecorder: () => phone.recorder },
  speaker: {
    // Players share the same mock functions, so a test can read the calls without holding a
    // player. Calling what `onReport` returns ends the reports to that listener.
    createPlayer: () => ({
      onReport(listener: (report: object) => void) {
        phone.listeners.add(listener);
        return () => phone.listeners.delete(listener);
      },
      ...phone.player,
    }),
    setMode() {},
  },
}));

beforeEach(() => {
  // Also drops answers such as a rejecting `stop`, which would leak into the next test. The
  // console is silenced after it, since the reset would undo that.
  vi.resetAllMocks();
  vi.useFakeTimers();
  for (const level of ['error', 'warn'] as const) vi.spyOn(console, level).mockImplementation(() => {});
});

test('a start that fails is a refusal, and reports nothing', async () => {
  phone.recorder.start.mockRejectedValue(new Error('In use'));
  const answer = await new AudioRecordingHandler().startRecording({}, vi.fn());
  // The count of 0 shows that the refused start leaves no timer running.
  expect([answer, vi.getTimerCount()]).toEqual([{ accessGranted: false, recording: null }, 0]);
});

test('a recording is kept through a failed stop, and has its address after a good one', async () => {
  const handler = new AudioRecordingHandler();
  const { recording } = await handler.startRecording({}, vi.fn());
  // Only the first stop fails. The address stays null after it and is filled in by the second.
  phone.recorder.stop.mockRejectedValueOnce(new Error('Busy')).mockResolvedValue('file:///a.aac');
  await handler.stopRecording();
  expect([handler.recording, recording?.getURI()]).toEqual([recording, null]);
  await handler.stopRecording();
  expect([handler.recording, recording?.getURI()]).toEqual([null, 'file:///a.aac']);
});

test('a recording that can never be stopped does not bar all later ones', async () => {
  const handler = new AudioRecordingHandler();
  const stuck = await handler.startRecording({}, vi.fn());
  // From here on each stop rejects, so the next start has to go ahead without having ended the old
  // recording.
  phone.recorder.stop.mockRejectedValue(new Error('Already released'));
  const next = await handler.startRecording({}, vi.fn());
  expect(next.accessGranted).toBe(true);
  expect(handler.recording).toBe(next.recording);
  expect(next.recording).not.toBe(stuck.recording);
});

test('a sound reports in milliseconds, and not while it is paused or after its end', async () => {
  const onStatus = vi.fn();
  const report = (currentTime: number, didJustFinish = false) => {
    for (const listener of phone.listeners) listener({ currentTime, didJustFinish, duration: 40 });
  };
  const sound = await Sound.initializeSound?.({ uri: 'file:///a.aac' }, {}, onStatus);
  await sound?.playAsync();
  report(12.5);
  await sound?.pauseAsync();
  report(13);
  await sound?.playAsync();
  report(40, true);
  report(0);
  // Two of the four reports get through: 12.5 seconds as 12,500 milliseconds, and the end at 40 as
  // 40,000. The 13 falls into the pause, and the 0 comes after the end.
  expect(onStatus.mock.calls.flat()).toMatchObject([
    { durationMillis: 40_000, positionMillis: 12_500 },
    { didJustFinish: true, positionMillis: 40_000 },
  ]);
});

test('a sound is moved in milliseconds, and keeps its pitch only when asked to', async () => {
  const { pause, play, seekTo, setRate } = phone.player;
  const settings = { pitchCorrectionQuality: 'high', shouldCorrectPitch: true } as const;
  const sound = await Sound.initializeSound?.({ uri: 'file:///a.aac' }, settings, vi.fn());
  await sound?.setPositionAsync(12_500);
  await sound?.stopAsync();
  // 12,500 milliseconds reach the player as 12.5 seconds. Stopping is one pause and a move to 0.
  expect([seekTo.mock.calls, pause.mock.calls.length]).toEqual([[[12.5], [0]], 1]);
  await sound?.replayAsync();
  expect(play).toHaveBeenCalledAfter(seekTo);

  await sound?.setRateAsync(1.5);
  await sound?.setRateAsync(2, false);
  // Without a second argument the setting from the start holds and its quality is passed on; an
  // explicit `false` overrides it for that call.
  expect(setRate.mock.calls).toEqual([
    [1.5, 'high'],
    [2, undefined],
  ]);
});
