/*
 * Drives the sheet in a real browser window by mouse, finger, wheel and keyboard, and judges it by
 * how much of the panel shows above the window's lower edge. A shared helper renders a sheet with
 * an owner that logs each request to close and answers it by hiding the sheet. Slides take time,
 * so a resting height is polled for, and a gesture that counts on the panel's place comes after
 * that wait.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { onTestFinished } from 'vitest';
import { commands, page, userEvent } from 'vitest/browser';
import { drag, flick } from '../../../testing/drag';
import { slowHand } from '../../../testing/slowHand';
import { type BottomSheetContextValue, useBottomSheetContext } from '../../root/contexts/BottomSheetContext';
import { render } from '../../testing';
import { BottomSheetModal, type BottomSheetModalProps } from './BottomSheetModal';
import { DravelBottomSheetModalFlatList } from './DravelBottomSheetModalFlatList';
import { AFTER_CLOSE_MS } from './useBottomSheet';

const panel = page.getByTestId('bottom-sheet');
const panelTop = () => panel.element().getBoundingClientRect().top;
/**
 * Polls how much of the panel shows, rounded because a slide passes through fractions. A panel
 * whose top is at 422 shows 844 - 422 = 422.
 */
const shownHeight = () => expect.poll(() => Math.round(window.innerHeight - panelTop()));
// The window is 844 high, and the insets leave a panel of 788.
const insets = { bottom: 16, left: 0, right: 0, top: 24 };

type Props = Partial<BottomSheetModalProps>;

/**
 * Returns the very object that `Probe` writes to, so `sheet.context` read later is the current
 * one. `update` renders the owner with only the props it is given: they win over the first ones,
 * an earlier update is forgotten, and without `children` the content goes.
 */
function renderSheet(content: ReactNode, props: Props = {}) {
  const sheet = { context: undefined as BottomSheetContextValue | undefined, log: [] as string[] };
  function Probe() {
    sheet.context = useBottomSheetContext();
    return null;
  }
  function Owner({ children, ...changed }: Props) {
    const [visible, setVisible] = useState(true);
    const onClose = () => {
      sheet.log.push('onClose');
      setVisible(false);
    };
    return (
      <BottomSheetModal {...props} {...changed} onClose={onClose} visible={visible}>
        <Probe />
        {children}
      </BottomSheetModal>
    );
  }
  const view = render(<Owner>{content}</Owner>, { insets });
  return Object.assign(sheet, { update: (changed: Props) => view.rerender(<Owner {...changed} />) });
}

/**
 * Forty rows of 60 make 2400 points, far more than the panel can show at any snap point.
 */
function LongList({ onPress, scrollEnabled }: { onPress?: () => void; scrollEnabled?: boolean }) {
  return (
    <DravelBottomSheetModalFlatList
      data={Array.from({ length: 40 }, (_, index) => `Row ${index}`)}
      renderItem={({ item }) => (
        <Pressable onPress={onPress} style={{ height: 60 }}>
          <Text>{item}</Text>
        </Pressable>
      )}
      scrollEnabled={scrollEnabled}
      testID="list"
    />
  );
}

const list = () => page.getByTestId('list').element();

// The backdrop is pressed at 100, well above the panel's top at 422. The drag is 418 long, and
// even without the 10 of slop its 408 exceeds half of the panel, 394, so it closes by distance at
// any speed.
test.each([
  ['the backdrop', () => page.getByTestId('bottom-sheet-backdrop').click({ position: { x: 100, y: 100 } })],
  ['Escape', () => userEvent.keyboard('{Escape}')],
  ['the handle', () => page.getByRole('button', { name: 'Close' }).click()],
  ['a long drag down', () => drag('mouse', [200, 425], [200, 843])],
])('rests at half of the window, and %s closes it', async (_, close) => {
  const { log } = renderSheet(null);
  await shownHeight().toBe(422);
  await close();
  await expect.element(panel).not.toBeInTheDocument();
  expect(log).toEqual(['onClose']);
});

// `dismiss` is the same function as `close`, and the phase is already 'closing' when it is called.
// Had the second request been taken, its callback would have replaced the first, and the log would
// end in 'second'.
test('a requested close calls back after the owner was told, and a second request is ignored', async () => {
  const { context, log } = renderSheet(null);
  context!.close(() => log.push('first'));
  context!.dismiss(() => log.push('second'));
  await expect.poll(() => log).toEqual(['onClose', 'first']);
});

test('while it slides away, a second tap chooses nothing more', async () => {
  const onPress = vi.fn(() => sheet.context?.close());
  const sheet = renderSheet(<Pressable onPress={onPress} style={{ height: 400 }} />);
  await shownHeight().toBe(422);
  const tap = slowHand();
  await tap([200, 600]);
  await tap([200, 600], 300);
  await expect.poll(() => sheet.log).toEqual(['onClose']);
  // The log alone would not show a second press, because `close` ignores a repeated call; the
  // count of presses does.
  expect(onPress).toHaveBeenCalledOnce();
});

