/*
 * Checks the floating tile in a real browser page: its shape, its corners, dragging, and the sign
 * for a camera that is off. Most tests put the tile into a room of fixed width and read its frame
 * from the page, polling because measuring and the spring into the corner take time. The last test
 * calls the corner arithmetic directly.
 */
import { View } from 'react-native';
import { page } from 'vitest/browser';
import { TrackType } from '../../../clients/call';
import { FakeMedia } from '../../../clients/call/testing';
import { drag } from '../../../testing/drag';
import { prepareCall, stillPicture, TILE } from '../../testing';
import { FloatingParticipantView, type FloatingParticipantViewProps } from './FloatingParticipantView';
import { FloatingViewAlignment, getClosestSnapAlignment, getSnapAlignments } from './snapping';

/**
 * The room is 390 wide and at first 700 high. The participant is a copy that carries the given
 * stream, so the call's own state stays as it was, and `props` come last so that they can replace
 * it.
 */
async function showFloating(props: FloatingParticipantViewProps = {}, videoStream?: MediaStream) {
  const { call, show } = await prepareCall();
  const participant = { ...call.state.remoteParticipants[0]!, videoStream };
  const inRoom = (height: number) => (
    <View style={{ width: 390, height }}>
      <FloatingParticipantView participant={participant} {...props} />
    </View>
  );
  const { rerender } = show(inRoom(700));
  await expect.element(page.getByTestId(TILE)).toBeVisible();
  return { resize: (height: number) => rerender(inRoom(height)) };
}

const frame = () => page.getByTestId(TILE).element().getBoundingClientRect();

/** The edges of the room from which the tile keeps just its margin. */
function corner(height = 700) {
  const { bottom, left, right, top } = frame();
  // A tile of 89.7 by 119.6 in the top right has gaps of 16 above, 564.4 below, 284.3 on the left
  // and 16 on the right, which gives `top-right`. Top and bottom stand before left and right to
  // match the names of the alignments. On its way the tile matches no corner's name.
  const gaps = { top, bottom: height - bottom, left, right: 390 - right };
  return Object.entries(gaps)
    .flatMap(([edge, gap]) => (Math.round(gap) === 16 ? [edge] : []))
    .join('-');
}

// The short side is 0.23 * 390 = 89.7. An unknown ratio counts as 0.75, so the height is 89.7 /
// 0.75 = 119.6. At 16:9 the long side is 89.7 * 16 / 9 = 159.47, as width or as height.
test.each([
  ['unknown', undefined, 89.7, 119.6],
  ['wide', stillPicture(128, 72), 159.47, 89.7],
  ['upright', stillPicture(72, 128), 89.7, 159.47],
])('the tile has the shape of its video, which is %s', async (_, stream, width, height) => {
  await showFloating({}, stream);
  await expect
    .poll(() => [frame().width, frame().height])
    .toEqual([expect.closeTo(width, 1), expect.closeTo(height, 1)]);
  await expect.poll(corner).toBe('top-right');
});

test.each([
  [TrackType.VIDEO, 0],
  [TrackType.AUDIO, 1],
])('while no picture shows and they send %s, it has %i signs that the camera is off', async (sent, signs) => {
  const { call, show } = await prepareCall();
  // Without a first frame.
  const videoStream = document.createElement('canvas').captureStream();
  // The published track and the stream are set apart on purpose: both cases have a stream without
  // a picture, and only what is sent differs.
  const participant = { ...call.state.remoteParticipants[0]!, publishedTracks: [sent], videoStream };
  const { host } = show(
    <FloatingParticipantView
      objectFit="cover"
      participant={participant}
      ParticipantNetworkQualityIndicator={null}
    />,
  );
  await expect.element(page.getByTestId(TILE)).toBeVisible();
  // The network indicator is left out above, so that the only drawing that can be counted is the
  // crossed-out camera.
  expect(host.querySelectorAll('svg')).toHaveLength(signs);
});

test('the own camera counts as on while it starts', async () => {
  const media = new FakeMedia();
  // Holds back the start of the camera, so that the tile is drawn while the camera is still on its
  // way.
  media.delay('camera');
  const { call, show } = await prepareCall({ media, settings: { video: { camera_default_on: true } } });
  const { host } = show(
    <FloatingParticipantView
      participant={call.state.localParticipant}
      ParticipantNetworkQualityIndicator={null}
    />,
  );
  await expect.element(page.getByTestId(TILE)).toBeVisible();
  expect(host.querySelector('svg')).toBeNull();
  await call.camera.disable();
  await expect.poll(() => host.querySelector('svg')).not.toBeNull();
});

test('it starts in the corner that is asked for, and stays there when the room changes', async () => {
  const { resize } = await showFloating({ alignment: 'bottom-left' });
  await expect.poll(corner).toBe('bottom-left');
  // The tile shrinks with the room, to 0.23 * 300 = 69 wide, and must still reach the lower edge,
  // because its place is held as a share and not in pixels.
  resize(300);
  await expect.poll(() => corner(300)).toBe('bottom-left');
});

test.each(['finger', 'mouse'] as const)(
  'it follows a %s and settles in the nearest corner, which is no press',
  async (pointer) => {
    const onPressHandler = vi.fn();
    await showFloating({ onPressHandler });
    // The drag starts inside the tile, which reaches from 284.3 to 374 across and from 16 to 135.6
    // down. It moves about 200 to the left and 400 down, past the middle both ways. The check on
    // the top edge proves that the tile follows before it is let go.
    await drag(pointer, [330, 70], [130, 470], () => expect.poll(() => frame().top).toBeGreaterThan(350));
    await expect.poll(corner).toBe('bottom-left');
    expect(onPressHandler).not.toHaveBeenCalled();
    // A plain click afterwards shows that the handler does work, and that only the drag was kept
    // from it.
    await page.getByTestId(TILE).click();
    expect(onPressHandler).toHaveBeenCalledOnce();
  },
);

test('of corners that are equally near, the first wins', () => {
  const snapAlignments = getSnapAlignments({
    floatingViewDimensions: { width: 100, height: 100 },
    rootContainerDimensions: { width: 300, height: 500 },
  });
  const closest = (x: number, y: number) =>
    FloatingViewAlignment[getClosestSnapAlignment({ position: { x, y }, snapAlignments })];
  // The free space is 200 by 400, so (100, 200) is equally far from the four corners and the first
  // wins. One step to the right leaves the two right corners tied, and the upper one wins.
  expect([closest(100, 200), closest(101, 200), closest(100, 201), closest(101, 201)]).toEqual([
    'topLeft',
    'topRight',
    'bottomLeft',
    'bottomRight',
  ]);
});
