import {
  CallingState,
  DebounceType,
  hasAudio,
  hasPausedTrack,
  hasScreenShare,
  OwnCapability,
  TrackType,
  type VideoDimension,
} from '.';
import { eventually, heardIn, type Phone, startCallFamily } from './testing/realCalls';

const [MICROPHONE, CAMERA, SCREEN] = [0, 1, 2];

const sendersOf = ({ media }: Phone, slot: number) =>
  media.openPeers.flatMap((peer) => {
    const sender = peer.getTransceivers()[slot]?.sender;
    return sender?.track ? [sender.encoding] : [];
  });

test('as a call grows to twelve everybody is heard, and pictures shrink or pause so that the upload stays', async () => {
  const { phoneOf } = await startCallFamily();
  const phones: Phone[] = [];
  for (let count = 1; count <= 12; count++)
    phones.push(await phoneOf(`Person ${count}`, { statsInterval: 500 }));
  const [first, ...others] = phones as [Phone, ...Phone[]];
  const call = await first.ring(others);
  const capsByPeople = [
    [720, 30, 1500],
    ...Array(2).fill([360, 20, 450]),
    ...Array(2).fill([240, 15, 250]),
    ...Array(2).fill([180, 15, 150]),
    ...Array(4).fill([144, 10, 100]),
  ];
  for (const [index, phone] of others.entries()) {
    await phone.join(call);
    const links = index + 1;
    const caps = () =>
      sendersOf(first, CAMERA).map((cap) => [
        720 / cap.scaleResolutionDownBy!,
        cap.maxFramerate,
        cap.maxBitrate! / 1000,
      ]);
    await eventually(caps).toEqual(Array(Math.min(links, 10)).fill(capsByPeople[index]));
    await eventually(() => sendersOf(first, MICROPHONE)).toHaveLength(links);
    const bits = [MICROPHONE, CAMERA].flatMap((slot) => sendersOf(first, slot)).map((cap) => cap.maxBitrate!);
    expect(bits.reduce((sum, each) => sum + each)).toBeLessThan(1_550_000);
  }
  const pausedFor = (phone: Phone) =>
    phone.own(call).state.remoteParticipants.filter((each) => hasPausedTrack(each, 'videoTrack'));
  await eventually(() =>
    phones.map((phone) => [heardIn(phone.own(call)).length, pausedFor(phone).length]),
  ).toEqual(Array(12).fill([11, 1]));

  // One who does not look makes room for the one who had to wait.
  const { state, trackSubscriptionManager } = others[1]!.own(call);
  state.updateParticipantTracks('videoTrack', {
    [call.state.localParticipant!.sessionId]: { dimension: undefined },
  });
  trackSubscriptionManager.apply(DebounceType.MEDIUM);
  await eventually(() => pausedFor(others[0]!)).toEqual([]);
  expect(sendersOf(first, CAMERA)).toHaveLength(10);
});

test('a new link begins with a picture small enough to get through at once', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben, cleo] = [
    await phoneOf('Anna', { warmUp: 60_000 }),
    await phoneOf('Ben'),
    await phoneOf('Cleo'),
  ];
  const call = await anna.ring([ben, cleo]);
  await ben.join(call);
  await eventually(() => sendersOf(anna, CAMERA)).toMatchObject([
    { scaleResolutionDownBy: 2, maxBitrate: 1_500_000 },
  ]);
  await cleo.join(call);
  await eventually(() => sendersOf(anna, CAMERA)[1]).toMatchObject({
    scaleResolutionDownBy: 4,
    maxBitrate: 450_000,
  });
});

