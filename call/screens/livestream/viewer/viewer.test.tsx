/*
 * Tests the viewer's screen in a browser against a fake call service: when it joins by itself,
 * what it shows from the wait to the end, what its controls do and which recordings open. A scene
 * describes the call at the start. `prepareCall` returns a `show` function for tests that must
 * arrange something before rendering, while `showCall` renders at once. From then on the tests
 * drive the service, for example through `setLive`, `end` and `refusals`, and read the page. Where
 * pauses matter, the clock is faked and `passTime` moves it.
 */
import { Linking, View } from 'react-native';
import { type Locator, page } from 'vitest/browser';
import { type Call, CallingState, TrackType } from '../../../../clients/call';
import type { FakeCallScene } from '../../../../clients/call/testing';
import { isSpeakerMuted$ } from '../../../providers/audio/callManager';
import { DravelCallProvider } from '../../../providers/bindings/contexts';
import {
  button,
  buttonNames,
  fakeTheClock,
  passFrames,
  passTime,
  prepareCall,
  render,
  showCall,
  startFakeCall,
} from '../../../testing';
import { CallContent } from '../../in-call/CallContent';
import { ViewerLivestreamTopView } from '../topViews';
import type { JoinBehavior } from './useAutomaticJoin';
import { ViewerLivestream } from './ViewerLivestream';
import { ViewerLivestreamControls } from './ViewerLivestreamControls';

const { IDLE, JOINED } = CallingState;

/**
 * The scene is spread last, so a test can override these two fields as well.
 */
const viewing = (scene?: FakeCallScene): FakeCallScene => ({
  type: 'livestream',
  isCreatedByMe: false,
  ...scene,
});
const WATCHING = viewing({ isLive: true });
/**
 * Reads the clock when it is called, so in a test with a faked clock it has to come after
 * `fakeTheClock`.
 */
const inSeconds = (seconds: number) => new Date(Date.now() + 1000 * seconds);

