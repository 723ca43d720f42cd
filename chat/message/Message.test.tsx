/*
 * Renders one message at a time through renderMessage and drives it with mouse, keyboard and taps
 * in a browser. The locators at the top are shared by the tests and look the element up anew at
 * each use, while liftedId reads the overlay store, which lives outside the rendered tree. Checks
 * go to the DOM, to computed styles, to that store and to the list, channel and service that
 * renderMessage hands back. Calling redraw gives the mounted message new props, which is how
 * reused rows, deletions and changed records are played through. Tests that need what a message's
 * parts receive put the recording component of spyOnContext among the components.
 */
import { View } from 'react-native';
import { commands, page, userEvent } from 'vitest/browser';
import type { Message } from '../../clients/chat';
import { makeAttachment, makeMessage, people } from '../../clients/chat/testing';
import { slowHand } from '../../testing/slowHand';
import { type MessageContextValue, useMessageContext } from '../root/contexts/MessageContext';
import { overlayStore } from '../root/overlay/overlayStore';
import { renderMessage } from '../testing';

/**
 * A locator and not an element, so it finds the bubble both in its row and, once lifted, in the
 * overlay.
 */
const bubble = page.getByTestId('message-content-wrapper');
const placeholder = page.getByTestId('message-overlay-wrapper-placeholder');
const alert = page.getByRole('alertdialog');
/**
 * Reads the store at the moment of the call, so it can be handed to expect.poll as it is.
 * Undefined means that nothing is lifted.
 */
const liftedId = () => overlayStore.getLatestValue().messageId;

/**
 * Keeps the button down until the awaited effect shows instead of for a fixed time, so the tests
 * do not depend on how long a long press has to last.
 */
async function holdUntil(hasHappened: () => unknown) {
  // The point is fixed before the press, 10 pixels in from the left edge and halfway down: a
  // bubble at left 16, top 100 and height 40 is held at 26, 120. The release uses the same point,
  // although the bubble may have moved by then.
  const { height, left, top } = bubble.element().getBoundingClientRect();
  const point = [left + 10, top + height / 2] as const;
  await commands.mouse([...point, 'down']);
  try {
    await expect.poll(hasHappened).toBeTruthy();
  } finally {
    // Released even if the poll times out, since a button that stays down would carry over into
    // the next test.
    await commands.mouse([...point, 'up']);
  }
}

/** Gives the message's context as its parts last saw it. */
function spyOnContext() {
  // One entry is added per render of the spacer, so the array serves both as a render count and as
  // the source of the latest context.
  const seen: MessageContextValue[] = [];
  function MessageSpacer() {
    seen.push(useMessageContext());
    return null;
  }
  // The context is given as a function because handlers belong to the render that made them: a
  // value taken once would be out of date after a redraw.
  return { components: { MessageSpacer }, context: () => seen.at(-1)!, seen };
}

describe('what is drawn', () => {
  // Each row holds a name, the patch for the message and the test id expected outermost. Undefined
  // means that neither a wrapper nor a system row is drawn.
  test.each<[string, Partial<Message>, string | undefined]>([
    ['nothing in it', { text: '' }, undefined],
    ['a picture without an address', { attachments: [{ type: 'image' }], text: '' }, undefined],
    ['a deleted one', { text: '', type: 'deleted' }, 'message-wrapper'],
    ['a blocked one', { moderation: { action: 'blocked' } }, 'message-system'],
  ])('for a message with %s', async (_name, patch, testID) => {
    const { host } = await renderMessage({ message: makeMessage(patch) });
    // The first match in document order is taken, which is the outer one if matches are nested.
    const outermost = host.querySelector<HTMLElement>(
      '[data-testid^="message-wrapper"], [data-testid="message-system"]',
    );
    expect(outermost?.dataset.testid).toBe(testID);
    // Holds for all four rows: the deleted message keeps its wrapper, yet has no bubble in it
    // either.
    expect(bubble.query()).toBeNull();
  });

  test('an equal record redraws no part, a changed one does', async () => {
    const { components, seen } = spyOnContext();
    const message = makeMessage({ attachments: [makeAttachment.file()] });
    const { redraw } = await renderMessage({ message }, { components });
    // Emptied in place, because the spacer goes on pushing into this same array. What it holds
    // afterwards comes from the redraws alone.
    seen.length = 0;
    // The clone is equal in content but a different object, so a comparison by reference would
    // redraw here. The underlay prop changes along with it and must not reach the parts either.
    redraw({ message: structuredClone(message), showUnreadUnderlay: true });
    expect(seen).toEqual([]);
    // The counterpart: only a title nested inside an attachment differs, and that has to be
    // noticed.
    redraw({ message: { ...message, attachments: [makeAttachment.file({ title: 'Other.pdf' })] } });
    await expect.element(page.getByText('Other.pdf')).toBeVisible();
  });
});

