/*
 * Tests the message overlay in a browser: a message is lifted out of its row together with its
 * reactions and menu, is scrolled, dismissed or acted on, and lands in its place again. `lift`
 * opens the overlay and waits for the menu to reach its size; after that the tests measure
 * elements in the window or read `overlayStore`, which all overlay roots share. The group is
 * animated, so positions are polled unless one certain moment matters, as it does in
 * `missAtLanding`.
 */
import { ScrollView, TextInput, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { expect, onTestFinished, test, vi } from 'vitest';
import { commands, page, userEvent } from 'vitest/browser';
import { makeMessage, people } from '../../../clients/chat/testing';
import { PortalHost } from '../../../platform';
import { drag } from '../../../testing/drag';
import { resize } from '../../../testing/resize';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { closeOverlay, openOverlay, overlayStore } from '../../root/overlay/overlayStore';
import { PortalWhileClosingView } from '../../root/overlay/PortalWhileClosingView';
import { render, renderMessage } from '../../testing';
import type { MessageActionsProps } from './LiftedHosts';

const linesOf = (count: number) => Array.from({ length: count }, (_, line) => `Line ${line + 1}`).join('\n');
const fromBen = (lines = 1) => makeMessage({ text: linesOf(lines), user: people.ben });
/**
 * A closing overlay keeps its `id` until the message has landed, so false means that the closing
 * is over, not merely begun.
 */
const isOpen = () => overlayStore.getLatestValue().id !== undefined;
const rectOf = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect();
const lifted = () => rectOf('message-overlay-message');
const menu = page.getByRole('menu', { name: 'Actions' });

/** As the menu key does it, wherever the message stands. */
async function lift() {
  // Dispatched on the element itself, since a real click would need a message within the window,
  // and some cases begin above it.
  page
    .getByText(/Line 1/)
    .element()
    .dispatchEvent(new MouseEvent('contextmenu', { bubbles: true }));
  // The menu grows as it opens, so its width tells when it is ready. That is 252, or the window
  // less 16 if this is smaller: a window of 195 gives 179. The 0.1 allows for rounding.
  await expect
    .poll(() => menu.query()?.getBoundingClientRect().width)
    .toBeGreaterThan(Math.min(252, window.innerWidth - 16) - 0.1);
}

// The columns are the window's width and height, the lines of the message and its top margin. A
// negative margin puts the start of the message above the window.
test.each([
  ['a short message at the top', 390, 844, 1, -10],
  ['a short message at the bottom', 390, 844, 1, 820],
  ['a message taller than the window', 390, 844, 80, -700],
  ['a small phone', 320, 480, 6, 400],
  ['a page zoomed to 200 %', 195, 422, 1, 150],
  ['a phone on its side', 844, 320, 3, 100],
  ['a wide window', 1280, 800, 3, 700],
])('%s: message, reactions and menu stay in the window', async (_, width, height, lines, marginTop) => {
  await resize(width, height);
  await renderMessage({
    message: fromBen(lines),
    style: { marginHorizontal: 'auto', marginTop, maxWidth: 640, width: '100%' },
  });
  // Measured before the lift, to compare the left edge afterwards.
  const resting = page
    .getByText(/Line 1/)
    .element()
    .getBoundingClientRect();
  await lift();

  await vi.waitFor(() => {
    const [top, bottom] = [rectOf('message-overlay-top'), rectOf('message-overlay-bottom')];
    for (const item of [top, bottom]) {
      // The smallest of the four distances to the window's edges, so one comparison covers all
      // sides. Half a pixel is left for rounding against a margin of 8.
      expect(Math.min(item.left, item.top, width - item.right, height - item.bottom)).toBeGreaterThan(7.5);
    }
    expect(lifted().top).toBeCloseTo(top.bottom, 0);
    // The message must remain visible between the two items: in full if it is lower than 64,
    // otherwise for at least 64, less one pixel for rounding. Even 80 lines may not push the items
    // together.
    expect(bottom.top - top.bottom).toBeGreaterThan(Math.min(lifted().height, 64) - 1);
    expect(
      page
        .getByText(/Line 1/)
        .element()
        .getBoundingClientRect().left,
    ).toBeCloseTo(resting.left, 0);
  }, 10_000);
});

test("an app's own arrangement takes in the message and its menu, and gives the message back", async () => {
  // Leaves out the top item on purpose: the other two hosts have to work without it. The names are
  // the plain ones, with no suffix.
  const MessageActions = ({ bottomItemStyle, hostStyle, portalHostStyle }: MessageActionsProps) => (
    <>
      <Animated.View style={hostStyle} testID="own-message">
        <PortalHost name="message-overlay" style={portalHostStyle} />
      </Animated.View>
      <Animated.View style={bottomItemStyle} testID="own-menu">
        <PortalHost name="bottom-item" style={portalHostStyle} />
      </Animated.View>
    </>
  );
  await renderMessage({ message: fromBen(), style: { marginTop: 300 } }, { components: { MessageActions } });
  await lift();
  await expect.element(page.getByTestId('own-message')).toHaveTextContent('Line 1');
  await expect.element(page.getByTestId('own-menu')).toContainElement(menu);
  closeOverlay();
  await expect.element(page.getByTestId('message-wrapper')).toHaveTextContent('Line 1');
});

test('the group follows a window that gets lower, as under a keyboard, and ends when it gets wider', async () => {
  await renderMessage({ message: fromBen(), style: { marginTop: 700 } });
  await lift();
  await resize(390, 380);
  // The group keeps 68 below it, so in a window of 380 the bottom item ends at 312.
  await expect.poll(() => Math.round(rectOf('message-overlay-bottom').bottom)).toBe(380 - 68);
  // Now the width changes as well, from 390 to 844, and this ends the overlay instead of moving
  // the group.
  await page.viewport(844, 380);
  await expect.poll(isOpen).toBe(false);
});

test('a message that is too tall scrolls to its end, and still lands in its place', async () => {
  await renderMessage({ message: fromBen(32) });
  await lift();
  // The finger goes up by 200, which scrolls the message and takes its top out of the window.
  await drag('finger', [350, 400], [350, 200]);
  await expect.poll(() => lifted().top).toBeLessThan(0);
  page.getByTestId('message-overlay-backdrop').element().scrollIntoView({ block: 'end' });
  // At the end of the scroll the message's lower edge meets the top of the bottom item.
  await expect.poll(() => lifted().bottom - rectOf('message-overlay-bottom').top).toBeCloseTo(0, 0);
  // The drag ran over the area where a press closes the overlay, and must not count as one.
  expect(overlayStore.getLatestValue().closing).toBe(false);
  // The overlay is closed while scrolled, so the landing has to make up for the scroll offset too.
  expect(await missAtLanding()).toBeLessThan(3);
});

/** Closes the overlay and tells how far the message was from its place when it was put back. */
function missAtLanding() {
  closeOverlay();
  return new Promise<number>((resolve) => {
    // The store drops the `id` at the moment of landing. Measuring within this callback catches
    // the host where the movement left it, along with the placeholder that still holds the row's
    // place.
    const stop = overlayStore.subscribe(({ id }) => {
      if (id) return;
      stop();
      resolve(Math.abs(lifted().top - rectOf('message-overlay-wrapper-placeholder').top));
    });
  });
}

test('the message returns to where its row has moved meanwhile', async () => {
  const { redraw } = await renderMessage({ message: fromBen(), style: { marginTop: 400 } });
  await lift();
  // The row moves up by 100 while its message is away. A landing at the place measured on opening
  // would miss by about that much, far beyond the 3 allowed.
  redraw({ style: { marginTop: 300 } });
  expect(await missAtLanding()).toBeLessThan(3);
});

test('a message that is deleted while it is lifted is put back', async () => {
  const message = fromBen();
  const { redraw } = await renderMessage({ message });
  await lift();
  // The deletion arrives as a new `message` prop; nobody calls `closeOverlay` here.
  redraw({ message: { ...message, text: '', type: 'deleted' } });
  await expect.poll(isOpen).toBe(false);
});

test.each(['mouse', 'finger'] as const)(
  'the release of a long press with the %s closes nothing and selects nothing; the next press closes',
  async (pointer) => {
    await renderMessage({ message: fromBen(), style: { marginTop: 700 } });
    const { x, y } = page.getByText('Line 1').element().getBoundingClientRect();
    // Start and end are the same point, so this is a long press without movement, and the menu has
    // to appear during it.
    await drag(pointer, [x + 9, y + 9], [x + 9, y + 9], () => expect.element(menu).toBeVisible());
    // A closing set off by the release would need time to show, and checking at once could miss
    // it.
    await new Promise((resolve) => setTimeout(resolve, 350));
    expect(overlayStore.getLatestValue()).toMatchObject({ closing: false, id: expect.any(String) });
    // A long press on text selects a word in many browsers.
    expect(getSelection()?.toString()).toBe('');

    // A new press near the upper right corner, away from the group.
    await commands.mouse([380, 20, 'down'], [380, 20, 'up']);
    await expect.poll(isOpen).toBe(false);
  },
);

test('the keyboard opens the menu, walks it, chooses from it and gets its place back', async () => {
  const message = fromBen();
  const handleQuotedReply = vi.fn();
  await renderMessage({ message }, { props: { handleQuotedReply } });
  // The focusable element around the text, which has to have the focus again after Escape.
  const bubble = page.getByText('Line 1').element().closest<HTMLElement>('[tabindex="0"]');
  bubble?.focus();

  await userEvent.keyboard('{ContextMenu}');
  await expect.element(page.getByRole('dialog')).toHaveFocus();
  await expect.element(menu).toBeVisible();
  // The focus starts on the dialog: the first arrow enters the reactions and the second reaches
  // `haha`. One step back and then Shift+Tab leads to the menu, at `blockUser`.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}');
  await expect.element(page.getByTestId('reaction-button-haha')).toHaveFocus();
  await userEvent.keyboard('{ArrowLeft}{Shift>}{Tab}{/Shift}');
  await expect.element(page.getByTestId('message-action-blockUser')).toHaveFocus();
  await userEvent.keyboard('{Escape}');
  await expect.poll(isOpen).toBe(false);
  expect(document.activeElement).toBe(bubble);

  await userEvent.keyboard('{ContextMenu}');
  await expect.element(page.getByRole('dialog')).toHaveFocus();
  await expect.element(menu).toBeVisible();
  // Two steps down reach the reply, and Enter must call its handler exactly once, with the
  // message.
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{Enter}');
  await expect.poll(() => handleQuotedReply.mock.calls).toEqual([[message]]);
});

test('from right to left the arrows go along the reactions the way they point', async () => {
  document.dir = 'rtl';
  // The direction belongs to the whole document and would otherwise carry over into the next
  // tests.
  onTestFinished(() => document.documentElement.removeAttribute('dir'));
  await renderMessage({ message: fromBen() });
  await lift();
  await expect.element(page.getByRole('dialog')).toHaveFocus();
  const reached: Element[] = [];
  // Left, left, right: from right to left the next reaction lies further left, so the second
  // button reached must have the smaller `left`, and the last key must return to the first button.
  for (const key of ['{ArrowLeft}', '{ArrowLeft}', '{ArrowRight}']) {
    await userEvent.keyboard(key);
    reached.push(document.activeElement!);
  }
  // Measured at one moment, since they still grow into their places.
  const [first, second] = reached.map((button) => button.getBoundingClientRect().left);
  expect(second).toBeLessThan(first!);
  expect(reached[2]).toBe(reached[0]);
});

test('an overlay that opens while another closes stays open', async () => {
  render(null);
  openOverlay('one');
  // The inline opacity of the dialog's first child, which is 1 when the overlay is fully open.
  const opacity = () => (page.getByRole('dialog').element().firstElementChild as HTMLElement).style.opacity;
  await expect.poll(opacity).toBe('1');
  closeOverlay();
  // Waits frame by frame until the fade has begun. Otherwise the second overlay could open before
  // the first had started to close, and the case would not arise.
  while (opacity() === '1') await new Promise(requestAnimationFrame);
  openOverlay('two');
  await expect.poll(opacity).toBe('1');
  // The end of the first closing must not clear the `id` of the second overlay.
  expect(overlayStore.getLatestValue()).toMatchObject({ closing: false, id: 'two' });
});

test('a closing portal draws its view above the backdrop, at its own place, and then puts it back', async () => {
  render(
    <View style={{ marginStart: 40, marginTop: 300 }}>
      <PortalWhileClosingView portalHostName="host" portalName="box">
        <TextInput />
      </PortalWhileClosingView>
    </View>,
  );
  const input = page.getByRole('textbox').element();
  const place = () => input.getBoundingClientRect().toJSON();
  const home = place();
  const slot = page.getByTestId('closing-portal-host-slot-host');
  openOverlay('one');
  // 300 is the top margin of the view, so the slot lies exactly over it.
  await expect.poll(() => slot.query()?.getBoundingClientRect().top).toBe(300);
  // While the overlay is open the view stays where it is; it moves into the slot only for the
  // closing.
  expect(slot.element().contains(input)).toBe(false);

  // Has to observe before `closeOverlay`, to catch the first change in the slot. The place is read
  // at that very change, so a view that appeared elsewhere first and was corrected later would
  // fail.
  const whileAway = new Promise((resolve) => {
    new MutationObserver(() => resolve(place())).observe(slot.element(), { childList: true, subtree: true });
  });
  closeOverlay();
  expect(await whileAway).toEqual(home);
  await expect.poll(() => slot.element().contains(input)).toBe(false);
  // The slot still lies over the view, and the click gets through only because the slot takes no
  // presses.
  await page.getByRole('textbox').click();
  expect(place()).toEqual(home);
});

test('the lifted message is the mounted one: what was typed or scrolled in it survives both ways', async () => {
  function MessageItemView() {
    const { showMessageOverlay } = useMessageContext();
    return (
      <ScrollView style={{ height: 100 }} testID="inside">
        <TextInput onSubmitEditing={showMessageOverlay} style={{ marginBottom: 500 }} />
      </ScrollView>
    );
  }
  await renderMessage({ message: fromBen() }, { components: { MessageItemView } });
  const kept = (place: string) => {
    const inside = page.getByTestId(place).getByTestId('inside').query();
    return [inside?.querySelector('input')?.value, inside?.scrollTop];
  };
  await userEvent.type(page.getByRole('textbox'), 'Half');
  page.getByTestId('inside').element().scrollTop = 5;

  await userEvent.keyboard('{Enter}');
  await expect.poll(() => kept('message-overlay-message')).toEqual(['Half', 5]);
  closeOverlay();
  await expect.poll(() => kept('message-wrapper')).toEqual(['Half', 5]);
});

test('of two overlay roots only the later one lifts, and the earlier one again when it goes', async () => {
  const [earlier, later] = [render(null), render(null)];
  const showsBackdrop = ({ host }: typeof later) => host.querySelector('[role="dialog"]') !== null;
  openOverlay('one');
  await expect.poll(() => [earlier, later].map(showsBackdrop)).toEqual([false, true]);
  later.unmount();
  await expect.poll(() => showsBackdrop(earlier)).toBe(true);
});

test('without the right to react there is a menu and no reaction picker', async () => {
  await renderMessage(
    { message: fromBen() },
    { props: { overrideOwnCapabilities: { sendReaction: false } } },
  );
  await lift();
  expect(page.getByTestId('more-reactions-button').query()).toBeNull();
});