describe('joining by itself', () => {
  // An undefined behaviour falls back to "asap". The value "never" is outside the type and matches
  // neither behaviour, so nothing joins even though the call is live. A start at `new Date(0)` is
  // long past, which makes the call due at once without being live.
  test.each<[string, FakeCallScene, string | undefined, boolean]>([
    ['live', { isLive: true }, undefined, true],
    ['live', { isLive: true }, 'live', true],
    ['live', { isLive: true }, 'never', false],
    ['not live', {}, undefined, false],
    ['open backstage', { capabilities: ['join-backstage'] }, undefined, true],
    ['open backstage', { capabilities: ['join-backstage'] }, 'live', false],
    ['due', { startsAt: new Date(0) }, 'asap', true],
    ['due', { startsAt: new Date(0) }, 'live', false],
    ['left', { isLive: true, callingState: CallingState.LEFT }, 'asap', false],
  ])('a call that is %s (%o) with the behaviour %s: %s', async (_, scene, behavior, joins) => {
    // Only an idle call is due for joining, so idle is the starting point here, and the row "left"
    // overrides it.
    const { call, show } = await prepareCall(viewing({ callingState: IDLE, ...scene }));
    // The spy has to be there before rendering, because the join starts in an effect of the first
    // render.
    const join = vi.spyOn(call, 'join');
    show(<ViewerLivestream joinBehavior={behavior as JoinBehavior} />);
    await passFrames();
    // The exact count also fails on a second join after a successful one.
    expect(join).toHaveBeenCalledTimes(joins ? 1 : 0);
  });

  test('begins when the start is as near as the call allows, and the countdown stops at zero', async () => {
    fakeTheClock();
    const settings = { backstage: { join_ahead_time_seconds: 30 } };
    const { call, host } = await showCall(
      <ViewerLivestream />,
      viewing({ callingState: IDLE, participants: 2, settings, startsAt: inSeconds(60) }),
    );
    // The start is 60 seconds away and the call opens 30 seconds before it, so the join is due
    // after 30 seconds. At 29 seconds the call is still idle and 31 seconds remain.
    await passTime(29_000);
    expect([call.state.callingState, host.textContent]).toEqual([IDLE, 'Livestream will start in:0:31']);
    await passTime(1000);
    // This sentence was not in the text a second earlier, so it shows that the call has been
    // joined meanwhile.
    await expect.element(page.getByText('3 participants have joined early')).toBeVisible();
    // By now 70 seconds have passed, ten more than the start was away, and the countdown still
    // reads zero.
    await passTime(40_000);
    await expect.element(page.getByText('0:00', { exact: true })).toBeVisible();
  });

  test('pauses longer after each failure, and not at all once the screen has gone', async () => {
    const errors = vi.spyOn(console, 'error').mockImplementation(() => {});
    const { service, show } = await prepareCall(viewing({ callingState: IDLE, isLive: true }));
    // The service refuses the joins for as long as this text is set.
    service.refusals.join = 'Not now.';
    fakeTheClock();
    const { unmount } = show(<ViewerLivestream />);
    const tries = [];
    // The first try comes at rendering. The pauses after it are 1, 2, 4, 8 and 16 seconds, and the
    // next would be 32 but is cut to 30. The steps of 999, 1999 and 29,999 ms stop just short of a
    // pause, so the count must stay the same there and rise with the 1 ms that follows.
    for (const milliseconds of [999, 1, 1999, 1, 4000, 8000, 16_000, 29_999, 1]) {
      await passTime(milliseconds);
      tries.push(service.asked('join').length);
    }
    expect(tries).toEqual([1, 2, 2, 3, 4, 5, 6, 6, 7]);
    expect(errors.mock.calls[0]![0]).toBe('Failed to join call');
    // The minute after this is twice the longest pause, so a timer that outlived the screen would
    // show as an eighth try.
    unmount();
    await passTime(60_000);
    expect(service.asked('join')).toHaveLength(7);
  });

  test('does not wait out its pause when the stream goes live', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    // The phone's clock is ahead of the service's.
    const { call, service, show } = await prepareCall(viewing({ callingState: IDLE, startsAt: new Date(0) }));
    // By the phone's clock the start is long past, so the tries begin at once and are refused.
    service.refusals.join = 'The livestream has not started yet.';
    fakeTheClock();
    show(<ViewerLivestream />);
    // The tries come at 0, 1, 3 and 7 seconds. After four failures the pause is 8 seconds, so the
    // single second that follows the cleared refusal ends inside it and the call is still idle.
    for (const milliseconds of [1000, 2000, 4000]) await passTime(milliseconds);
    service.refusals.join = undefined;
    await passTime(1000);
    expect(call.state.callingState).toBe(IDLE);
    // Going live resets the failures and ends the pause, so the join needs no more time on the
    // clock.
    service.setLive(true);
    await passTime(0);
    expect(call.state.callingState).toBe(JOINED);
  });
});

test('a viewer waits, watches, leaves, comes back by the button, waits again and sees the end', async () => {
  const { call, host, logs, service } = await showCall(
    <ViewerLivestream />,
    viewing({ callingState: IDLE, participants: 1 }),
  );
  // The scene has no start time, so the sentence without a countdown is expected.
  expect(host.textContent).toBe('Livestream will start soon');
  service.setLive(true);
  await expect.poll(() => host.querySelector('video')).not.toBeNull();

  // The call is still live after this, yet it must not be joined again by itself: the lobby with
  // its button has to stay.
  await button('Leave Stream').click();
  await expect.element(page.getByText('Livestream is still in progress')).toBeVisible();
  service.refusals.join = 'Not now.';
  // A refused join leaves the button where it is, and the second press below uses it again.
  await button('Join Livestream').click();
  await expect.poll(() => logs).toContain('error: Error joining call:');
  service.refusals.join = undefined;
  await button('Join Livestream').click();
  await expect.element(button('Leave Stream')).toBeVisible();

  // The end of the live phase brings the lobby back without leaving the call, which is why the
  // state is still joined below.
  service.setLive(false);
  await expect.element(page.getByText('Livestream will start soon')).toBeVisible();
  expect(call.state.callingState).toBe(JOINED);
  service.end();
  await expect.poll(() => host.textContent).toBe('The livestream has ended.');
});

