/*
 * Mounts the conversation list in a browser and judges it by where its rows really stand on the
 * screen. Each test draws through show, changes data, size or position through what that returns,
 * waits for painted frames, and then reads boxes by row id. Ids grow with time while the data runs
 * newest first, so index 0 is the highest id and stands at the bottom. Most positions are
 * therefore counted from the newest end, where the offset is 0.
 */
import { createRef, memo } from 'react';
import { Pressable, View } from 'react-native';
import { cdp, page, userEvent } from 'vitest/browser';
import { drag, flick } from '../../testing/drag';
import { mount } from '../../testing/mount';
import { painted } from '../../testing/painted';
import { Modal } from '../Modal';
import { ConversationList } from './ConversationList';
import type { ConversationListHandle, ConversationListProps } from './types';

interface Item {
  /**
   * Only renderItem reads it, so the list itself has to guess a row's height or measure it.
   */
  height: number;
  id: number;
}
type Props = Partial<ConversationListProps<Item>>;

/**
 * The height the page must have for these tests: with no composer the list fills it, and the
 * newest row ends at this line.
 */
const SCREEN = 844;
/**
 * A reader at most 10 pixels from the newest end is taken along to new rows; one farther up stays
 * at the row being read.
 */
const FOLLOWING = { maintainVisibleContentPosition: { autoscrollToTopThreshold: 10, minIndexForVisible: 1 } };

/** Newest first, of uneven and fractional heights. */
const items = (oldest: number, newest: number): Item[] =>
  Array.from({ length: newest - oldest + 1 }, (_, step) => newest - step).map((id) => ({
    height: 30.3 + ((id * 37) % 130),
    id,
  }));

/**
 * The item is spread into props, so memo compares height and id: an item made anew with the same
 * values draws nothing again.
 */
const Line = memo(({ height, id }: Item) => (
  <div data-row={id} style={{ height }}>
    <button type="button">{id}</button>
  </div>
));
const renderItem = ({ item }: { item: Item }) => <Line {...item} />;
const keyExtractor = ({ id }: Item) => String(id);

const row = (id: number) => document.querySelector<HTMLElement>(`[data-row="${id}"]`);
/**
 * Throws when the row is not drawn, so every reading also proves that the list still holds the
 * row.
 */
const boxOf = (id: number) => row(id)!.getBoundingClientRect();
const drawnRows = () => [...document.querySelectorAll<HTMLElement>('[data-row]')];
/**
 * Reads the element that is hit, not its ancestors, so the point lies to the right of the row's
 * narrow button. Blank space must give NaN: a missing attribute turned straight into a number
 * would be 0, which is a real id.
 */
const rowAt = (y: number) =>
  Number(document.elementFromPoint(300, y)?.getAttribute('data-row') ?? Number.NaN);

/**
 * Mounts the list with a composer below it. Changes add up: what one update sets stays for the
 * next, except the composer's height, which falls back to 0 unless it is given again.
 */
function show(first: Props) {
  const list = createRef<ConversationListHandle>();
  let props = first;
  const draw = (composerHeight = 0) => (
    <>
      <ConversationList
        data={[]}
        inverted
        keyExtractor={keyExtractor}
        maintainVisibleContentPosition={{ minIndexForVisible: 1 }}
        ref={list}
        renderItem={renderItem}
        testID="list"
        {...props}
      />
      <View style={{ height: composerHeight }} />
    </>
  );
  const view = mount(draw());
  const element = view.host.querySelector<HTMLElement>('[data-testid="list"]')!;
  return {
    element,
    list: list.current!,
    // The inverted list scrolls from 0 at the newest row into negative numbers. A mere minus sign
    // would make -0 of 0, which toBe(0) refuses.
    offset: () => Math.abs(element.scrollTop),
    // The browser clamps what is too far, so 99_999 means the oldest end of a list that is shorter
    // than that.
    async scrollTo(offset: number) {
      element.scrollTop = -offset;
      await painted();
    },
    update(changes: Props, composerHeight?: number) {
      props = { ...props, ...changes };
      view.rerender(draw(composerHeight));
    },
  };
}