test('lazy content waits for the end of the slide', async () => {
  renderSheet(<Text>Late</Text>, { height: 300, lazy: true });
  // Read straight after rendering, without waiting, while the panel has yet to slide in.
  expect(page.getByText('Late').query()).toBeNull();
  await expect.element(page.getByText('Late')).toBeInTheDocument();
  await shownHeight().toBe(300);
});

test('with dynamic sizing it follows its content, up to the given height', async () => {
  const sheet = renderSheet(<View style={{ height: 100 }} />, { enableDynamicSizing: true, height: 424 });
  // The measured height includes the bottom inset of 16, and the handle with its margins adds 20,
  // which makes 136. The later content of 500 would come to 536 and is held at 424.
  await shownHeight().toBe(100 + 16 + 20);
  sheet.update({ children: <View style={{ height: 500 }} /> });
  await shownHeight().toBe(424);
});

test('a drag that takes the panel over ends the opening, so it still follows its height', async () => {
  // Animations read this clock. It goes on frame by frame until the panel shows, then holds the slide half-way.
  const frame = window.requestAnimationFrame.bind(window);
  // The mocked clock moves only when the loop below adds to it, and each frame is handed the same
  // time, so both sources of time agree.
  let time = performance.now();
  vi.spyOn(performance, 'now').mockImplementation(() => time);
  vi.spyOn(window, 'requestAnimationFrame').mockImplementation((step) => frame(() => step(time)));
  const sheet = renderSheet(null, { height: 400 });
  await expect.element(panel).toBeInTheDocument();
  // Steps of 10 ms are small against a slide of 250 ms, so the loop stops soon after 50 points
  // show. That is enough for the drag below to start on the panel, at 830.
  while (window.innerHeight - panelTop() <= 50) {
    time += 10;
    // `frame` was bound before the spy, so this waits for a real frame.
    await new Promise(frame);
  }
  // At rest the top would be at 844 - 400 = 444; anything lower proves that the slide is
  // unfinished.
  expect(panelTop()).toBeGreaterThan(444);

  // Real time has to return, or the slide to the resting height would stand still.
  await drag('mouse', [200, 830], [200, 780], () => vi.restoreAllMocks());
  await shownHeight().toBe(400);
  sheet.update({ height: 300 });
  await shownHeight().toBe(300);
});

// At rest the panel is moved down by 788 - 422 = 366, and let go slowly it rises only from less
// than half of that, 183. Dragging up by 80 leaves about 286, so it falls back; dragging up by 300
// leaves about 66, so it goes to the top.
test('a drag moves the sheet between its snap points, and is no press on what it began on', async () => {
  const onPress = vi.fn();
  const { context } = renderSheet(<LongList onPress={onPress} />);
  await shownHeight().toBe(422);
  await drag('mouse', [200, 600], [200, 520]);
  await shownHeight().toBe(422);
  await drag('mouse', [200, 600], [200, 300]);
  await shownHeight().toBe(788);
  expect(context!.currentSnapIndex.get()).toBe(1);
  expect(onPress).not.toHaveBeenCalled();

  // A plain press on a row does arrive, which gives the missing call above its meaning.
  await commands.mouse([200, 300, 'down'], [200, 300, 'up']);
  await expect.poll(() => onPress).toHaveBeenCalledOnce();
});

test('a finger raises the sheet, then scrolls the list, and lowers the sheet from the start of the list', async () => {
  const sheet = renderSheet(<LongList />);
  await shownHeight().toBe(422);
  await drag('finger', [200, 700], [200, 400]);
  await shownHeight().toBe(788);
  // The drag that raised the sheet must not have scrolled the list as well.
  expect(list().scrollTop).toBe(0);

  // Scrolling was switched on at the node itself, not through a prop. Rendering the list again
  // with equal props must not switch it off.
  sheet.update({ children: <LongList /> });
  await drag('finger', [200, 700], [200, 400]);
  await expect.poll(() => list().scrollTop).toBeGreaterThan(200);
  await shownHeight().toBe(788);

  // The touch action is worked out anew in the scroll event, which comes later than this
  // assignment. A finger that pulled down before it would still be given to the list.
  list().scrollTop = 0;
  await expect.element(page.getByTestId('list')).toHaveStyle('touch-action: pan-down');
  // Pulling down by 300 passes 183, so the sheet goes to its lower snap point even when let go
  // without speed.
  await drag('finger', [200, 200], [200, 500]);
  await shownHeight().toBe(422);
  await expect.element(page.getByTestId('list')).toHaveStyle('overflow-y: hidden');
});