describe('lifting', () => {
  test('a long press moves the very same bubble, frozen, and keeps its place in the list', async () => {
    const { components, context } = spyOnContext();
    const message = makeMessage({ text: 'Before' });
    const { list, redraw } = await renderMessage({ message }, { components });
    const row = page.getByTestId('message-wrapper').element();
    // Takes the DOM node itself, to compare identity after the lift, and the row's height while
    // the bubble is still in it.
    const [element, height] = [bubble.element(), row.clientHeight];

    // The placeholder is rendered only while the overlay is active, so its presence tells that the
    // lift has taken place.
    await holdUntil(() => placeholder.query());
    expect(list.setNativeScrollability).toHaveBeenCalledWith(false);
    expect(liftedId()).toBe(message.id);
    // The same node has to turn up outside the row: a remounted copy would pass a check on the
    // text but would have lost its state.
    expect(bubble.element()).toBe(element);
    expect(row.contains(element)).toBe(false);
    // The placeholder has to be as tall as the bubble it stands for, or the rows around it would
    // jump.
    expect(row.clientHeight).toBe(height);

    // New text that arrives during the lift is held back, and shows only once the bubble has
    // returned to its row.
    redraw({ message: { ...message, text: 'After' } });
    expect(element.textContent).toBe('Before');
    context().dismissOverlay();
    await expect.element(bubble).toHaveTextContent('After');
    expect(row.contains(element)).toBe(true);
    expect(list.setNativeScrollability).toHaveBeenLastCalledWith(true);
  });

  test.each([
    ['a right click', () => bubble.click({ button: 'right' })],
    [
      'the menu key',
      () => {
        // Key events go to the focused element, so the bubble's parent is focused before the menu
        // key is pressed.
        bubble.element().parentElement!.focus();
        return userEvent.keyboard('{ContextMenu}');
      },
    ],
  ])('%s lifts it too', async (_name, act) => {
    const message = makeMessage();
    await renderMessage({ message });
    await act();
    await expect.poll(liftedId).toBe(message.id);
  });

  test('a message that is removed while it is lifted takes the overlay along', async () => {
    const { redraw } = await renderMessage({ message: makeMessage() });
    await bubble.click({ button: 'right' });
    await expect.element(placeholder).toBeInTheDocument();
    // Null takes the message out of the tree. The store outlives it, so the lifted id has to be
    // cleared as part of the removal.
    redraw(null);
    await expect.poll(liftedId).toBeUndefined();
  });

  test('a long press that finds nothing to lift says so and leaves the list scrollable', async () => {
    const error = vi.spyOn(console, 'error').mockImplementation(() => {});
    // Registered before anything can fail, so that the console is restored after a failed test
    // too.
    onTestFinished(() => error.mockRestore());
    // The wrapper in Message registers under the default target id, so nothing answers to "mine"
    // and the lift has to give up.
    const { list } = await renderMessage(
      { message: makeMessage() },
      { props: { messageOverlayTargetId: 'mine' } },
    );
    await bubble.click({ button: 'right' });
    // The exact list of calls matters: the list is locked once for the lift and unlocked once when
    // no target is found. A missing second call would leave it stuck.
    await expect.poll(() => list.setNativeScrollability.mock.calls).toEqual([[false], [true]]);
    expect(error).toHaveBeenCalledWith(
      new Error('No message overlay target is registered for target id "mine".'),
    );
    expect(liftedId()).toBeUndefined();
  });

  // Three grounds for refusing a long press: a prop that disables it, a prop that prevents
  // presses, and an attachment that has actions of its own.
  test.each([
    ['switched off', { enableLongPress: false, message: makeMessage() }],
    ['prevented', { message: makeMessage(), preventPress: true }],
    [
      'on a card with buttons',
      {
        message: makeMessage({
          attachments: [{ actions: [{ name: 'a', text: 'A', value: 'a' }], type: 'other' }],
        }),
      },
    ],
  ])('a long press that is %s leaves the list alone', async (_name, props) => {
    const { list } = await renderMessage(props);
    // The force option skips the checks for whether the element can be clicked, so the event is
    // sent in each of the three cases.
    await bubble.click({ button: 'right', force: true });
    // Unlike the case of a missing target, the list must not be locked even for a moment.
    expect(list.setNativeScrollability).not.toHaveBeenCalled();
    expect(liftedId()).toBeUndefined();
  });
});