/** The farthest that the row in mid-screen strays in the frames after `change`. */
async function strayOf(change: (reading: number) => unknown) {
  // The row is chosen before the change and followed by its id, because afterwards another one may
  // stand in mid-screen.
  const reading = rowAt(SCREEN / 2);
  const { top } = boxOf(reading);
  let stray = 0;
  await change(reading);
  // The largest distance of all these frames counts, so a jump that is put right a frame later
  // still fails.
  for (let frame = 0; frame < 15; frame++) {
    await painted();
    stray = Math.max(stray, Math.abs(boxOf(reading).top - top));
  }
  return stray;
}

describe('the row being read stays where it is', () => {
  // Sets the height on the element, past React and the data, so no prop tells the list of it.
  const grow = (id: number) => row(id)!.style.setProperty('height', '333.3px');
  const allBut = (gone: number) => items(100, 199).filter(({ id }) => id !== gone);
  // Each case has a name, the offset to start from and the change. The list begins with ids 100 to
  // 199: items(50, 199) adds 50 older rows above, items(100, 250) adds 51 newer ones below. The
  // row in mid-screen must be among those that remain, or it could not be measured.
  const cases: [string, number, (view: ReturnType<typeof show>, reading: number) => unknown][] = [
    ['an older page arrives', 3000, (view) => view.update({ data: items(50, 199) })],
    ['an older page arrives at the very top', 99_999, (view) => view.update({ data: items(50, 199) })],
    ['a message arrives', 300, (view) => view.update({ data: items(100, 200), ...FOLLOWING })],
    ['a newer page arrives at the very bottom', 0, (view) => view.update({ data: items(100, 250) })],
    ['a row above grows', 3000, (_, reading) => grow(reading - 2)],
    ['a row below grows', 3000, (_, reading) => grow(reading + 2)],
    ['a row below goes', 3000, (view, reading) => view.update({ data: allBut(reading + 1) })],
    ['the oldest rows are trimmed', 3000, (view) => view.update({ data: items(140, 199) })],
    ['the newest rows are trimmed at the very top', 99_999, (view) => view.update({ data: items(100, 150) })],
    ['rows come and go at once', 3000, (view) => view.update({ data: items(140, 230) })],
    [
      'the header grows',
      300,
      (view) => view.update({ ListHeaderComponent: <View style={{ height: 50 }} /> }),
    ],
    [
      'forty messages arrive one by one',
      300,
      async (view) => {
        // Waits for a frame after each row, so that forty separate corrections are made and small
        // errors would add up.
        for (let id = 200; id < 240; id++) {
          view.update({ data: items(100, id) });
          await painted();
        }
      },
    ],
  ];

  test.each(cases)('when %s', async (_, offset, change) => {
    const view = show({ data: items(100, 199) });
    // The second move reaches a top that the first one's measuring pushed away.
    await view.scrollTo(offset);
    await view.scrollTo(offset);
    // Rows are between 30.3 and 159.3 pixels high, so positions are fractional and an exact match
    // cannot be asked for.
    expect(await strayOf((reading) => change(view, reading))).toBeLessThanOrEqual(2);
  });

  test('while rows that were never measured scroll in from below', async () => {
    const view = show({ data: items(0, 999) });
    // Jumps over the newer half, so the rows that the steps below bring in from the bottom have
    // not been drawn before.
    view.list.scrollToIndex({ animated: false, index: 500 });
    await painted();
    for (let step = 0; step < 20; step++) {
      const reading = rowAt(SCREEN - 20);
      const { top } = boxOf(reading);
      await view.scrollTo(view.offset() - 400);
      // Going 400 towards the newest end moves the rows up by 400: one whose top was at 800 must
      // now have it at 400. If a row that came in were taken for higher or lower than it is, the
      // difference would show here.
      expect(Math.abs(boxOf(reading).top - (top - 400))).toBeLessThanOrEqual(2);
    }
  });
});