test('a call that cannot be loaded shows one sentence', async () => {
  const { logs, service, show } = await prepareCall(viewing({ callingState: IDLE }));
  // Set before rendering, since the lobby asks for the call as soon as it mounts.
  service.refusals.get = 'No such call.';
  const { host } = show(<ViewerLivestream />);
  // The whole text is compared, so neither a countdown nor a join button may stand beside the
  // sentence.
  await expect.poll(() => host.textContent).toBe('Error joining the livestream. Please try again later.');
  expect(logs).toContain('error: Error getting call:');
});

test('the next call in the same screen begins anew after one that was left or could not be loaded', async () => {
  // Nothing is rendered for the call yet. The test brings its own provider, so that it can
  // exchange the call while the screen stays in the same place.
  const { call, client, host, rerender, service } = await showCall(null, WATCHING);
  const screenOf = (shown: Call) => (
    <DravelCallProvider call={shown}>
      <ViewerLivestream />
    </DravelCallProvider>
  );
  rerender(screenOf(call));
  await button('Leave Stream').click();
  await expect.element(button('Join Livestream')).toBeVisible();
  // The first new call follows one that was left, the second follows one that could not be loaded.
  // Neither the memory of leaving nor the error may carry over to the next call.
  for (const number of [1, 2]) {
    const next = await startFakeCall(viewing({ callingState: IDLE, isLive: true }));
    rerender(screenOf(next.call));
    // The number is compared with itself only so that a failing test tells which round it was in.
    await expect.poll(() => [number, next.call.state.callingState]).toEqual([number, JOINED]);

    service.refusals.get = 'No such call.';
    rerender(screenOf(client.call('livestream', 'gone')));
    await expect.poll(() => host.textContent).toContain('Please try again later.');
  }
});

test('the controls of an app’s own screen neither pause nor silence the next call', async () => {
  fakeTheClock();
  const { call, rerender } = await showCall(null, WATCHING);
  const next = await startFakeCall(WATCHING);
  // The controls stand here without `ViewerLivestream` around them, so they have to begin anew for
  // another call on their own.
  const screenOf = (shown: Call) => (
    <DravelCallProvider call={shown}>
      <ViewerLivestreamControls />
    </DravelCallProvider>
  );
  rerender(screenOf(call));
  await button('Turn sound off').click();
  await button('Pause').click();
  await expect.element(button('Play')).toBeVisible();
  rerender(screenOf(next.call));
  // The picture, the mute button and the speaker are checked one by one, as a button can show the
  // right state while the speaker is still muted.
  await expect.element(button('Pause')).toBeVisible();
  await expect.element(button('Turn sound off')).toBeVisible();
  await expect.poll(() => isSpeakerMuted$.value).toBe(false);
});

test('the camera floats over a shared screen only under a top bar', async () => {
  const { rerender, service } = await showCall(<ViewerLivestream />, WATCHING);
  service.setTracks('session-ben', [TrackType.VIDEO, TrackType.SCREEN_SHARE]);
  await passFrames();
  expect(page.getByTestId('local-participant').query()).toBeNull();
  // The top bar is all that changes between the two renders, so the camera must appear because of
  // it.
  rerender(<ViewerLivestream ViewerLivestreamTopView={ViewerLivestreamTopView} />);
  await expect.element(page.getByTestId('participant-ben-is-not-speaking')).toBeVisible();
});