describe('presses', () => {
  // Shared by the press tests below. The answer carries both the quoted record and its id, and a
  // press on the quote passes both on.
  const quoted = makeMessage({ text: 'Who bakes?' });
  const answer = makeMessage({ quoted_message: quoted, quoted_message_id: quoted.id });

  test('a press on a quote goes to the quoted message', async () => {
    const { list } = await renderMessage({ message: answer });
    await page.getByText('Who bakes?').click();
    expect(list.goToMessage).toHaveBeenCalledExactlyOnceWith(quoted.id, quoted);
  });

  test("the app's handler takes a press, with the part's own action at hand", async () => {
    const onPressMessage = vi.fn();
    const { list } = await renderMessage({ message: answer }, { props: { onPressMessage } });
    await page.getByText('Who bakes?').click();
    // With a handler of the app's in place nothing happens by itself. The jump is made only when
    // the payload's defaultHandler is called, which the last two lines do.
    expect(list.goToMessage).not.toHaveBeenCalled();
    const [payload] = onPressMessage.mock.calls[0]!;
    expect(payload).toMatchObject({ emitter: 'messageContent', message: answer });
    payload.defaultHandler();
    expect(list.goToMessage).toHaveBeenCalledOnce();
  });

  test("the app's handler takes a long press", async () => {
    const onLongPressMessage = vi.fn();
    const { channel } = await renderMessage({ message: answer }, { props: { onLongPressMessage } });
    await holdUntil(() => onLongPressMessage.mock.calls.length);
    // The app's handler takes the place of the lift, so the overlay stays empty although the press
    // was long enough.
    expect(liftedId()).toBeUndefined();
    // The payload's action handlers work without a menu: this one puts the message into the
    // composer as the quoted one.
    onLongPressMessage.mock.calls[0]![0].actionHandlers.quotedReply();
    await expect.poll(() => channel.messageComposer.state.getLatestValue().quotedMessage?.id).toBe(answer.id);
  });

  test("a failed message opens its menu past the app's handler, and takes no reactions", async () => {
    const { components, context } = spyOnContext();
    const onPressMessage = vi.fn();
    // Written by people.anna, whose messages count as the user's own throughout these tests, as
    // the label "From you" further down shows.
    const message = makeMessage({ status: 'failed', user: people.anna });
    await renderMessage({ message }, { components, props: { onPressMessage } });
    await page.getByTestId('message-error').click();
    await expect.poll(liftedId).toBe(message.id);
    expect(onPressMessage).not.toHaveBeenCalled();
    // Parts can tell from the missing handler that a message that was not sent cannot be reacted
    // to.
    expect(context().handleReaction).toBeUndefined();
  });
});

test('a double tap opens the menu of a failed message, and a later tap closes it', async () => {
  // So tall that its reactions do not come to lie under the finger.
  const text = 'Not sent yet\n'.repeat(20);
  const message = makeMessage({ status: 'failed', text, user: people.anna });
  await renderMessage({ message });
  const tap = slowHand();
  // The first tap returns its place, and the later ones reuse it. They would otherwise follow the
  // bubble, which may lie elsewhere once it is lifted.
  const place = await tap(bubble);
  await expect.element(placeholder).toBeInTheDocument();
  await tap(place, 600);
  // A fixed wait, because the next check is that nothing has happened: a poll would succeed at
  // once, before a wrong close could begin.
  await new Promise((resolve) => setTimeout(resolve, 100));
  // The second tap of the pair must not count as a tap outside the menu. Only the tap after it
  // closes.
  expect(overlayStore.getLatestValue()).toMatchObject({ closing: false, messageId: message.id });
  await tap(place, 400);
  await expect.poll(liftedId).toBeUndefined();
});

// The first row changes the id under a component that stays mounted, the second keeps the id and
// changes the type. Both have to close the sheet.
test.each<[string, Partial<Message>]>([
  ['its row is reused for another message', { id: 'second' }],
  ['its message is deleted', { id: 'first', type: 'deleted' }],
])('the reactions sheet closes when %s', async (_name, next) => {
  const { components, context } = spyOnContext();
  const { redraw } = await renderMessage(
    { message: makeMessage({ id: 'first' }) },
    { components: { ...components, MessageUserReactions: () => 'Who reacted' } },
  );
  // Opened through the context, as a message part would do it, so the test needs no reactions to
  // press on.
  context().showReactionsOverlay();
  await expect.element(page.getByText('Who reacted')).toBeVisible();
  redraw({ message: makeMessage(next) });
  await expect.element(page.getByText('Who reacted')).not.toBeInTheDocument();
});