describe('at the newest end', () => {
  test('the first draw fills the screen, with the top padding below the newest row', () => {
    // Every third row has no height and the others have 20 pixels, so it takes about 61 rows to
    // fill the 814 pixels above the padding. Nothing is awaited below: the very first draw must
    // hold enough of them.
    const data = items(0, 999).map((item) => ({ ...item, height: item.id % 3 ? 20 : 0 }));
    show({ contentContainerStyle: { paddingTop: 30 }, data });
    expect(boxOf(999).bottom).toBe(SCREEN - 30);
    // A gap at the top would give NaN, which is not less than anything.
    expect(rowAt(1)).toBeLessThan(999);
  });

  test('new rows are followed, and the reader never seems to have left', async () => {
    const onScroll = vi.fn();
    const view = show({ data: items(0, 99), onScroll, ...FOLLOWING });
    // Adds one row, one more, and then 59 at once. The list moves by itself each time, yet
    // onScroll must stay silent.
    for (const newest of [100, 101, 160]) {
      await painted();
      view.update({ data: items(0, newest) });
    }
    await expect.poll(view.offset).toBe(0);
    expect(boxOf(160).bottom).toBeCloseTo(SCREEN, 0);
    expect(onScroll).not.toHaveBeenCalled();
  });

  const header = (height: number) => ({ ListHeaderComponent: <View style={{ height }} /> });
  const withRow = (height: number, oldest = 0) => ({ data: [{ height, id: 100 }, ...items(oldest, 99)] });
  // The last column tells how far row 98 ends up higher, which is the height gained below it. A
  // row of 30 in place of a header of 50 gives -20.
  test.each<[string, Props, Props, number]>([
    ['a new row, however wrong its guess', {}, withRow(400), 400],
    ['a new row in a list that does not fill the screen', { data: items(98, 99) }, withRow(40, 98), 40],
    ['a header that comes', {}, header(50), 50],
    ['a header that goes', header(50), header(0), -50],
    ['a low row in the place of the header', header(50), { ...header(0), ...withRow(30) }, -20],
  ])('the rows make way without a jerk for %s', async (_, before, change, rise) => {
    const view = show({ data: items(0, 99), ...FOLLOWING, ...before });
    await painted();
    const { top } = boxOf(98);
    view.update(change);
    // Read before any frame has passed: the rows still stand where they were, and only then move
    // to their new place.
    expect(Math.abs(boxOf(98).top - top)).toBeLessThanOrEqual(2);
    await expect.poll(() => Math.round(top - boxOf(98).top)).toBe(rise);
  });

  test('the rows do not drop when the composer shrinks for a sent message', async () => {
    const view = show({ data: items(0, 99), ...FOLLOWING });
    view.update({}, 90);
    await painted();
    const { top } = boxOf(98);
    view.update(withRow(200), 0);
    expect(Math.abs(boxOf(98).top - top)).toBeLessThanOrEqual(2);
    // The new row of 200 pushes the rows up while the composer's 90 pixels are given back to the
    // list: 200 - 90 = 110.
    await expect.poll(() => Math.round(top - boxOf(98).top)).toBe(110);
  });

  test('the newest row stays in sight when it grows, and when the composer does', async () => {
    const onLayout = vi.fn();
    const view = show({ data: items(0, 99), onLayout, ...FOLLOWING });
    await painted();
    row(99)!.style.height = '300px';
    view.update({}, 200);
    // Once this height is reported the list has taken in its new size, so the newest row is then
    // checked without further waiting.
    await expect.poll(() => onLayout.mock.lastCall?.[0].nativeEvent.layout.height).toBe(SCREEN - 200);
    expect(boxOf(99).bottom).toBeCloseTo(SCREEN - 200, 0);
  });

  test('other rows altogether are shown from their newest', async () => {
    const view = show({ data: items(0, 99) });
    await view.scrollTo(3000);
    // No id is shared with the old data, so there is no row to hold on to and the offset of 3000
    // must not survive.
    view.update({ data: items(500, 599) });
    expect(boxOf(599).bottom).toBeCloseTo(SCREEN, 0);
  });
});

