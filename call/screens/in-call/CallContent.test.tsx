/*
 * Tests the whole call screen against a fake call service: who stands in the grid, who floats,
 * what a press swaps, and what changes in picture-in-picture. Most tests render the screen, change
 * the call through the service or its state, and read back the tiles by their user ids. Where
 * delays matter, a fake clock replaces the real one and the test moves it on by hand. Other tests
 * count redraws, follow the video elements, or watch the audio session and the native module.
 */
import { Profiler } from 'react';
import { page } from 'vitest/browser';
import { type Call, TrackType } from '../../../clients/call';
import { PEOPLE } from '../../../clients/call/testing';
import { getInCallManager } from '../../providers/audio/callManager';
import { DravelCallProvider } from '../../providers/bindings/contexts';
import { CallKitNativeModule } from '../../providers/CallKitNativeModule';
import { isInPiPMode$ } from '../../providers/pip/pipState';
import {
  button,
  buttonNames,
  fakeTheClock,
  passTime,
  prepareCall,
  showCall,
  startFakeCall,
  TILE,
  tilesIn,
} from '../../testing';
import { ParticipantLabel, type ParticipantLabelProps } from '../participant/ParticipantLabel';
import { VideoRenderer, type VideoRendererProps } from '../participant/VideoRenderer';
import { CallContent } from './CallContent';

const { AUDIO, SCREEN_SHARE, VIDEO } = TrackType;
const CAMERA_ON = { settings: { video: { camera_default_on: true } } };

const layout = () => ({ grid: tilesIn('call-participants-grid'), floating: tilesIn('local-participant') });
const spotlight = () => tilesIn('call-participants-spotlight');

// This state is shared by the tests and outlives the screen, so a test that leaves it on would
// change the next one.
afterEach(() => isInPiPMode$.next(false));

// The own tile floats only among two or three people. Alone it fills the grid, and from four on it
// joins the others there as the last.
test.each([
  [1, ['anna'], []],
  [2, ['ben'], ['anna']],
  [3, ['ben', 'cleo'], ['anna']],
  [4, ['ben', 'cleo', 'david', 'anna'], []],
])('of %i people %o stand in the grid and %o floats', async (participants, grid, floating) => {
  await showCall(<CallContent />, { participants });
  await expect.poll(layout).toEqual({ grid, floating });
});

test('without a call the screen is empty', async () => {
  await showCall(<CallContent />, {}, { call: undefined });
  // Hanging up stays possible, so that one can still leave the empty screen.
  expect([layout(), buttonNames()]).toEqual([{ grid: [], floating: [] }, ['Hang up']]);
});

test('a press swaps the two pictures, which outlasts a third person and a shared screen', async () => {
  const swapped = { grid: ['anna'], floating: ['ben'] };
  const { service } = await showCall(<CallContent />);
  await button('Swap pictures').click();
  await expect.poll(layout).toEqual(swapped);

  const cleo = service.seat(PEOPLE[2]!);
  // With three people the own tile floats whether or not the pictures were swapped before.
  await expect.poll(layout).toEqual({ grid: ['ben', 'cleo'], floating: ['anna'] });
  // This press must leave the remembered swap alone: once the third person is gone, the pictures
  // are still swapped.
  await button('Swap pictures').click();
  service.unseat(cleo);
  await expect.poll(layout).toEqual(swapped);

  service.setTracks('session-ben', [AUDIO, SCREEN_SHARE]);
  // A shared screen brings the spotlight by itself, and nobody floats while it lasts.
  await expect.poll(spotlight).toEqual(['ben', 'ben', 'anna']);
  expect(layout().floating).toEqual([]);
  service.setTracks('session-ben', [AUDIO]);
  await expect.poll(layout).toEqual(swapped);

  // Back among two, a second press undoes the swap.
  await button('Swap pictures').click();
  await expect.poll(layout).toEqual({ grid: ['ben'], floating: ['anna'] });
});

test('the next call shows the other person large again', async () => {
  const inCall = (shown: Call) => (
    <DravelCallProvider call={shown}>
      <CallContent />
    </DravelCallProvider>
  );
  const [{ call, show }, next] = [await prepareCall(), await startFakeCall()];
  const { rerender } = show(inCall(call));
  await button('Swap pictures').click();
  await expect.poll(layout).toEqual({ grid: ['anna'], floating: ['ben'] });
  // The same tree is drawn again with another call, so a swap remembered by the screen alone would
  // carry over into it.
  rerender(inCall(next.call));
  await expect.poll(layout).toEqual({ grid: ['ben'], floating: ['anna'] });
});

test('somebody who is gone again within 300 ms is never shown', async () => {
  const { service, show } = await prepareCall();
  // Set before the screen is drawn, so that the timers which the screen starts run on the fake
  // clock.
  fakeTheClock();
  show(<CallContent />);
  const cleo = service.seat(PEOPLE[2]!);
  await passTime(299);
  expect(layout().grid).toEqual(['ben']);
  service.unseat(cleo);
  service.seat(PEOPLE[3]!);
  // The 300 ms count from the last change, not from the first. The second newcomer arrives at 299
  // ms, is still missing at 598 ms and appears at 599 ms.
  await passTime(299);
  expect(layout().grid).toEqual(['ben']);
  await passTime(1);
  expect(layout().grid).toEqual(['ben', 'david']);
});

