/*
 * Checks the calling client on a bare page, without the app's screens, by reading streams,
 * statistics and tracks inside the browser. `talking` brings two people into one call and returns
 * once picture and sound arrive on both sides, so a later failure belongs to the test's own steps.
 * The probes take one short sample each, and `soon` repeats them until the expected value appears.
 * Functions given to `evaluate` run in the page, so values from the test must be passed as
 * arguments.
 */
import type { TestPerson } from '../server/testing';
import { setUpJourney } from './harness/journey';
import { singingMicrophone } from './harness/sound';
import type { Member } from './harness/Vinto';
import type { Bare } from './hosts/BareCall';

/**
 * This exists in the page and not in the test process, so it can be used just inside functions
 * that run in the browser.
 */
declare const bare: Bare;

/**
 * Nobody clicks on these pages. The flags therefore answer the permission question and let sound
 * play without a press.
 */
const vinto = setUpJourney({ relay: { port: 0, host: '127.0.0.1' } }, [
  ...singingMicrophone(),
  '--use-fake-ui-for-media-stream',
  '--autoplay-policy=no-user-gesture-required',
]);

const soon = <Value>(read: () => Promise<Value>) => expect.poll(read, { timeout: 25_000, interval: 100 });
const BOTH = { moves: true, sounds: true };

async function open(account: TestPerson, params = {}) {
  const member = await vinto.host(account, 'BareCall', params);
  // The page sets `bare` while it loads, and an earlier `evaluate` would fail on the missing name.
  await member.page.waitForFunction(() => 'bare' in window);
  onTestFinished(() => member.page.close());
  return member;
}

/** What arrives of the other person. */
const arrivesAt = ({ page }: Member) =>
  page.evaluate(async () => {
    // Before there is a call or another person in it, `other` is undefined, and both probes are
    // handed undefined.
    const [other] = bare.client.state.calls[0]?.state.remoteParticipants ?? [];
    const [moves, level] = await Promise.all([
      bare.isMoving(other?.videoStream),
      bare.loudestIn(other?.audioStream, 700),
    ]);
    // A level of 0.02 counts as sound, while exactly 0.01 does not.
    return { moves, sounds: level > 0.01 };
  });

const framesSentBy = ({ page }: Member) =>
  page.evaluate(async () => {
    const count = async () => {
      // Sending is read from the newest peer connection. A missing entry counts as 0 frames.
      const entries = [...(await bare.peers.at(-1)!.getStats()).values()];
      return entries.find(({ type, mid }) => type === 'outbound-rtp' && mid === '1')?.framesSent ?? 0;
    };
    const before = await count();
    // `framesSent` is a running total, so the difference over 700 ms tells whether sending goes
    // on: 120 and then 141 gives 21, and a paused picture gives 0.
    await new Promise((resolve) => setTimeout(resolve, 700));
    return (await count()) - before;
  });

async function talking(params = {}) {
  const accounts = [await vinto.server.admit('Anna'), await vinto.server.admit('Ben')] as const;
  const [anna, ben] = await Promise.all([open(accounts[0], params), open(accounts[1], params)]);
  await anna.page.evaluate(
    (members) =>
      bare.client
        .call('default', `c${Date.now()}`)
        .getOrCreate({ ring: true, video: true, data: { members } }),
    accounts.map(({ id }) => ({ user_id: id })),
  );
  // Ben never creates the call. It turns up in his client through the ring, and until then
  // `calls[0]` is undefined.
  await ben.page.waitForFunction(() => bare.client.state.calls.length > 0);
  await ben.page.evaluate(() => bare.client.state.calls[0]!.join());
  // Ben is the one told to join, so this also waits until Anna's side has followed and media flows
  // both ways.
  await soon(() => Promise.all([anna, ben].map(arrivesAt))).toEqual([BOTH, BOTH]);
  return { anna, ben };
}