describe('the controls', () => {
  // Presses near the left edge, because the large play button lies over the middle of the picture.
  const touchPicture = () => button('Show controls').click({ position: { x: 20, y: 100 } });

  test('hide the play button three seconds after the last touch, and the bar at a press', async () => {
    const { show } = await prepareCall(WATCHING);
    // The clock is faked before rendering, since the timer that hides the button starts at
    // mounting.
    fakeTheClock();
    show(<ViewerLivestream />);
    // The touch at 2900 ms starts the three seconds anew. The button is therefore still there at
    // 5800 ms and gone at 5900 ms.
    await passTime(2900);
    await touchPicture();
    await passTime(2900);
    expect(buttonNames()).toContain('Pause');
    await passTime(100);
    expect(buttonNames()).toEqual(['Show controls', 'Turn sound off', 'Hide controls', 'Leave Stream']);

    await button('Hide controls').click();
    // The picture itself is all that is left to press, and it is the way back to the bar.
    expect(buttonNames()).toEqual(['Show controls']);
    await touchPicture();
    expect(buttonNames()).toEqual([
      'Show controls',
      'Pause',
      'Turn sound off',
      'Hide controls',
      'Leave Stream',
    ]);
  });

  test('keep their buttons clear of the running time on a narrow phone, also after an hour', async () => {
    const { service, show } = await prepareCall(WATCHING);
    // An hour on air brings the running time into its longer form, "1:00:00", which needs more
    // room in the bar.
    service.update({ live_started_at: inSeconds(-3600).toISOString() });
    show(
      <View style={{ width: 340, height: 600 }}>
        <ViewerLivestream />
      </View>,
    );
    const frameOf = (shown: Locator) => shown.element().getBoundingClientRect();
    // Polled, because the area of the buttons gets its least width only after they have been
    // measured.
    await expect
      .poll(() => frameOf(button('Turn sound off')).left - frameOf(page.getByText(/^1:00:/)).right)
      .toBeGreaterThan(8);
    // The gap must not be won by pushing the outermost items over the edges of the 340 wide
    // screen.
    expect(frameOf(button('Leave Stream')).right).toBeLessThan(340);
    expect(frameOf(page.getByText('Live', { exact: true })).left).toBeGreaterThan(0);
  });

  test('cover the picture while it is paused, and leave the sound on', async () => {
    const { show } = await prepareCall(WATCHING);
    fakeTheClock();
    show(<ViewerLivestream />);
    // The blackout has no name to look for, so it is found by its colour among the siblings of the
    // picture's `Pressable`.
    const isCovered = () => {
      const layers = [...button('Show controls').element().parentElement!.children];
      return layers.some((layer) => getComputedStyle(layer).backgroundColor === 'rgb(0, 0, 0)');
    };
    await button('Pause').click();
    expect([isCovered(), isSpeakerMuted$.value]).toEqual([true, false]);
    await button('Play').click();
    expect(isCovered()).toBe(false);
  });

  test('cover the camera over a shared screen too, which can be dragged while it plays', async () => {
    const { service, show } = await prepareCall(WATCHING);
    fakeTheClock();
    show(<ViewerLivestream ViewerLivestreamTopView={ViewerLivestreamTopView} />);
    service.setTracks('session-ben', [TrackType.VIDEO, TrackType.SCREEN_SHARE]);
    const camera = page.getByTestId('participant-ben-is-not-speaking');
    await expect.element(camera).toBeVisible();
    // Asks the browser which element lies uppermost at a point 20 pixels inside the camera's
    // corner. `elementFromPoint` passes over elements without pointer events, so it does not find
    // the blackout itself. While paused, it meets the picture's `Pressable`, which has risen
    // together with the layer.
    function isOnTop() {
      const { left, top } = camera.element().getBoundingClientRect();
      return camera.element().contains(document.elementFromPoint(left + 20, top + 20));
    }
    await expect.poll(isOnTop).toBe(true);
    await button('Pause').click();
    expect(isOnTop()).toBe(false);
    await button('Play').click();
    expect(isOnTop()).toBe(true);
  });

  test('start with the sound on, and a mute does not outlast the screen', async () => {
    // Muted beforehand, to show that mounting sets the speaker and does not take over what it
    // finds.
    isSpeakerMuted$.next(true);
    const { unmount } = await showCall(<ViewerLivestream />, WATCHING);
    expect(isSpeakerMuted$.value).toBe(false);
    await button('Turn sound off').click();
    await expect.poll(() => isSpeakerMuted$.value).toBe(true);
    // The next check does not poll, so the speaker must be unmuted by the time the unmounting
    // returns.
    unmount();
    expect(isSpeakerMuted$.value).toBe(false);
  });

  test('a mute ends with leaving, although the screen stays', async () => {
    await showCall(<ViewerLivestream />, WATCHING);
    await button('Turn sound off').click();
    await expect.poll(() => isSpeakerMuted$.value).toBe(true);
    await button('Leave Stream').click();
    await expect.element(button('Join Livestream')).toBeVisible();
    expect(isSpeakerMuted$.value).toBe(false);
  });

  test('a mute does not reach a call that is taken above the screen after the stream', async () => {
    const { service } = await showCall(<ViewerLivestream />, WATCHING);
    await button('Turn sound off').click();
    await expect.poll(() => isSpeakerMuted$.value).toBe(true);
    // This takes the controls off the screen before the call has ended, so the mute has to be gone
    // without their seeing the end.
    service.setLive(false);
    await expect.element(page.getByText('Livestream will start soon')).toBeVisible();
    service.end();
    const { host } = render(<CallContent />, await startFakeCall());
    // The list must hold exactly one audio element, so the check cannot pass on a call that plays
    // nothing.
    await expect.poll(() => [...host.querySelectorAll('audio')].map(({ muted }) => muted)).toEqual([false]);
  });

  test('log a failure to leave, and let a handler take the place of leaving', async () => {
    const { call, logs, rerender } = await showCall(<ViewerLivestream />, WATCHING);
    // Only the first leave is rejected; a later one would run the real method.
    const leave = vi.spyOn(call, 'leave').mockRejectedValueOnce(new Error());
    await button('Leave Stream').click();
    await expect.poll(() => logs).toContain('error: Error stopping livestream');
    // The phone icon is back in place of the spinner, so the button no longer counts as busy after
    // the failure.
    await expect.element(page.getByTestId('hang-up-call-icon')).toBeVisible();

    const onLeave = vi.fn();
    rerender(<ViewerLivestream onLeaveStreamHandler={onLeave} />);
    await button('Leave Stream').click();
    // The handler has been called once and without arguments, so the press event does not reach
    // it. The one call of `leave` is the failed one from before.
    expect([onLeave.mock.calls, leave.mock.calls.length]).toEqual([[[]], 1]);
  });
});

