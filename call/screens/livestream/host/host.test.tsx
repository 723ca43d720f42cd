/*
 * Tests the host's screen, its start button, the badges and the livestream's picture in a browser,
 * against a fake call whose service records requests and can refuse or delay them. `showCall`
 * draws at once, while `prepareCall` hands out `show`, so that a test can first set the clock, the
 * session or a spy. Tests of the running time step a fake clock; most others poll until the screen
 * agrees.
 */
import { flushSync } from 'react-dom';
import { page } from 'vitest/browser';
import {
  type Call,
  CallingState,
  CallTypes,
  paginatedLayoutSortPreset,
  TrackType,
} from '../../../../clients/call';
import type { FakeCallScene } from '../../../../clients/call/testing';
import { slowHand } from '../../../../testing/slowHand';
import { DravelCallProvider } from '../../../providers/bindings/contexts';
import {
  button,
  buttonNames,
  fakeTheClock,
  passFrames,
  passTime,
  prepareCall,
  showCall,
  startFakeCall,
  TILE,
} from '../../../testing';
import type { VideoRendererProps } from '../../participant/VideoRenderer';
import { DurationBadge, FollowerCount } from '../badges';
import { LivestreamLayout } from '../LivestreamLayout';
import { HostLivestream } from './HostLivestream';
import { HostStartStreamButton } from './HostStartStreamButton';
import { LivestreamScreenShareToggleButton } from './mediaControls';

/**
 * The scene is spread last and only one level deep, so `settings` given by a test would replace
 * these as a whole.
 */
const hosting = (scene?: FakeCallScene): FakeCallScene => ({
  type: 'livestream',
  participants: 1,
  settings: { video: { camera_default_on: true } },
  ...scene,
});

const handlers = () => ({ onEndStreamHandler: vi.fn(), onStartStreamHandler: vi.fn() });
/**
 * Without `exact` the text would also match "Start Livestream" and "Stop Livestream".
 */
const liveBadge = page.getByText('Live', { exact: true });

// Each row holds the props, the requests expected in order, and the tracks still sent at the end.
// With HLS no `stopLive` is expected, since stopping the broadcast ends the live state too.
test.each([
  [{}, ['goLive', 'stopLive'], [TrackType.AUDIO]],
  [{ hls: true }, ['goLive', 'startHLS', 'stopHLS'], [TrackType.AUDIO]],
  [
    { disableStopPublishedStreamsOnEndStream: true },
    ['goLive', 'stopLive'],
    [TrackType.AUDIO, TrackType.VIDEO, TrackType.SCREEN_SHARE],
  ],
])('with %o, starting and ending asks %o', async (props, requests, stillSent) => {
  const on = handlers();
  const { call, service } = await showCall(<HostLivestream {...props} {...on} />, hosting());
  // Shared beforehand, so that ending the livestream has both a camera and a screen to withdraw.
  await call.screenShare.enable();
  expect(liveBadge.query()).toBeNull();

  await button('Start Livestream').click();
  await expect.element(liveBadge).toBeVisible();
  await button('Stop Livestream').click();
  await expect.element(button('Start Livestream')).toBeVisible();

  expect(liveBadge.query()).toBeNull();
  // `publish` is filtered out, which leaves only the requests that start and end the livestream.
  expect(service.requests.map(({ name }) => name).filter((name) => name !== 'publish')).toEqual(requests);
  expect(call.state.localParticipant!.publishedTracks).toEqual(stillSent);
  // `[[]]` is one call without arguments, so each handler ran exactly once and was passed nothing.
  expect(Object.values(on).map(({ mock }) => mock.calls)).toEqual([[[]], [[]]]);
});