describe('a jump', () => {
  test.each([true, false])('shows a row 5,000 away in the next frame (animated: %s)', async (animated) => {
    const view = show({ data: items(0, 9999) });
    await painted();
    // With ids from 9999 down to 0, index 5000 is id 4999.
    view.list.scrollToIndex({ animated, index: 5000, viewPosition: 0.5 });
    await painted();
    expect(boxOf(4999).bottom).toBeGreaterThan(0);
    expect(boxOf(4999).top).toBeLessThan(SCREEN);
    // Top and bottom add up to the screen's height when the row is centred: 355.35 + 488.65 = 844.
    // The sum is off by twice the distance, so 2 allows one pixel.
    await expect.poll(() => Math.abs(boxOf(4999).top + boxOf(4999).bottom - SCREEN)).toBeLessThanOrEqual(2);
  });

  test('reaches its row although pages arrive on the way', async () => {
    const view = show({ data: items(100, 199) });
    await painted();
    view.list.scrollToIndex({ index: 50, viewPosition: 0.5 });
    await painted();
    // Index 50 was id 149. With 51 newer rows before it the same row is at index 101, so the jump
    // must keep to the row and not to the number.
    view.update({ data: items(50, 250) });
    await expect.poll(() => Math.abs(boxOf(149).top + boxOf(149).bottom - SCREEN)).toBeLessThanOrEqual(2);
  });
});

test('only rows near the screen are held, and the one with the focus', async () => {
  const view = show({ data: items(0, 9999) });
  const focused = row(9998)!.querySelector('button')!;
  focused.focus();
  for (let step = 1; step <= 40; step++) {
    // Steps of 700 are shorter than the screen, so successive views overlap. A blank first or last
    // line would show as NaN.
    await view.scrollTo(step * 700);
    expect([rowAt(1), rowAt(SCREEN - 1)]).not.toContain(Number.NaN);
    expect(drawnRows().length).toBeLessThan(60);
  }
  expect(document.activeElement).toBe(focused);
  // The focused row's neighbour is gone, so it is the focus that holds the row and not a wide
  // margin.
  expect(row(9997)).toBeNull();
});

test('a row is held for as long as a dialog of its own is open', async () => {
  // Gives a new renderItem at each call, so the rows are drawn again. Without an id no dialog is
  // open, as no item's id is undefined.
  const openIn = (openId?: number) => ({
    renderItem: ({ item }: { item: Item }) => (
      <>
        <Line {...item} />
        <Modal visible={item.id === openId}>
          <textarea aria-label="Comment" />
        </Modal>
      </>
    ),
  });
  const view = show({ data: items(0, 199), ...openIn(195) });
  const comment = page.getByLabelText('Comment');
  await comment.fill('Half a th');
  // Takes the focus away, since a focused row is held anyway and the dialog would prove nothing.
  (document.activeElement as HTMLElement).blur();
  view.update({ data: items(0, 299), ...FOLLOWING });
  await view.scrollTo(9000);
  await expect.element(comment).toHaveValue('Half a th');

  view.update(openIn());
  await expect.element(comment).not.toBeInTheDocument();
  // With the dialog closed, further scrolling must let the row go.
  for (let step = 1; step <= 5; step++) await view.scrollTo(9000 + step * 700);
  expect(row(195)).toBeNull();
});

test('a row that plays is held until it is silent', async () => {
  const view = show({ data: items(0, 9999) });
  const sound = row(9998)!.appendChild(document.createElement('audio'));
  // The element has no sound to play, so its paused property is made to say that it does.
  const paused = vi.spyOn(sound, 'paused', 'get').mockReturnValue(false);
  for (let step = 1; step <= 15; step++) await view.scrollTo(step * 700);
  expect([sound.isConnected, row(9997)]).toEqual([true, null]);
  paused.mockReturnValue(true);
  for (let step = 16; step <= 20; step++) await view.scrollTo(step * 700);
  expect(sound.isConnected).toBe(false);
});

test('tells which rows can be seen, newest first', async () => {
  const onViewableItemsChanged = vi.fn();
  const view = show({
    data: items(0, 99).map((item) => ({ ...item, height: 400 })),
    onViewableItemsChanged,
    viewabilityConfig: { viewAreaCoveragePercentThreshold: 1 },
  });
  const seen = () =>
    onViewableItemsChanged.mock.lastCall?.[0].viewableItems.map(({ key }: { key: string }) => key);
  await expect.poll(seen).toEqual(['99', '98', '97']);
  // At 0 two rows of 400 and 44 pixels of a third are seen. At 395 only 5 pixels of row 99 are
  // left, less than 1 percent of 844, while row 96 shows 39 and counts.
  await view.scrollTo(395);
  await expect.poll(seen).toEqual(['98', '97', '96']);
  expect(onViewableItemsChanged.mock.lastCall?.[0].changed).toMatchObject([
    { isViewable: true, key: '96' },
    { isViewable: false, key: '99' },
  ]);
});

