/*
 * Renders both layouts in a browser and checks where the tiles land, which of them hold a video
 * element and what the call has been told. The helpers read the tiles in document order, so ■□
 * stands for a first tile with a picture and a second without. Many checks poll, because
 * measuring, scrolling and the delayed redraw show their effect only some time after the step that
 * causes them.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { page } from 'vitest/browser';
import { TrackType, VisibilityState } from '../../../clients/call';
import { prepareCall, showCall, TILE, tilesIn } from '../../testing';
import { ScreenShareOverlay } from '../participant/ScreenShareOverlay';
import { CallParticipantsGrid } from './CallParticipantsGrid';
import { CallParticipantsSpotlight } from './CallParticipantsSpotlight';

const { AUDIO, SCREEN_SHARE, VIDEO } = TrackType;
const CAMERA_ON = { settings: { video: { camera_default_on: true } } };
const LIST = 'call-participants-list';

const sized = (width: number, height: number, ui: ReactNode) => <View style={{ width, height }}>{ui}</View>;
const tiles = () => page.getByTestId(TILE).elements();
const frames = () =>
  tiles()
    .map((tile) => tile.getBoundingClientRect())
    .map(({ x, y, width, height }) => [x, y, width, height].map(Math.round));
const withPicture = () =>
  tiles()
    .map((tile) => (tile.querySelector('video') ? '■' : '□'))
    .join('');

// Each slice spans the end of the first row and the start of the second, which shows the column
// count. In 300 × 600 two columns win with a side of 150, and 150 - 2 * 4 = 142.
test('the columns follow the room that the grid has', async () => {
  const { rerender } = await showCall(sized(300, 600, <CallParticipantsGrid />), { participants: 5 });
  await expect
    .poll(() => frames().slice(1, 3))
    .toEqual([
      [154, 4, 142, 192],
      [4, 204, 142, 192],
    ]);
  // Three and four columns both give a side of 90 here, so the smaller count is taken; even
  // columns allow only 2 or 4, with sides of 60 and 90.
  rerender(sized(360, 180, <CallParticipantsGrid />));
  await expect
    .poll(() => frames().slice(2, 4))
    .toEqual([
      [244, 4, 112, 82],
      [4, 94, 112, 82],
    ]);
  rerender(sized(360, 180, <CallParticipantsGrid evenGridColumns />));
  await expect
    .poll(() => frames().slice(3))
    .toEqual([
      [274, 4, 82, 82],
      [4, 94, 82, 82],
    ]);
});

test('only tiles that are at least 60 % in view have a picture, and the call knows which', async () => {
  const { call } = await showCall(sized(390, 600, <CallParticipantsGrid />), {
    participants: 9,
    ...CAMERA_ON,
  });
  const known = () =>
    call.state.participants
      .map((each) => (each.viewportVisibilityState?.videoTrack === VisibilityState.VISIBLE ? '■' : '□'))
      .join('');
  const scrollTo = (top: number) => Object.assign(page.getByTestId(LIST).element(), { scrollTop: top });
  await expect.poll(withPicture).toBe('■■■■■■□□□');

  // Rows are 200 high. At 100 the first row and the fourth have 100 in view, only half; at 120 the
  // fourth has 120, exactly 60 %, and counts.
  scrollTo(100);
  await expect.poll(withPicture).toBe('□□■■■■□□□');
  scrollTo(120);
  await expect.poll(withPicture).toBe('□□■■■■■■□');
  expect(known()).toBe('□□■■■■■■□');
});

test('somebody who moves up into view gets a picture without any scrolling', async () => {
  const { service } = await showCall(sized(390, 600, <CallParticipantsGrid />), {
    participants: 7,
    ...CAMERA_ON,
  });
  await expect.poll(withPicture).toBe('■■■■■■□');
  // Six tiles fill three rows, so the last one moves from the hidden fourth row into the third.
  service.unseat('session-ben');
  await expect.poll(withPicture).toBe('■■■■■■');
});

describe('the spotlight', () => {
  test('gives the first two thirds, and the others a strip that scrolls sideways', async () => {
    // Strip tiles are 390 / 2 - 2 * 8 = 179 wide and follow each other every 195, so the third
    // starts out of view; scrolling by 195 brings it in and moves the first out.
    await showCall(sized(390, 604, <CallParticipantsSpotlight />), { participants: 4, ...CAMERA_ON });
    await expect.poll(frames).toEqual([
      [4, 0, 382, 404],
      [8, 408, 179, 192],
      [203, 408, 179, 192],
      [398, 408, 179, 192],
    ]);
    await expect.poll(withPicture).toBe('■■■□');
    page.getByTestId(LIST).element().scrollLeft = 195;
    await expect.poll(withPicture).toBe('■□■■');
  });

  test('in landscape stands beside one column', async () => {
    await showCall(sized(364, 300, <CallParticipantsSpotlight landscape />), { participants: 4 });
    await expect.poll(frames).toEqual([
      [0, 0, 244, 300],
      [248, 4, 112, 92],
      [248, 104, 112, 92],
      [248, 204, 112, 92],
    ]);
  });

  test('shows the start of its strip after it was turned', async () => {
    const { rerender } = await showCall(sized(390, 600, <CallParticipantsSpotlight />), {
      participants: 7,
      ...CAMERA_ON,
    });
    await expect.poll(withPicture).toBe('■■■□□□□');
    page.getByTestId(LIST).element().scrollLeft = 390;
    await expect.poll(withPicture).toBe('■□□■■□□');
    // A phone does not report the new place.
    const unreported = new AbortController();
    // Registered before the listener is added, so the listener is gone after the test even when an
    // expectation fails.
    onTestFinished(() => unreported.abort());
    const { signal } = unreported;
    // Stopped on the window in the capture phase, the event does not reach the list. An offset
    // kept at 390 would, with rows of 130, mark the last three tiles as visible instead of the
    // first three.
    window.addEventListener('scroll', (event) => event.stopPropagation(), { capture: true, signal });
    rerender(sized(600, 390, <CallParticipantsSpotlight landscape />));
    await expect.poll(withPicture).toBe('■■■■□□□');
  });

  test('has no strip for somebody alone', async () => {
    await showCall(sized(390, 600, <CallParticipantsSpotlight />), { participants: 1 });
    expect(frames()).toEqual([[0, 0, 390, 600]]);
  });

  test('shows a shared screen whole, with everybody in the strip', async () => {
    const { service } = await showCall(<CallParticipantsSpotlight />, { participants: 3 });
    service.setTracks('session-cleo', [AUDIO, VIDEO, SCREEN_SHARE]);
    await expect.element(page.getByText('Cleo is sharing their screen')).toBeVisible();
    expect(tilesIn(LIST)).toEqual(['cleo', 'ben', 'anna']);
    await expect.poll(() => tiles()[0]!.querySelector('video')?.style.objectFit).toBe('contain');
  });

  test('puts the panel, if it has one, in place of the own screen', async () => {
    const { call, show } = await prepareCall();
    await call.screenShare.enable();
    const { rerender } = show(<CallParticipantsSpotlight />);
    await expect.element(page.getByTestId('participant-screen-sharing')).toBeVisible();
    rerender(<CallParticipantsSpotlight ScreenShareOverlay={ScreenShareOverlay} />);
    await expect.element(page.getByText('You are sharing your screen with everyone')).toBeVisible();
    // The panel is no participant tile, so only the two in the strip are found.
    expect(tilesIn('call-participants-spotlight')).toEqual(['anna', 'ben']);
  });
});