test('a picture stops for a wish that was applied or while it is switched off, and not for one only recorded', async () => {
  const { ben, annas, bens } = await (await startCallFamily()).talking();
  const { sessionId } = bens.state.localParticipant!;
  const picturesOfBen = () => sendersOf(ben, CAMERA).length;
  const wish = (dimension?: VideoDimension) =>
    annas.state.updateParticipantTracks('videoTrack', { [sessionId]: { dimension } });
  await eventually(picturesOfBen).toBe(1);

  wish(undefined);
  await annas.microphone.disable();
  await annas.camera.disable();
  await eventually(() => bens.state.remoteParticipants[0]?.publishedTracks).toEqual([]);
  expect(picturesOfBen()).toBe(1);
  annas.trackSubscriptionManager.apply(DebounceType.MEDIUM);
  await eventually(picturesOfBen).toBe(0);

  wish({ width: 300, height: 200 });
  annas.trackSubscriptionManager.apply(DebounceType.IMMEDIATE);
  await eventually(picturesOfBen).toBe(1);
  annas.setParticipantVideoEnabled(sessionId, false);
  await eventually(picturesOfBen).toBe(0);
  annas.setParticipantVideoEnabled(sessionId, true);
  await eventually(picturesOfBen).toBe(1);
});

test('a shared screen is a second video that comes first, and ends when the system stops it', async () => {
  const { anna, ben, annas, bens } = await (await startCallFamily()).talking();
  ben.media.refusals.screen = 'Not allowed.';
  await expect(bens.screenShare.enable()).rejects.toThrow('Not allowed.');
  delete ben.media.refusals.screen;
  bens.screenShare.enableScreenShareAudio();
  await bens.screenShare.enable();
  const stream = expect.anything();
  await eventually(() => annas.state.participants[0]).toMatchObject({
    name: 'Ben',
    videoStream: stream,
    screenShareStream: stream,
    screenShareAudioStream: stream,
  });
  await eventually(() => [sendersOf(ben, SCREEN).length, sendersOf(anna, SCREEN).length]).toEqual([1, 0]);

  ben.media.captured.find(({ device }) => device === 'screen')?.track.dispatchEvent(new Event('ended'));
  await eventually(() => annas.state.participants.some(hasScreenShare)).toBe(false);
  expect([bens.screenShare.state.optimisticIsMute, ben.media.running]).toEqual([
    true,
    ['camera', 'microphone'],
  ]);
});

test("a shared screen's sound is stopped alone, and then its picture", async () => {
  const { ben, annas, bens } = await (await startCallFamily()).talking();
  const sent = () => annas.state.remoteParticipants[0]?.publishedTracks;
  bens.screenShare.enableScreenShareAudio();
  await bens.screenShare.enable();
  await eventually(sent).toContain(TrackType.SCREEN_SHARE_AUDIO);
  await bens.stopPublish(TrackType.SCREEN_SHARE_AUDIO);
  await eventually(sent).toEqual([TrackType.AUDIO, TrackType.VIDEO, TrackType.SCREEN_SHARE]);
  await bens.stopPublish(TrackType.SCREEN_SHARE);
  await eventually(sent).toEqual([TrackType.AUDIO, TrackType.VIDEO]);
  expect(ben.media.running).toEqual(['camera', 'microphone']);
});

test('only a change emits, and only the participant who changed is new', async () => {
  const { anna, annas, bens } = await (await startCallFamily()).talking();
  await eventually(() => annas.state.localParticipant?.connectionQuality).toBeTruthy();
  await eventually(() => annas.state.remoteParticipants[0]?.videoStream).toBeDefined();
  const { localParticipant: own, remoteParticipants } = annas.state;
  const lists: unknown[] = [];
  annas.state.participants$.subscribe((list) => lists.push(list));
  annas.resetReaction(own!.sessionId);
  annas.state.updateParticipant(own!.sessionId, { isSpeaking: false });
  annas.state.updateParticipantTracks('videoTrack', {
    [remoteParticipants[0]!.sessionId]: { dimension: { width: 9, height: 9 } },
  });
  await annas.get();
  expect(lists).toHaveLength(1);

  const reaction = { type: 'reaction', emoji_code: ':like:', custom: {} };
  await bens.sendReaction(reaction);
  await eventually(() => annas.state.remoteParticipants[0]?.reaction).toEqual(reaction);
  anna.media.peers[0]!.heardLevel = 0.3;
  await eventually(() => annas.state.remoteParticipants[0]).toMatchObject({ name: 'Ben', isSpeaking: true });
  anna.media.peers[0]!.heardLevel = 0;
  await eventually(() => annas.state.remoteParticipants[0]).toMatchObject({
    isSpeaking: false,
    isDominantSpeaker: true,
  });
  expect(annas.state.localParticipant).toBe(own);
});

