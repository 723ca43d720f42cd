import { CallingState, hasVideo } from '..';
import { createFakeCall, type FakeCallScene, PEOPLE } from '.';

async function made(scene: FakeCallScene) {
  const fake = await createFakeCall(scene);
  onTestFinished(() => fake.client.disconnectUser());
  return fake;
}

test.each([1, 9])('a made-up call of %i is connected when it is handed over', async (participants) => {
  const { call } = await made({ participants });
  expect(call.state.participants.filter((each) => hasVideo(each) && each.videoStream)).toHaveLength(
    participants,
  );
});

test('a made-up ring goes on as a real one does', async () => {
  const { call, client, service, media } = await made({ callingState: CallingState.RINGING });
  expect([client.state.calls, call.ringing, media.running]).toEqual([[call], true, ['camera', 'microphone']]);
  service.seat(PEOPLE[1]!);
  await expect.poll(() => call.state.remoteParticipants[0]?.videoStream).toBeDefined();
  service.seat(PEOPLE[2]!);
  await expect.poll(() => call.state.remoteParticipants[1]?.videoStream).toBeDefined();
  service.end();
  expect([client.state.calls, media.running]).toEqual([[], []]);
});