test('a step that fails is logged, calls no handler and leaves the button true to the call', async () => {
  const on = handlers();
  const { logs, service } = await showCall(<HostLivestream hls {...on} />, hosting());
  // `goLive` is not refused, so the start fails halfway: the call is live although HLS is not.
  // That is why the button next offers to stop.
  Object.assign(service.refusals, { startHLS: 'No HLS here.', stopHLS: 'No.' });
  // Holds the answer back, so that the busy look lasts until it has been checked.
  const answer = service.delay('goLive');

  await button('Start Livestream').click();
  await expect.element(button('Loading...')).toBeDisabled();
  answer();
  await button('Stop Livestream').click();
  await expect
    .poll(() => logs)
    .toEqual(
      expect.arrayContaining(['error: Error starting livestream', 'error: Error stopping livestream']),
    );
  await expect.element(button('Stop Livestream')).toBeEnabled();
  // Flattened over both handlers, the list is empty only if neither was called.
  expect(Object.values(on).flatMap(({ mock }) => mock.calls)).toEqual([]);
});

test('a slow double tap starts the livestream, and does not end it again', async () => {
  const { service } = await showCall(<HostLivestream />, hosting());
  const tap = slowHand();
  const place = await tap(button('Start Livestream'));
  await expect.element(button('Stop Livestream')).toBeVisible();
  // Aims at the place and not at a name, because "Stop Livestream" now lies where "Start
  // Livestream" was tapped.
  await tap(place, 600);
  expect(service.asked('stopLive')).toEqual([]);
  // The same tap once more does end the livestream, so the button ignores presses only for a while
  // after it has changed.
  await tap(place, 600);
  await expect.poll(() => service.asked('stopLive')).toHaveLength(1);
});

test('whoever goes live without having joined is told that nothing is sent', async () => {
  // The missing join brings a warning and no refusal: the call still goes live.
  const { logs } = await showCall(<HostLivestream />, hosting({ callingState: CallingState.IDLE }));
  await button('Start Livestream').click();
  await expect.element(liveBadge).toBeVisible();
  expect(logs).toContainEqual(expect.stringMatching(/^warn: .* join the call first/));
});

test('another call can be started while the one before is still being asked to', async () => {
  const buttonOf = (shown: Call) => (
    <DravelCallProvider call={shown}>
      <HostStartStreamButton />
    </DravelCallProvider>
  );
  const [{ call, service, show }, next] = [await prepareCall(hosting()), await startFakeCall(hosting())];
  // The function that would release the answer is dropped, so the first call stays busy to the end
  // of the test.
  service.delay('goLive');
  const { rerender } = show(buttonOf(call));
  await button('Start Livestream').click();
  await expect.element(button('Loading...')).toBeDisabled();
  // The same tree is drawn with another call, so React would keep the busy state if `perCall` did
  // not separate the two. The check follows at once, without polling.
  rerender(buttonOf(next.call));
  expect(button('Start Livestream').element()).toBeEnabled();
});

test('the small buttons switch their devices, and those that the call forbids go', async () => {
  // The picture and the start button are left out, so that the list of names holds only the device
  // buttons. The toggle for the screen is drawn beside the host's screen to be tested along with
  // them.
  const ui = (
    <>
      <HostLivestream HostStartStreamButton={null} LivestreamLayout={null} />
      <LivestreamScreenShareToggleButton />
    </>
  );
  const { service } = await showCall(ui, hosting());
  for (const name of ['Turn microphone off', 'Turn camera off', 'Share screen']) await button(name).click();
  await expect.poll(buttonNames).toEqual(['Turn microphone on', 'Turn camera on', 'Stop sharing screen']);
  // Forbids the screen and the camera while both are switched off or on by the clicks above; their
  // buttons go, and the microphone's stays as it was.
  service.setSettings({ screensharing: { enabled: false }, video: { enabled: false } });
  await expect.poll(buttonNames).toEqual(['Turn microphone on']);
});