test('a right that is revoked closes the device, and one that is granted on request leaves it off', async () => {
  const { anna, ben, annas, bens } = await (await startCallFamily()).talking();
  const permissions = [OwnCapability.SEND_AUDIO];
  anna.media.peers[0]!.addTransceiver('audio');
  await annas.revokePermissions(ben.person.id, permissions);
  const received = anna.media.peers[0]!.getTransceivers().map(({ receiver }) => receiver.track);
  expect(received.map(({ enabled }) => enabled)).toEqual([false, true, true, true, false]);
  expect(annas.state.remoteParticipants[0]?.audioStream).toBeUndefined();
  await eventually(() => ben.media.running).toEqual(['camera']);
  await expect(bens.microphone.toggle()).rejects.toThrow('You may not');

  annas.on('call.permission_request', (event) => annas.grantPermissions(event.user.id, event.permissions));
  await bens.requestPermissions({ permissions });
  await eventually(() => bens.state.ownCapabilities).toContain(OwnCapability.SEND_AUDIO);
  expect(bens.microphone.state.optimisticIsMute).toBe(true);
  await bens.microphone.toggle();
  await eventually(() => annas.state.remoteParticipants.map(hasAudio)).toEqual([true]);
  expect(received[MICROPHONE]?.enabled).toBe(true);
});

test('viewers only receive, and only while the host is live', async () => {
  const { phoneOf, clock } = await startCallFamily();
  const [host, ben, cleo] = [await phoneOf('Host'), await phoneOf('Ben'), await phoneOf('Cleo')];
  const call = await host.open('livestream', [ben, cleo], {
    starts_at: new Date(Date.now() + 600_000).toISOString(),
    settings_override: { backstage: { join_ahead_time_seconds: 300 } },
  });
  await expect(ben.join(call)).rejects.toThrow('not started yet');
  expect(ben.own(call).state.callingState).toBe(CallingState.IDLE);
  await clock.advance(300_000);
  const bens = await ben.join(call);
  const links = () => [host, ben, cleo].map(({ media }) => media.openPeers.length);
  expect(links()).toEqual([0, 0, 0]);

  const events: unknown[] = [];
  call.on('call.live_started', ({ call }) => events.push(call.session?.live_ended_at));
  await call.goLive();
  await call.goLive();
  const cleos = await cleo.join(call);
  await eventually(() => [bens, cleos].map(heardIn)).toEqual([['Host'], ['Host']]);
  expect([links(), events, ben.media.captured, bens.ringing]).toEqual([[2, 1, 1], [null], [], false]);
  expect(bens.state.participants[0]?.name).toBe('Host');

  await cleos.leave();
  await cleos.join();
  await eventually(() => heardIn(cleos)).toEqual(['Host']);
  await expect(call.startHLS()).rejects.toThrow('cannot broadcast');
  await call.stopPublish(TrackType.VIDEO);
  await call.stopHLS();
  await eventually(links).toEqual([0, 0, 0]);
  expect([bens.state.values.isLive, host.media.running]).toEqual([false, ['microphone']]);

  const ended = new Promise((resolve) => bens.on('call.ended', resolve));
  await call.endCall();
  await ended;
  expect([bens.state.endedAt, await bens.queryRecordings()]).toEqual([expect.any(Date), { recordings: [] }]);
});

test('a call without a ring waits for people, and shows who is in before one joins', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const call = await anna.open('default', [ben]);
  const bens = ben.own(call);
  await bens.get();
  expect([bens.state.session?.participants.length, ben.leftovers]).toEqual([1, []]);
  ben.line.goDown();
  await call.leave();
  await anna.client.queryCalls();
  ben.line.isDown = false;
  await eventually(() => bens.state.session?.participants).toEqual([]);
  await Promise.all([bens.join({ create: true }), call.join()]);
  await eventually(() => [heardIn(call), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});