test('of many new rows, only those are told of that come to be seen', async () => {
  const onViewableItemsChanged = vi.fn();
  const view = show({ data: items(0, 99), onViewableItemsChanged, ...FOLLOWING });
  await painted();
  // Two of these rows fill the screen exactly, so only 109 and 108 are in sight at the end. The
  // eight others are passed on the way or lie above.
  const high = items(100, 109).map((item) => ({ ...item, height: SCREEN / 2 }));
  view.update({ data: [...high, ...items(0, 99)] });
  await expect.poll(view.offset).toBe(0);
  // Leaves time for a late report, which would otherwise come after the calls are read.
  for (let frame = 0; frame < 10; frame++) await painted();
  const told = onViewableItemsChanged.mock.calls.flatMap(([{ viewableItems }]) =>
    viewableItems.map(({ key }: { key: string }) => Number(key)),
  );
  expect([...new Set(told)].filter((id) => id >= 100)).toEqual([109, 108]);
});

test('the Tab key shows that it has come to the list', async () => {
  const { element } = show({ data: items(1, 9) });
  await userEvent.tab();
  // The list itself must take the focus before the buttons in its rows.
  expect(document.activeElement).toBe(element);
  expect(getComputedStyle(element).outlineStyle).not.toBe('none');
});

test('Home and End reach the ends, across rows that were never measured', async () => {
  const view = show({ data: items(0, 999) });
  await painted();
  view.element.focus();
  await userEvent.keyboard('{Home}');
  // Home leads to the oldest row, at the top, and End back to offset 0.
  await expect.poll(() => rowAt(2)).toBe(0);
  await userEvent.keyboard('{End}');
  await expect.poll(view.offset).toBe(0);
});

test('a new row is followed under a finger that only rests on the list', async () => {
  const view = show({ data: items(0, 99), ...FOLLOWING });
  await painted();
  // Start and end are the same point, so the finger touches the list without dragging it.
  await drag('finger', [300, 300], [300, 300], async () => {
    view.update({ data: items(0, 100) });
    await expect.poll(view.offset).toBe(0);
  });
});

test.each([
  ['who only touches the wheel still gets there', 0],
  ['who scrolls up is left alone', 100],
])('on the way to a new row, a reader %s', async (_, climb) => {
  const onScrollEndDrag = vi.fn();
  const view = show({ data: items(0, 99), onScrollEndDrag, ...FOLLOWING });
  await painted();
  const data = [{ height: 400, id: 100 }, ...items(0, 99)];
  view.update({ data });
  // A wheel event made by a script scrolls nothing; the next line moves the list, by 0 or 100.
  view.element.dispatchEvent(new WheelEvent('wheel'));
  view.element.scrollTop -= climb;
  const before = view.offset();
  // The new row's 400 pixels are still mostly below the screen, so the reader is on the way and
  // not yet there.
  expect(before).toBeGreaterThan(300);
  view.update({ data: [...items(101, 101), ...data] });
  await expect.poll(() => onScrollEndDrag).toHaveBeenCalled();
  for (let frame = 0; frame < 30; frame++) await painted();
  // Row 101 adds 127.3 pixels below a reader who is left alone, so the offset grows though the
  // rows stand still.
  if (climb) expect(view.offset()).toBeGreaterThan(before);
  else expect(view.offset()).toBe(0);
});