test('a lifted message whose row is reused for another takes the overlay along', async () => {
  const { redraw } = await renderMessage({ message: makeMessage({ id: 'first' }) });
  await bubble.click({ button: 'right' });
  await expect.element(placeholder).toBeInTheDocument();
  // The component is not unmounted here as it is by redraw(null), so the change of id alone has to
  // end the lift.
  redraw({ message: makeMessage({ id: 'second' }) });
  await expect.poll(liftedId).toBeUndefined();
});

describe('a bounced message', () => {
  const message = makeMessage({ moderation: { action: 'bounced' }, type: 'error', user: people.anna });

  test('asks again after a dismissal and after a choice that failed', async () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    onTestFinished(() => warn.mockRestore());
    const { service } = await renderMessage({ message });
    // Makes the sending fail, so that choosing "Send Anyway" ends in the warning that is awaited
    // below.
    service.fail('sendMessage');

    await bubble.click();
    await expect.element(alert).toHaveAccessibleName('Are you sure?');
    // The first of two ways to end the dialog without success. After each of them a press on the
    // bubble has to bring the question back.
    await userEvent.keyboard('{Escape}');
    await bubble.click();
    await alert.getByText('Send Anyway').click();
    // The warning is logged after the failed attempt, so the next press comes only when that
    // choice is over.
    await expect.poll(() => warn.mock.calls.length).toBe(1);
    await bubble.click();
    await expect.element(alert).toBeVisible();
    expect(liftedId()).toBeUndefined();
  });

  test('is deleted on this phone alone', async () => {
    const { channel, service } = await renderMessage({ message });
    // Puts the message into the paginator first, as its absence at the end would otherwise prove
    // nothing.
    channel.messagePaginator.ingestItem(message);
    await bubble.click();
    await alert.getByText('Delete Message').click();
    await expect.poll(() => channel.messagePaginator.getItem(message.id)).toBeUndefined();
    // The message is gone from the list without a single delete request to the service.
    expect(service.callsOf('deleteMessage')).toEqual([]);
  });
});

