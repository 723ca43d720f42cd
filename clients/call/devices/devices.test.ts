/*
 * Checks how a call's microphone and camera behave when they are refused, muted, paused, flipped,
 * chosen by id or lost. Each test gets a call on fake media from made, acts on a device, and
 * compares its state or the user's own participant with the tracks that were captured and still
 * run.
 */
import { CallingState, hasAudio, hasVideo } from '..';
import { createFakeCall, type FakeCallScene, FakeMedia } from '../testing';

async function made(scene: FakeCallScene = {}) {
  const fake = await createFakeCall(scene);
  onTestFinished(() => fake.client.disconnectUser());
  return fake;
}

test('without a camera the call goes on with sound, and the state says why', async () => {
  const media = new FakeMedia();
  media.refusals.camera = 'No camera was found.';
  const { call, service } = await made({ media });
  const own = call.state.localParticipant!;
  expect([call.state.callingState, hasAudio(own), hasVideo(own)]).toEqual([CallingState.JOINED, true, false]);
  expect(call.camera.state.values).toMatchObject({
    optimisticIsMute: true,
    error: { message: 'No camera was found.' },
  });
  await expect(call.camera.toggle()).rejects.toThrow('No camera was found.');

  delete media.refusals.camera;
  service.update({});
  // The failed start counted as a choice, so followCall no longer goes by the default of the
  // settings. Only the toggle below tries again.
  expect(call.camera.state.optimisticIsMute).toBe(true);
  await call.camera.toggle();
  expect([hasVideo(call.state.localParticipant!), call.camera.state.values.error]).toEqual([true, undefined]);
});

test('a mute silences the track in the same turn, and the last of quick presses holds', async () => {
  const { call, media } = await made();
  void call.microphone.toggle();
  // Read without awaiting the toggle: follow sets enabled before its first await. The microphone
  // stays open when muted, so its track is still there.
  expect(media.captured.find(({ device }) => device === 'microphone')?.track.enabled).toBe(false);
  // The camera starts switched on, so five presses go off, on, off, on, off. Three more then end
  // on, and the two live tracks are the microphone's and a single camera's.
  await Promise.all([1, 2, 3, 4, 5].map(() => call.camera.toggle()));
  expect(media.running).toEqual(['microphone']);
  await Promise.all([1, 2, 3].map(() => call.camera.toggle()));
  expect(media.captured.filter(({ track }) => track.readyState === 'live')).toHaveLength(2);
});

test('a pause keeps the choice, a flip replaces the stream, and a preview holds the camera before joining', async () => {
  const { call, media } = await made({ callingState: CallingState.IDLE });
  const { camera } = call;
  expect([camera.state.optimisticIsMute, media.running]).toEqual([false, []]);
  const closePreview = camera.hold();
  await camera.flip();
  expect([camera.state.direction, media.running]).toEqual(['back', ['camera']]);

  const resume = camera.pause();
  expect([camera.state.optimisticIsMute, media.running]).toEqual([false, []]);
  resume();
  // Resuming gives no promise and opening takes a while, hence the poll. Closing is done in the
  // same turn, so the last check can read at once.
  await expect.poll(() => media.running).toEqual(['camera']);
  closePreview();
  expect(media.running).toEqual([]);
});

test('when the other camera does not start, the first goes on', async () => {
  const { call, media } = await made();
  // Only the next opening fails. The flip then goes back to the front camera, finds the error of
  // the failed start and enables the camera again.
  vi.spyOn(media, 'getUserMedia').mockRejectedValueOnce(new Error('The camera did not start.'));
  await expect(call.camera.flip()).rejects.toThrow('did not start');
  expect([call.camera.state.direction, hasVideo(call.state.localParticipant!)]).toEqual(['front', true]);
});

test('a camera that is chosen by its id replaces the running one, until the next flip', async () => {
  const { call, media } = await made();
  const open = vi.spyOn(media, 'getUserMedia');
  await call.camera.select('wide');
  await call.camera.flip();
  // The flip clears the chosen id, so the second request names a facing mode instead.
  expect(open.mock.calls).toMatchObject([
    [{ video: { deviceId: 'wide' } }],
    [{ video: { facingMode: 'environment' } }],
  ]);
  expect(media.running).toEqual(['camera', 'microphone']);
});

test.each([
  [1000, false, ['camera', 'microphone']],
  [999, true, ['camera']],
])('a microphone that is lost after %i ms leaves the user mute: %s', async (ranFor, isMute, running) => {
  // Only Date is faked. It stands still, so the microphone has run for exactly ranFor, while the
  // timers behind the poll go on. At 1000 ms it is reopened, at 999 it is switched off.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const { call, media } = await made();
  vi.setSystemTime(Date.now() + ranFor);
  const lost = media.captured.find(({ device }) => device === 'microphone')!.track;
  lost.stop();
  lost.dispatchEvent(new Event('ended'));
  await expect.poll(() => media.running).toEqual(running);
  expect([call.microphone.state.optimisticIsMute, !hasAudio(call.state.localParticipant!)]).toEqual([
    isMute,
    isMute,
  ]);
});