test.each([
  [3, 'grid'],
  [6, 'grid'],
  [4, 'spotlight'],
] as const)(
  "among %i people in the %s, a change redraws only that person's tile",
  async (participants, kind) => {
    // A profiler around the label and the video of each tile reports a redraw under the user's id.
    // As a set it tells who was redrawn, not how often.
    const drawn = new Set<string>();
    const note = (id: string) => drawn.add(id);
    const Renderer = (props: VideoRendererProps) => (
      <Profiler id={props.participant.userId} onRender={note}>
        <VideoRenderer {...props} />
      </Profiler>
    );
    const Label = (props: ParticipantLabelProps) => (
      <Profiler id={props.participant.userId} onRender={note}>
        <ParticipantLabel {...props} />
      </Profiler>
    );
    const { call, service, show } = await prepareCall({ participants, ...CAMERA_ON });
    const { host } = show(<CallContent layout={kind} ParticipantLabel={Label} VideoRenderer={Renderer} />);
    // The pictures have to be there before counting starts, since their arrival causes redraws as
    // well. The spotlight shows three of them among four people.
    await expect.poll(() => host.querySelectorAll('video').length).toBe(kind === 'grid' ? participants : 3);
    fakeTheClock();
    // Forgets earlier redraws, makes the change, and lets a second pass so that delayed redraws
    // are caught too.
    async function drawnBy(change: () => unknown) {
      drawn.clear();
      await change();
      await passTime(1000);
      return [...drawn];
    }
    // What the first layout told the call has to come back first.
    await expect
      .poll(() => drawnBy(() => call.state.updateParticipant('session-ben', { name: String(Date.now()) })))
      .toEqual(['ben']);
    // An update that changes nothing is sent once and its redraws are dropped, so that they are
    // not blamed on the first change measured below.
    await drawnBy(() => service.update({}));

    // Each change concerns one person: a published track, the own microphone, the own camera, and
    // somebody who starts to speak. A second id in a result means that a tile is given something
    // new without need, such as a fresh object or function.
    expect(await drawnBy(() => service.setTracks('session-cleo', [VIDEO]))).toEqual(['cleo']);
    expect(await drawnBy(() => call.microphone.toggle())).toEqual(['anna']);
    expect(await drawnBy(() => call.camera.flip())).toEqual(['anna']);
    expect(await drawnBy(() => call.state.updateParticipant('session-ben', { isSpeaking: true }))).toEqual([
      'ben',
    ]);
  },
);

// In the first three rows the speaker is already in sight, so the order stays. In the last one the
// speaker is too far down among nine people and moves to the front.
test.each([
  [3, 'cleo', 'ben'],
  [4, 'david', 'ben'],
  [9, 'david', 'ben'],
  [9, PEOPLE[7]!.id, PEOPLE[7]!.id],
])(
  'only a speaker out of sight moves: of %i people %s talks, and %s is first',
  async (participants, id, first) => {
    const { call, show } = await prepareCall({ participants });
    fakeTheClock();
    show(<CallContent />);
    await passTime(1000);
    await passTime(1000);
    // The order of the rest is taken beforehand, without the one expected first, to show that the
    // others only make room and do not change places among themselves.
    const others = layout().grid.filter((other) => other !== first);
    // The second round lets the dominant speaker fall silent, which must not send the tile back.
    for (const isSpeaking of [true, false]) {
      call.state.updateParticipant(`session-${id}`, { isDominantSpeaker: true, isSpeaking });
      await passTime(1000);
      expect(layout().grid).toEqual([first, ...others]);
    }
  },
);

test('a tile that changes its place keeps its playing picture', async () => {
  const { call, host } = await showCall(<CallContent />, { participants: 5, ...CAMERA_ON });
  const videos = () => new Set(host.querySelectorAll('video'));
  await expect.poll(() => videos().size).toBe(5);
  // Remembers the elements themselves. A tile that was built anew instead of moved would bring a
  // video that is not in this set.
  const before = videos();
  call.pin('session-emma');
  await expect.poll(() => layout().grid[0]).toBe('emma');
  expect([...videos()].filter((video) => !before.has(video))).toEqual([]);
  // A browser may pause a video whose element is moved within the page, so the same element is not
  // enough: it also has to play again.
  await expect.poll(() => [...videos()].filter((video) => video.paused)).toEqual([]);
});

test('the audio session lasts as long as the screen, in its first mode', async () => {
  const manager = getInCallManager()!;
  // The spies are set before the screen is drawn, because the session starts with it.
  const [start, stop] = [vi.spyOn(manager, 'start'), vi.spyOn(manager, 'stop')];
  const { rerender } = await showCall(<CallContent initialInCallManagerAudioMode="audio" />);
  rerender(<CallContent initialInCallManagerAudioMode="video" />);
  // Another mode given later neither restarts nor stops the session; only the first one counts.
  expect([start.mock.calls, stop.mock.calls]).toEqual([[[{ media: 'audio' }]], []]);
  // Drawing nothing removes the screen, which has to end the session exactly once.
  rerender(null);
  expect(stop).toHaveBeenCalledOnce();
});