test('two see and hear each other, and what is off screen, muted or forbidden does not arrive', async () => {
  const { anna, ben } = await talking();
  await ben.page.evaluate(async () => {
    const { state } = bare.client.state.calls[0]!;
    // Levels are measured on what is played.
    const player = Object.assign(new Audio(), { srcObject: state.remoteParticipants[0]?.audioStream });
    await player.play();
    // Waits until the client itself reports Anna as speaking, which needs her sound to be playing
    // at that moment.
    await new Promise((heard) =>
      state.remoteParticipants$.subscribe(([anna]) => anna?.isSpeaking && heard(anna)),
    );
    player.pause();
  });

  // Tells Ben's client how large Anna's picture is shown. Undefined stands for a picture that is
  // off screen, and applying at once avoids the usual delay.
  const show = (dimension?: { width: number; height: number }) =>
    ben.page.evaluate((dimension) => {
      const { state, trackSubscriptionManager } = bare.client.state.calls[0]!;
      state.updateParticipantTracks('videoTrack', {
        [state.remoteParticipants[0]!.sessionId]: { dimension },
      });
      trackSubscriptionManager.apply(bare.library.DebounceType.IMMEDIATE);
    }, dimension);
  await show(undefined);
  // Anna must stop sending altogether, not just have her frames dropped on the way to Ben.
  await soon(() => framesSentBy(anna)).toBe(0);
  await show({ width: 120, height: 90 });
  // For a tile 90 high, a frame of at most 180 must arrive instead of the full picture.
  await soon(() =>
    ben.page.evaluate(async () => {
      const entries = [...(await bare.peers[0]!.getStats()).values()];
      return entries.find(({ type, mid }) => type === 'inbound-rtp' && mid === '1').frameHeight;
    }),
  ).toBeLessThanOrEqual(180);

  const toggle = () =>
    anna.page.evaluate(async () => {
      const { microphone, camera } = bare.client.state.calls[0]!;
      await Promise.all([microphone.toggle(), camera.toggle()]);
    });
  await toggle();
  await soon(() => arrivesAt(ben)).toEqual({ moves: false, sounds: false });
  await toggle();
  await soon(() => arrivesAt(ben)).toEqual(BOTH);

  // Ben's phone goes on sending a microphone of its own, which his client knows nothing of.
  await ben.page.evaluate(async () => {
    const { sender } = bare.peers[0]!.getTransceivers()[0]!;
    const [track] = (await navigator.mediaDevices.getUserMedia({ audio: true })).getTracks();
    // The track goes straight onto the sender, past the client. Replacing the method with one that
    // does nothing then keeps the client from swapping the track out again.
    await sender.replaceTrack(track!);
    sender.replaceTrack = async () => {};
  });
  // Listens to the receiver's own track, so that what Anna's client believes about Ben's
  // microphone plays no part.
  const loudnessOfBen = () =>
    anna.page.evaluate(() => bare.loudestIn(new MediaStream([bare.peers[0]!.getReceivers()[0]!.track]), 700));
  // Sound has to arrive first, or the silence after the permission is revoked would prove nothing.
  await soon(loudnessOfBen).toBeGreaterThan(0.01);
  await anna.page.evaluate(
    (id) => bare.client.state.calls[0]!.revokePermissions(id, ['send-audio']),
    ben.account.id,
  );
  // Read once and without polling: silence must be complete by the time the revoking call has
  // returned.
  expect(await loudnessOfBen()).toBe(0);

  // Anna alone leaves, yet the captured tracks must end on both pages.
  await anna.page.evaluate(() => bare.client.state.calls[0]!.leave());
  for (const { page } of [anna, ben])
    await page.waitForFunction(() => bare.captured.every(({ readyState }) => readyState === 'ended'));
});

test('a call through the relay alone goes on after a restart of the server and its relay', async () => {
  const { anna, ben } = await talking({ relayOnly: 'yes' });
  // Neither page is reloaded, so the clients have to find their way back by themselves within the
  // polling time.
  await vinto.server.stop();
  await soon(() => arrivesAt(ben)).toEqual({ moves: false, sounds: false });
  await vinto.server.start();
  await soon(() => Promise.all([anna, ben].map(arrivesAt))).toEqual([BOTH, BOTH]);
});

test('someone alone in a call gets their own picture and sound back', async () => {
  const { page } = await open(await vinto.server.admit('Cleo'));
  await page.evaluate(() => bare.client.call('default', 'alone').join({ create: true }));
  const cameBack = () =>
    page.evaluate(async () => {
      const { waitForLoopbackStreams, withLoopbackAudioEnabled } = bare.library;
      // Without streams the empty object lets the probes run on undefined, and `soon` can try
      // again.
      const streams = (await waitForLoopbackStreams(bare.client.state.calls[0]!)) ?? {};
      const listen = () => bare.loudestIn(streams.loopbackAudioStream, 700);
      // The level is taken inside the callback, while the loopback sound is switched on.
      const level = await withLoopbackAudioEnabled(streams, listen);
      return { moves: await bare.isMoving(streams.loopbackVideoStream), sounds: level > 0.01 };
    });
  await soon(cameBack).toEqual(BOTH);
  await page.evaluate(() => bare.client.state.calls[0]!.leave());
  // The list also fixes the number of connections: exactly two were made, and both are closed.
  expect(await page.evaluate(() => bare.peers.map(({ connectionState }) => connectionState))).toEqual([
    'closed',
    'closed',
  ]);
});
