import { clampLoopbackRecordingDuration, getLoopbackStreams, waitForLoopbackStreams } from '.';
import { createFakeCall, PEOPLE } from './testing';

test('the loopback gives what is published, and ends when somebody comes', async () => {
  const { call, client, service, media } = await createFakeCall({ participants: 1 });
  onTestFinished(() => client.disconnectUser());
  await call.camera.disable();
  expect(await waitForLoopbackStreams(call, { timeoutMs: 20 })).toBeNull();
  const sound = await waitForLoopbackStreams(call, { includeVideo: false });
  expect([sound?.audioTrack?.enabled, sound?.videoTrack]).toEqual([false, undefined]);

  const stop = new AbortController();
  const waits = [waitForLoopbackStreams(call), waitForLoopbackStreams(call, { signal: stop.signal })];
  stop.abort();
  await expect(waits[1]).rejects.toMatchObject({ name: 'AbortError' });
  await call.camera.enable();
  expect((await waits[0])?.videoTrack).toBeDefined();
  expect(media.openPeers).toHaveLength(2);

  service.seat(PEOPLE[1]!);
  expect([media.openPeers.length, media.received.has(sound!.loopbackAudioStream!)]).toEqual([1, false]);
  expect(getLoopbackStreams(call, call.state.localParticipant).loopbackVideoStream).toBeUndefined();
});

test('a recording lasts from a second to a minute', () => {
  expect([5, 2500, 1e9, Number.NaN].map(clampLoopbackRecordingDuration)).toEqual([
    1000, 2500, 60_000, 10_000,
  ]);
});