test('in landscape the bar stands beside the people, and pieces given as null are left out', async () => {
  const { rerender } = await showCall(<CallContent landscape />);
  const frameOf = (testID: string) => page.getByTestId(testID).element().getBoundingClientRect();
  expect(frameOf('hang-up-call').left).toBeGreaterThan(frameOf('call-participants-grid').right);
  rerender(<CallContent CallControls={null} FloatingParticipantView={null} />);
  // Without the floating view the own picture is not moved into the grid; it is simply not shown.
  expect([layout(), buttonNames()]).toEqual([{ grid: ['ben'], floating: [] }, []]);
});

describe('in picture-in-picture', () => {
  test('only the one who speaks is shown, without label or controls', async () => {
    const { call, host } = await showCall(<CallContent />, { participants: 3 });
    isInPiPMode$.next(true);
    // While nobody is the dominant speaker, the first of the others is shown.
    await expect.poll(layout).toEqual({ grid: ['ben'], floating: [] });
    await expect.poll(() => [host.textContent, buttonNames()]).toEqual(['', []]);

    // The own session becomes the dominant speaker below. The window then returns to the first of
    // the others and does not show one's own picture.
    const own = call.state.localParticipant!.sessionId;
    call.state.updateParticipant('session-cleo', { isDominantSpeaker: true });
    await expect.poll(() => layout().grid).toEqual(['cleo']);
    call.state.updateParticipants({
      'session-cleo': { isDominantSpeaker: false },
      [own]: { isDominantSpeaker: true },
    });
    await expect.poll(() => layout().grid).toEqual(['ben']);
  });

  test.each(['grid', 'spotlight'] as const)(
    'in the %s nobody else is received, until it ends',
    async (layout) => {
      const { call } = await showCall(<CallContent layout={layout} />, { participants: 4 });
      // A wanted value of 0 for the video means that the person's picture is not asked for. The
      // ids left are those whose video is still received.
      const received = () =>
        call.state.remoteParticipants
          .filter(({ sessionId }) => call.state.wantedOf(sessionId)[VIDEO] !== 0)
          .map(({ userId }) => userId);
      await expect.poll(received).toEqual(['ben', 'cleo', 'david']);
      isInPiPMode$.next(true);
      await expect.poll(received).toEqual(['ben']);
      // Leaving the mode has to ask for the others again, or their tiles would stay without a
      // picture.
      isInPiPMode$.next(false);
      await expect.poll(received).toEqual(['ben', 'cleo', 'david']);
    },
  );

  test('the spotlight has no strip', async () => {
    isInPiPMode$.next(true);
    await showCall(<CallContent layout="spotlight" />, { participants: 3 });
    // Three people are in the call and the mode is on from the first render, yet a single tile is
    // drawn.
    expect(page.getByTestId(TILE).elements()).toHaveLength(1);
  });

  // The end of a call shows up in two ways, as an event and as a change of the calling state. Each
  // asks on its own, so the native call is made twice. Outside the mode neither does.
  test.each([
    [true, ['call.ended', 'callingState: LEFT']],
    [false, []],
  ])('(%s) the end of the call asks to leave the window due to %o', async (isActive, causes) => {
    const exit = vi.spyOn(CallKitNativeModule, 'exitPipMode');
    isInPiPMode$.next(isActive);
    const { logs, service } = await showCall(<CallContent />);
    service.end();
    // Sorted, because the order in which the two causes report is not part of the check.
    const exits = logs.filter((line) => line.includes('PiP')).sort();
    expect(exits).toEqual(causes.map((cause) => `debug: exiting PiP mode due to ${cause}`));
    expect(exit).toHaveBeenCalledTimes(causes.length);
  });
});

test('a reaction is shown beside the floating tile, also one that comes just as an idle timer runs out', async () => {
  const { service, show } = await prepareCall();
  fakeTheClock();
  show(<CallContent />);
  // The reaction comes 5400 ms after the screen is drawn. It has to be visible at 5800 ms and gone
  // 6300 ms after its own arrival.
  await passTime(5400);
  const reaction = { type: 'reaction', emoji_code: ':rocket:' };
  service.notify({ type: 'call.reaction_new', user: { id: 'ben' }, session_id: 'session-ben', reaction });
  await passTime(400);
  const [emoji, floating] = [page.getByText('🚀'), page.getByTestId('local-participant')];
  // The line at 100 pixels separates the two: the emoji ends before it and the floating tile
  // starts behind it, so neither covers the other.
  expect(emoji.element().getBoundingClientRect().right).toBeLessThan(100);
  expect(floating.getByTestId(TILE).element().getBoundingClientRect().left).toBeGreaterThan(100);
  await passTime(5900);
  expect(emoji.query()).toBeNull();
});
