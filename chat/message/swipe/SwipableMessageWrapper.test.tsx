/*
 * Plays real drags in a browser, first on the wrapper around a bare row in a scrolling list, then
 * on a whole rendered message. `setUp` hands out spies for the press and the swipe, and the
 * callback given to `drag` runs while the pointer is still down. The holder serves as the sign of
 * a swipe: the wrapper mounts it when the motion starts and drops it once the spring is at rest.
 */
import { type Insets, Pressable, ScrollView, View } from 'react-native';
import { page } from 'vitest/browser';
import { makeMessage, people } from '../../../clients/chat/testing';
import { drag } from '../../../testing/drag';
import { render, renderMessage } from '../../testing';
import { SwipableMessageWrapper } from './SwipableMessageWrapper';

const holder = page.getByTestId('message-swipe-holder');
/**
 * The holder stands before the row and grows with the swipe, so in a left-to-right page this edge
 * tells how far the row was pushed.
 */
const rowLeft = () => page.getByTestId('row').element().getBoundingClientRect().left;

/**
 * The row is 2000 high to give the list something to scroll, and pressable to reveal a drag that
 * also ends as a press.
 */
function setUp(content = <View />) {
  const [onPress, onSwipe] = [vi.fn(), vi.fn()];
  const { unmount } = render(
    <ScrollView testID="list">
      <SwipableMessageWrapper onSwipe={onSwipe}>
        <Pressable onPress={onPress} style={{ height: 2000, width: '100%' }} testID="row">
          {content}
        </Pressable>
      </SwipableMessageWrapper>
    </ScrollView>,
  );
  return { onPress, onSwipe, unmount };
}

/**
 * The order matters: the holder goes only after the spring has finished, so the edge can then be
 * read once, without polling.
 */
async function expectAtRest() {
  await expect.element(holder).not.toBeInTheDocument();
  expect(rowLeft()).toBe(0);
}

test('the row follows a finger, acts once and springs back', async () => {
  const { onPress, onSwipe } = setUp();
  // The finger travels 120, yet only 90 is asked for, because the way up to the deciding move is
  // not counted.
  await drag('finger', [50, 300], [170, 305], async () => {
    await expect.poll(rowLeft).toBeGreaterThan(90);
    // The row is already past the threshold of 25 here, but the action has to wait for the
    // release.
    expect(onSwipe).not.toHaveBeenCalled();
  });
  await expectAtRest();
  expect(onSwipe).toHaveBeenCalledOnce();
  expect(onPress).not.toHaveBeenCalled();
});

// From 50 to 80 is 30, of which more than 8 go into the decision, so less than 22 remains and 25
// is not reached. From 50 to 5 is judged a swipe too, but `move` ignores a negative distance,
// which stays at 0.
test.each([
  ['too short', 80],
  ['the wrong way', 5],
])('a swipe that is %s does nothing, and is no press either', async (_name, endX) => {
  const { onPress, onSwipe } = setUp();
  await drag('finger', [50, 300], [endX, 300]);
  await expectAtRest();
  expect(onSwipe).not.toHaveBeenCalled();
  expect(onPress).not.toHaveBeenCalled();
});

test('a row that goes during its swipe does nothing', async () => {
  const { onSwipe, unmount } = setUp();
  // Unmounting happens with the finger still down, so the release finds no row and ends the motion
  // as not released.
  await drag('finger', [50, 300], [170, 300], unmount);
  // Nothing is left on the page to wait for, hence a fixed pause in which a late action would show
  // up.
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(onSwipe).not.toHaveBeenCalled();
});

test('a finger that moves mostly upwards scrolls the list', async () => {
  const { onPress, onSwipe } = setUp();
  // 300 upwards against 100 sideways is judged as scrolling, so the holder must not appear at any
  // point of the drag.
  await drag('finger', [50, 500], [150, 200], () => expect(holder.query()).toBeNull());
  expect(page.getByTestId('list').element().scrollTop).toBeGreaterThan(200);
  expect(onSwipe).not.toHaveBeenCalled();
  expect(onPress).not.toHaveBeenCalled();
});

// The same 120 would count on a plain row. Here the touched element lies in a scroller with
// content wider than itself, so the drag is not followed at all.
test('content that scrolls sideways keeps the drag', async () => {
  const { onSwipe } = setUp(
    <ScrollView horizontal>
      <View style={{ height: 400, width: 1000 }} />
    </ScrollView>,
  );
  await drag('finger', [50, 300], [170, 300], () => expect(holder.query()).toBeNull());
  expect(onSwipe).not.toHaveBeenCalled();
});