test('over a shared screen the camera floats between the bars, which keep clear of the insets', async () => {
  const { call, rerender } = await showCall(<HostLivestream />, hosting(), {
    root: { style: { variants: { insets: { top: 40 } } } },
  });
  const floating = page.getByTestId('local-participant');
  // The camera is on by default here, so it is the lack of a shared screen that keeps it from
  // floating.
  expect(floating.query()).toBeNull();

  await call.screenShare.enable();
  await expect.element(page.getByTestId(TILE)).toBeVisible();
  await expect.element(button('Stop Screen Sharing')).toBeVisible();
  // The running time stands for the top bar and the start button for the bottom one: the camera
  // has to begin below the first and end above the second.
  const { bottom, top } = floating.element().getBoundingClientRect();
  expect(top).toBeGreaterThan(page.getByText(/^00:/).element().getBoundingClientRect().bottom);
  // The theme sets a top inset of 40, and the bar's text must start below it.
  expect(page.getByText(/^00:/).element().getBoundingClientRect().top).toBeGreaterThan(40);
  expect(bottom).toBeLessThan(button('Start Livestream').element().getBoundingClientRect().top);

  // The new key mounts the screen afresh. Without it the height learned before would be kept, and
  // the camera would go on floating with no top bar there.
  rerender(<HostLivestream HostLivestreamTopView={null} key="without a top bar" />);
  // Lets the layout be reported before the check, as a camera that has merely not appeared yet
  // would pass too.
  await passFrames();
  expect(floating.query()).toBeNull();
  rerender(<HostLivestream />);
  await expect.element(floating).toBeInTheDocument();
  await call.camera.disable();
  await expect.element(floating).not.toBeInTheDocument();
});

describe('the running time', () => {
  test('of a host runs only while the call is live, and goes on from where it stood', async () => {
    const { call, service, show } = await prepareCall(hosting());
    fakeTheClock();
    const { host } = show(<DurationBadge mode="host" />);
    // `flushSync` has the change drawn before the clock moves, so the seconds that follow are
    // counted under the new state.
    async function timeAfter(change: () => unknown, milliseconds: number) {
      flushSync(change);
      await passTime(milliseconds);
      return host.textContent;
    }
    expect(await timeAfter(() => {}, 5000)).toBe('00:00');
    expect(await timeAfter(() => service.setLive(true), 3000)).toBe('00:03');
    // A second start event while the call is live neither resets the count nor makes it run twice
    // as fast: 3 and 2 make 5.
    expect(await timeAfter(() => call.emit({ type: 'call.live_started' }), 2000)).toBe('00:05');
    // Nine seconds off air add nothing, and the next second on air leads from 5 to 6, not back to
    // 0.
    expect(await timeAfter(() => service.setLive(false), 9000)).toBe('00:05');
    expect(await timeAfter(() => service.setLive(true), 1000)).toBe('00:06');
  });

  test('of a host runs when the call turns out to be live only after the first draw', async () => {
    const { call, service, show } = await prepareCall(hosting());
    fakeTheClock();
    service.update({ live_started_at: new Date(Date.now() - 61_500).toISOString() });
    const { session } = call.state;
    // Without its session the badge is first drawn as unknown, at 0. Giving the session back
    // changes the key, so the count starts again from 61, and two seconds later it reads 63.
    call.state.set({ session: undefined });
    const { host } = show(<DurationBadge mode="host" />);
    // Drawn at once, or on a busy machine its seconds would begin later than the clock's.
    flushSync(() => call.state.set({ session }));
    await passTime(2000);
    expect(host.textContent).toBe('01:03');
  });

  test('begins anew with another call', async () => {
    const [{ call, service, show }, next] = [await prepareCall(hosting()), await startFakeCall(hosting())];
    fakeTheClock();
    service.update({ live_started_at: new Date(Date.now() - 61_500).toISOString() });
    const badgeOf = (shown: Call) => (
      <DravelCallProvider call={shown}>
        <DurationBadge mode="host" />
      </DravelCallProvider>
    );
    const { host, rerender } = show(badgeOf(call));
    expect(host.textContent).toBe('01:01');
    // The first call had run for 61 whole seconds. The next has not gone live, so its count must
    // begin at 0 and not take over the old one.
    rerender(badgeOf(next.call));
    expect(host.textContent).toBe('00:00');
  });

  // The negative row puts the start 9 seconds ahead of the clock, which counts as 0. In the last
  // row no start is set, and a viewer's time runs from the first draw all the same.
  test.each([
    ['host', 61_500, '01:03'],
    ['viewer', 61_500, '01:03'],
    ['viewer', -9000, '00:02'],
    ['viewer', undefined, '00:02'],
  ] as const)(
    'of a %s, first drawn %s ms after the start, reads %s two seconds later',
    async (mode, ago, text) => {
      const { service, show } = await prepareCall(hosting());
      fakeTheClock();
      if (ago) service.update({ live_started_at: new Date(Date.now() - ago).toISOString() });
      const { host } = show(<DurationBadge mode={mode} />);
      await passTime(2000);
      expect(host.textContent).toBe(text);
    },
  );
});