describe('after the end', () => {
  // 80 characters long, ten more than a row shows, so that the shortening can be seen.
  const LONG = `https://example.org/${'a'.repeat(60)}`;

  test('every recording of a session has its row, and only a web address opens, once by a double click', async () => {
    const urls = [LONG, 'javascript:alert(1)', 'tel:112'];
    // React reports duplicate keys through `console.error`. All three recordings share one
    // `session_id`, so an empty list of errors shows that their rows still have keys of their own.
    const [errors, notes] = [
      vi.spyOn(console, 'error'),
      vi.spyOn(console, 'log').mockImplementation(() => {}),
    ];
    // Replaced so that no address is really opened and each attempt is recorded.
    const open = vi.spyOn(Linking, 'openURL').mockResolvedValue(undefined);
    const { service } = await showCall(
      <ViewerLivestream />,
      viewing({ recordings: urls.map((url) => ({ session_id: 'one', url })) }),
    );
    service.end();
    // The two short addresses keep their full text and get the dots too.
    const rows = [`${LONG.slice(0, 70)}...`, 'javascript:alert(1)...', 'tel:112...'];
    await expect.poll(buttonNames).toEqual(rows);
    // Two quick presses must lead to a single opening, which the one entry in `open.mock.calls`
    // confirms below.
    await button(rows[0]!).dblClick();
    for (const row of rows.slice(1)) await button(row).click();
    expect([open.mock.calls, errors.mock.calls]).toEqual([[[LONG]], []]);
    expect(notes.mock.calls).toEqual(urls.slice(1).map((url) => ['Cannot open URL:', url]));
  });

  test('recordings that cannot be fetched leave the title alone', async () => {
    const notes = vi.spyOn(console, 'log').mockImplementation(() => {});
    const { host, service } = await showCall(<ViewerLivestream />, WATCHING);
    // Set before the end, because the recordings are requested when the view of the ended call
    // mounts.
    service.refusals.queryRecordings = 'No.';
    service.end();
    await expect.poll(() => notes.mock.lastCall?.[0]).toBe('Error fetching recordings:');
    expect(host.textContent).toBe('The livestream has ended.');
  });
});