describe('the bubble', () => {
  // Browsers shorten the computed value. The order is top left, top right, bottom right, bottom
  // left, so "20px 20px 20px 0px" has its tail at the bottom left, and "20px 20px 0px" at the
  // bottom right.
  const corners = () => getComputedStyle(bubble.element()).borderRadius;
  // The padding sits on the bubble's first child. "0px 8px" means none above and below and 8 at
  // the sides, "8px 8px 0px" means 8 above and at the sides and none below.
  const insets = () => getComputedStyle(bubble.element().firstElementChild!).padding;
  const { file, image } = makeAttachment;

  test('only the last of a run has a tail and a picture, on the side of its author', async () => {
    const { redraw } = await renderMessage({ groupStyles: ['top'], message: makeMessage() });
    // Kept to show that the bubble does not shift sideways when the avatar appears next to it.
    const left = bubble.element().getBoundingClientRect().left;
    expect([corners(), page.getByTestId('user-avatar').query()]).toEqual(['20px', null]);
    redraw({ groupStyles: ['bottom'] });
    expect(corners()).toBe('20px 20px 20px 0px');
    expect(page.getByTestId('user-avatar').query()).not.toBeNull();
    expect(bubble.element().getBoundingClientRect().left).toBe(left);
    redraw({ groupStyles: ['single'], message: makeMessage({ user: people.anna }) });
    expect([corners(), page.getByTestId('message-author').query()]).toEqual(['20px 20px 0px', null]);
    // An own message ends 16 pixels before the window's right edge, at 384 in a window 400 wide.
    expect(bubble.element().getBoundingClientRect().right).toBe(window.innerWidth - 16);
  });

  test.each<[string, Partial<Message>, string]>([
    ['text', {}, '0px 8px'],
    ['one picture', { attachments: [image()], text: '' }, '0px'],
    ['one file', { attachments: [file()], text: '' }, '0px'],
    ['two pictures', { attachments: [image(), image()], text: '' }, '8px'],
    ['a picture with text', { attachments: [image()] }, '8px 8px 0px'],
  ])('insets around %s', async (_name, patch, expected) => {
    await renderMessage({ message: makeMessage(patch) });
    expect(insets()).toBe(expected);
  });

  test('lone emojis stand without one, unless they answer a quote', async () => {
    // This is how a browser reports a fully transparent background.
    const isBare = () => getComputedStyle(bubble.element()).backgroundColor === 'rgba(0, 0, 0, 0)';
    const { redraw } = await renderMessage({ message: makeMessage({ text: '🎉' }) });
    expect(isBare()).toBe(true);
    redraw({ message: makeMessage({ quoted_message: makeMessage(), text: '🎉' }) });
    expect(isBare()).toBe(false);
  });

  test('a screen reader hears who wrote what, and only who where there are parts to reach', async () => {
    const label = () => bubble.element().parentElement!.ariaLabel;
    const { redraw } = await renderMessage({ message: makeMessage({ text: 'Hello' }) });
    expect(label()).toBe(`From ${people.ben.name}. Hello`);
    // The English translation is read out in place of the original text, so "Hallo" is announced
    // as "Hello".
    redraw({ message: makeMessage({ i18n: { en_text: 'Hello' }, text: 'Hallo' }) });
    expect(label()).toBe(`From ${people.ben.name}. Hello`);
    // With an attachment the label stops after the author, since the parts inside can be reached
    // one by one.
    redraw({ message: makeMessage({ attachments: [image()], user: people.anna }) });
    expect(label()).toBe('From you');
  });

  test("an app's own reaction list stands above it without any reactions too", async () => {
    await renderMessage({ message: makeMessage() }, { components: { ReactionListTop: () => 'React' } });
    await expect.element(page.getByText('React')).toBeVisible();
  });

  test("an app's views stand around the blocks", async () => {
    // The fixed size gives each view a rectangle that can be compared with that of the text.
    const named = (testID: string) => () => <View style={{ height: 10, width: 10 }} testID={testID} />;
    const components = { MessageContentLeadingView: named('leading'), MessageContentTopView: named('top') };
    await renderMessage({ message: makeMessage({ text: 'Hello', user: people.anna }) }, { components });
    const [text, leading, top] = [
      page.getByText('Hello'),
      page.getByTestId('leading'),
      page.getByTestId('top'),
    ].map((locator) => locator.element().getBoundingClientRect());
    // For an own message the leading view lies to the right of the text, and the top view ends
    // where the text begins or higher.
    expect(leading!.left).toBeGreaterThanOrEqual(text!.right);
    expect(top!.bottom).toBeLessThanOrEqual(text!.top);
  });
});

describe('what its parts ask for', () => {
  test("a reaction is told to the app and toggled, unless the app's own handler takes it", async () => {
    const { components, context } = spyOnContext();
    const [handleReaction, ownHandler] = [vi.fn(), vi.fn()];
    const { channel, redraw, service } = await renderMessage(
      { handleReaction, message: makeMessage() },
      { components },
    );
    // Taken from the channel's own state and not made up here, so that the reaction goes to a
    // message that the channel holds.
    const message = channel.messagePaginator.state.getLatestValue().items!.at(-1)!;
    redraw({ message });
    await context().handleReaction!('wow');
    expect(handleReaction).toHaveBeenCalledExactlyOnceWith(message, 'wow');

    redraw({ message, selectReaction: () => ownHandler });
    await context().handleReaction!('sad');
    expect(ownHandler).toHaveBeenCalledExactlyOnceWith('sad');
    // The array has to match in length too: "wow" was sent, and "sad" was not, because the handler
    // from selectReaction took its place.
    expect(service.callsOf('addReaction')).toMatchObject([{ message_id: message.id, type: 'wow' }]);
  });

  test('an action that is answered without a message takes the card out of the list', async () => {
    const { components, context } = spyOnContext();
    const message = makeMessage({ type: 'ephemeral' });
    const { channel } = await renderMessage({ message }, { components });
    channel.messagePaginator.ingestItem(message);
    // The answer holds no message, which is the case under test. The name and value given to
    // handleAction arrive as one object, { choice: 'cancel' }.
    const sendAction = vi.spyOn(channel, 'sendAction').mockResolvedValue({});
    await context().handleAction('choice', 'cancel');
    expect(sendAction).toHaveBeenCalledWith(message.id, { choice: 'cancel' });
    expect(channel.messagePaginator.getItem(message.id)).toBeUndefined();
  });
});