test('from right to left the swipe goes leftwards', async () => {
  // Set before the render, because both the row's layout and the sign of the distance depend on
  // it: -120 times -1 counts as 120.
  document.dir = 'rtl';
  onTestFinished(() => document.documentElement.removeAttribute('dir'));
  const { onSwipe } = setUp();
  await drag('finger', [170, 300], [50, 300]);
  await expect.poll(() => onSwipe.mock.calls.length).toBe(1);
});

// The padding puts the row's top left corner at 100, 100. With `left: 60` the reach begins at 40,
// so 50 counts and 30 does not; with `left: -50` it begins at 150, so 120 misses although it is on
// the row. The insets name physical sides, so `left` does not help at the right edge in `rtl`.
test.for<[Insets, string, [number, number], boolean]>([
  [{ left: 60 }, 'ltr', [50, 150], true],
  [{ left: 60 }, 'ltr', [30, 150], false],
  [{ top: 30 }, 'ltr', [150, 80], true],
  [{ left: -50 }, 'ltr', [120, 150], false],
  [{ right: 60 }, 'rtl', [340, 150], true],
  [{ left: 60 }, 'rtl', [340, 150], false],
])('with a hit slop of %j, %s, a swipe from %j counts: %s', async ([hitSlop, dir, [x, y], counts]) => {
  document.dir = dir;
  onTestFinished(() => document.documentElement.removeAttribute('dir'));
  const onSwipe = vi.fn();
  render(
    <View style={{ padding: 100 }}>
      <SwipableMessageWrapper messageSwipeToReplyHitSlop={hitSlop} onSwipe={onSwipe}>
        <View style={{ height: 100, width: '100%' }} testID="row" />
      </SwipableMessageWrapper>
    </View>,
  );
  // The element that widens the reach must not shift the row from its place inside the padding.
  expect(rowLeft()).toBe(100);
  await drag('finger', [x, y], [dir === 'rtl' ? x - 100 : x + 100, y]);
  await expect.element(holder).not.toBeInTheDocument();
  expect(onSwipe).toHaveBeenCalledTimes(counts ? 1 : 0);
});

describe('on a message', () => {
  const swipe = () => drag('finger', [100, 25], [200, 25]);

  test('it quotes the message in the composer, also from the edge of the screen', async () => {
    const message = makeMessage();
    const { channel } = await renderMessage({ message });
    // Without a hit slop of its own, a message can also be swiped by a finger that comes down 4
    // from the edge.
    await drag('finger', [4, 25], [200, 25]);
    await expect
      .poll(() => channel.messageComposer.state.getLatestValue().quotedMessage?.id)
      .toBe(message.id);
  });

  test('a mouse selects its text instead, and does not press what it selects', async () => {
    const message = makeMessage({ mentioned_users: [people.rose], text: '@Rose' });
    const onPressMessage = vi.fn();
    const { channel } = await renderMessage({ message }, { props: { onPressMessage } });
    // The ends lie 1 inside the mention, so that the mouse selects exactly its characters.
    const mention = page.getByText('@Rose').element().getBoundingClientRect();
    const y = mention.top + mention.height / 2;
    await drag('mouse', [mention.left + 1, y], [mention.right - 1, y], () =>
      expect(holder.query()).toBeNull(),
    );
    expect(String(getSelection())).toBe('@Rose');
    expect(onPressMessage).not.toHaveBeenCalled();
    expect(channel.messageComposer.state.getLatestValue().quotedMessage).toBeFalsy();
  });

  test("the app's action replaces that, and a deleted message stays put", async () => {
    const [message, customMessageSwipeAction] = [makeMessage(), vi.fn()];
    const { channel, redraw } = await renderMessage(
      { message: { ...message, type: 'deleted' } },
      { props: { customMessageSwipeAction } },
    );
    // This swipe hits the deleted message. The list of calls below holds a single entry, with the
    // live message, which proves that the first swipe did nothing.
    await swipe();
    redraw({ message });
    await swipe();
    await expect.poll(() => customMessageSwipeAction.mock.calls).toEqual([[{ channel, message }]]);
    expect(channel.messageComposer.state.getLatestValue().quotedMessage).toBeFalsy();
  });
});