describe('drag events', () => {
  function showListening() {
    const phases: string[] = [];
    const view = show({
      data: items(0, 199),
      onMomentumScrollBegin: () => phases.push('coast'),
      onMomentumScrollEnd: () => phases.push('rest'),
      onScrollBeginDrag: () => phases.push('begin'),
      onScrollEndDrag: () => phases.push('end'),
    });
    return { ...view, phases };
  }
  // Sent through the browser's protocol, as only real input scrolls. The protocol counts from the
  // outer page, so the left edge of the test's frame is added.
  const wheel = () =>
    cdp().send('Input.dispatchMouseEvent', {
      deltaX: 0,
      deltaY: -300,
      type: 'mouseWheel',
      x: window.frameElement!.getBoundingClientRect().x + 300,
      y: 400,
    });

  test.each<[string, (element: HTMLElement) => Promise<unknown>]>([
    ['the wheel', wheel],
    ['a finger', () => drag('finger', [300, 200], [300, 600])],
    [
      'the keys',
      (element) => {
        element.focus();
        return userEvent.keyboard('{PageUp}');
      },
    ],
  ])('come from %s', async (_, scroll) => {
    const { element, offset, phases } = showListening();
    await painted();
    await scroll(element);
    // Momentum may follow, so only the first two phases are compared.
    await expect.poll(() => phases.slice(0, 2)).toEqual(['begin', 'end']);
    await expect.poll(offset).toBeGreaterThan(200);
  });

  test('come from a finger that pulls at the very top, where nothing moves', async () => {
    const { phases, scrollTo } = showListening();
    // Measuring rows near the top can push the top away, so it takes several moves to get there.
    for (let move = 0; move < 3; move++) await scrollTo(99_999);
    await drag('finger', [300, 200], [300, 600]);
    await expect.poll(() => phases).toEqual(['begin', 'end']);
  });

  // A headless browser draws no scroll bar to take hold of.
  test('come from the scroll bar, and movement after a release is momentum', async () => {
    const { element, phases } = showListening();
    const moveTo = (offset: number) => {
      element.scrollTop = -offset;
      // The browser's own scroll event would wait for a frame and come after the release; sent at
      // once, it falls between press and release.
      element.dispatchEvent(new Event('scroll'));
    };
    element.dispatchEvent(new MouseEvent('mousedown'));
    moveTo(100);
    window.dispatchEvent(new MouseEvent('mouseup'));
    moveTo(200);
    await expect.poll(() => phases).toEqual(['begin', 'end', 'coast', 'rest']);
  });

  test('scrolling can be switched off and on, and the position stays', async () => {
    const { list, offset, scrollTo } = showListening();
    await scrollTo(1000);
    list.setNativeProps({ scrollEnabled: false });
    // The wheel must not move the rows while scrolling is off, nor may switching it off lose the
    // offset of 1000.
    expect(await strayOf(wheel)).toBeLessThanOrEqual(2);
    const before = offset();
    list.setNativeProps({ scrollEnabled: true });
    await painted();
    await wheel();
    await expect.poll(offset).toBeGreaterThan(before + 200);
  });
});

test('a tap belongs to what the finger was put on, also when a new row has moved another under it', () => {
  const view = show({ data: items(0, 20) });
  const clicked: (string | null)[] = [];
  view.element.addEventListener('click', ({ target }) => clicked.push((target as Element).textContent));
  // A real finger that waits for the move would be held too long for a tap on a slow machine.
  const down = new PointerEvent('pointerdown', { bubbles: true, pointerType: 'touch' });
  row(19)!.querySelector('button')!.dispatchEvent(down);
  const release = () => new MouseEvent('click', { bubbles: true, detail: 1 });
  row(20)!.querySelector('button')!.dispatchEvent(release());
  // The touch is used up by the first click, so this one stays with the row it hits.
  row(20)!.querySelector('button')!.dispatchEvent(release());
  expect(clicked).toEqual(['19', '20']);
});

test.each([0, 600])('a long press outlasts messages that come in, %i from the newest', async (offset) => {
  const onLongPress = vi.fn();
  const Held = ({ item }: { item: Item }) => (
    <Pressable onLongPress={() => onLongPress(item.id)}>
      <Line {...item} />
    </Pressable>
  );
  const view = show({ ...FOLLOWING, data: items(0, 60), renderItem: (row) => <Held {...row} /> });
  // At 0 the list follows the new rows and the held one moves away from under the finger; at 600
  // it stays in place. The press must last in both cases.
  await view.scrollTo(offset);
  const held = rowAt(SCREEN / 2);
  await flick([300, SCREEN / 2], [300, SCREEN / 2], async () => {
    for (let newest = 61; newest < 64; newest++) {
      view.update({ data: items(0, newest) });
      await painted();
    }
    // Exactly one call, with the id of the row that was under the finger before the messages came.
    await expect.poll(() => onLongPress.mock.calls).toEqual([[held]]);
  });
});