test.each([
  ['a text', <Text key="text">Short</Text>, 560],
  ['the start of a list', <LongList key="list" />, 788],
])('the tap that follows a flick from %s out of the window is not lost', async (_, content, height) => {
  // So far down that also a slow machine, which takes it for a drag, lets it close the sheet.
  const { log } = renderSheet(content, { height });
  await shownHeight().toBe(height);
  const onClick = vi.fn();
  document.addEventListener('click', onClick);
  onTestFinished(() => document.removeEventListener('click', onClick));
  // 538 points are more than half of the panel, 394, so the distance is enough to close either
  // sheet.
  await flick([200, 300], [200, 838]);
  await expect.poll(() => log).toEqual(['onClose']);
  // It ends where it began, which makes it a tap, and it comes once the owner has been told to
  // hide the sheet.
  await flick([200, 200], [200, 200]);
  await expect.poll(() => onClick.mock.calls).toHaveLength(1);
});

test('a list scrolls at once in a sheet with one snap point, also with dynamic sizing', async () => {
  // A height of 2000 is cut to the panel's 788, so base and top are one snap point. The sheet then
  // rests at its top index, 0, from the start, and the list may scroll without being raised first.
  renderSheet(<LongList />, { enableDynamicSizing: true, height: 2000 });
  await shownHeight().toBe(788);
  // In its first moment the list takes no pointer, which a click waits for and a drag does not.
  await page.getByText('Row 0').click({ trial: true });
  await drag('finger', [200, 700], [200, 400]);
  await expect.poll(() => list().scrollTop).toBeGreaterThan(200);
});

// Without the prop the list compares snap indexes, which are equal here as there is one snap
// point. An explicit false wins over that, and taking it away must bring the comparison back.
test('a list heeds whether its owner lets it scroll, and goes by the sheet again after', async () => {
  const sheet = renderSheet(<LongList />, { height: 2000 });
  const mayScroll = () => expect.poll(() => getComputedStyle(list()).overflowY);
  await mayScroll().toBe('auto');
  sheet.update({ children: <LongList scrollEnabled={false} /> });
  await mayScroll().toBe('hidden');
  sheet.update({ children: <LongList /> });
  await mayScroll().toBe('auto');
});

test('in a wide window the panel stands in the middle, no wider than a column', async () => {
  const { innerHeight, innerWidth } = window;
  // Registered before the window grows, so the old size also returns when an expectation fails.
  onTestFinished(() => page.viewport(innerWidth, innerHeight));
  await page.viewport(1040, innerHeight);
  renderSheet(null);
  // The panel stops at 640, and the remaining 1040 - 640 = 400 is split into 200 on either side.
  await expect.poll(() => panel.element().getBoundingClientRect()).toMatchObject({ width: 640, x: 200 });
});

// With the panel's top at 422 and the handle's 20, Row 8 begins near 442 + 480 = 922, below the
// window's 844. Both ways in thus aim at something out of sight.
test.each([
  ['the wheel', () => list().dispatchEvent(new WheelEvent('wheel', { deltaY: 100 }))],
  ['the focus', () => page.getByText('Row 8').element().parentElement?.focus()],
])('%s raises the sheet when it goes for rows below the edge', async (_name, reach) => {
  renderSheet(<LongList onPress={() => {}} />);
  await shownHeight().toBe(422);
  reach();
  await shownHeight().toBe(788);
  await expect.element(page.getByTestId('list')).toHaveStyle('overflow-y: auto');
});

test('a sheet that has gone does not report the end of its slide, which would shut the next one', async () => {
  const onClose = vi.fn();
  const afterClose = vi.fn();
  function Closing() {
    const { close } = useBottomSheetContext();
    return <Text onPress={() => close(afterClose)}>Done</Text>;
  }
  // Another key makes React drop the old sheet and mount a new one, while `visible` stays on
  // throughout.
  const sheet = (key: number) => (
    <BottomSheetModal key={key} onClose={onClose} visible>
      <Closing />
    </BottomSheetModal>
  );
  const { rerender } = render(sheet(1), { insets });
  await shownHeight().toBe(422);
  // Kept before the spy is set, or the mock would call itself.
  const wait = window.setTimeout;
  const timers = vi.spyOn(window, 'setTimeout').mockImplementation(((work: () => void, delay?: number) => {
    // Swaps the sheets just after the first has started its closing timer, so that the timer runs
    // out with its sheet gone.
    if (delay === AFTER_CLOSE_MS) queueMicrotask(() => rerender(sheet(2)));
    return wait(work, delay);
  }) as typeof setTimeout);
  onTestFinished(() => timers.mockRestore());
  (page.getByText('Done').element() as HTMLElement).click();
  // Neither 30 nor 5000 equals `AFTER_CLOSE_MS`, so this wait cannot be taken for the closing
  // timer.
  await vi.waitUntil(() => afterClose.mock.calls.length > 0, { interval: 30, timeout: 5000 });
  // The timer asks for `onClose` before it runs the callback, so by now a wrong call would have
  // been counted.
  expect(onClose).not.toHaveBeenCalled();
});