// `undefined` acts like a prop left out, so the default applies and the number is shortened.
test.each([
  [undefined, '1.2k'],
  [false, '1234'],
])('1234 viewers, humanized: %s, read %s', async (humanizeParticipantCount, text) => {
  const { call, host } = await showCall(
    <FollowerCount humanizeParticipantCount={humanizeParticipantCount} />,
  );
  call.state.set({ participantCount: 1234 });
  await expect.poll(() => host.textContent).toBe(text);
});

describe('the picture', () => {
  // Writes down who was chosen and which track, so the tests can read the choice as text. An empty
  // text means that nothing was drawn.
  const Named = ({ participant, trackType }: VideoRendererProps) => `${participant.userId} ${trackType}`;

  test('follows the speaker, also back to one who was shown before', async () => {
    const { call, host } = await showCall(<LivestreamLayout />, { participants: 3 });
    // Ben comes twice: on his return he has been shown before, and the order brings him forward
    // only because his visibility was cleared when Cleo took over.
    for (const speaker of ['ben', 'cleo', 'ben']) {
      const { participants } = call.state;
      // All participants are updated in one go, so that no state in between has two dominant
      // speakers or none.
      call.state.updateParticipants(
        Object.fromEntries(
          participants.map((each) => [each.sessionId, { isDominantSpeaker: each.userId === speaker }]),
        ),
      );
      const isShown = () =>
        host.querySelector('video')?.srcObject === call.state.dominantSpeaker$.getValue()?.videoStream;
      await expect.poll(isShown).toBe(true);
      await passFrames();
    }
  });

  test('is the host without a camera rather than a viewer who came first', async () => {
    const { host, service } = await showCall(<LivestreamLayout VideoRenderer={Named} />, {
      type: 'livestream',
      isCreatedByMe: false,
      participants: 1,
    });
    // Ben arrives after the viewer and sends only sound, yet is chosen; the picture asks for his
    // camera track although there is none.
    service.seat({ id: 'ben' }, [TrackType.AUDIO]);
    await expect.poll(() => host.textContent).toBe('ben videoTrack');
  });

  test('is the shared screen, else the first camera, and never a camera in place of a screen', async () => {
    const { call, host, service } = await showCall(<LivestreamLayout VideoRenderer={Named} />, {
      participants: 3,
    });
    expect(host.textContent).toBe('ben videoTrack');
    service.setTracks('session-cleo', [TrackType.SCREEN_SHARE]);
    await expect.poll(() => host.textContent).toBe('cleo screenShareTrack');
    service.setTracks('session-cleo', []);
    // The call now claims a shared screen that no participant has. The picture must go empty
    // instead of showing a camera.
    call.state.set({ hasOngoingScreenShare: true });
    await expect.poll(() => host.textContent).toBe('');
    // No `ScreenShareOverlay` is given here, so the renderer gets even the user's own screen.
    await call.screenShare.enable();
    await expect.poll(() => host.textContent).toBe('anna screenShareTrack');
  });

  test("gives the call its type's order back when it goes", async () => {
    const { call, show } = await prepareCall();
    // The spy has to be in place before the first draw, since the layout sets its order on
    // mounting and the type's own on unmounting.
    const setOrder = vi.spyOn(call, 'setSortParticipantsBy');
    show(<LivestreamLayout />).unmount();
    expect(setOrder.mock.calls).toEqual([
      [paginatedLayoutSortPreset],
      [CallTypes.get('default')!.options.sortParticipantsBy],
    ]);
  });
});
