/*
 * Checks a message's menu from the outside, in a browser page: which entries it offers, which
 * questions it asks, what reaches the service and the app's observers, and which notices follow.
 * Tests that go through the menu render a message and open it with a right click, while those on
 * outcomes call the handlers directly through setUpHandlers. Several tests redraw the row with
 * another message halfway through an action, to pin down which message that action is applied to.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { FileTypes, type Message, MessageStatusTypes } from '../../../clients/chat';
import { FAMILY_CID, ME, makeMessage, people } from '../../../clients/chat/testing';
import type { ChannelProps } from '../../channel/screen/Channel';
import { givePhone, openChannel, renderHook, renderMessage } from '../../testing';
import { useMessageOperations } from '../useMessageOperations';
import { useMessageActions } from './messageActions';
import { useCreateMessageActionHandlers } from './useCreateMessageActionHandlers';

/**
 * The message under test has to contain the text "Hello", since that is what gets clicked. Waiting
 * for the first entry lets callers query the menu as soon as this resolves.
 */
async function openMenu() {
  await page.getByTestId('message-wrapper').getByText('Hello').first().click({ button: 'right' });
  await expect.element(page.getByRole('menuitem').first()).toBeVisible();
}

const BEN = { user: people.ben };
/**
 * These two entries close the menu of both messages from another user in the table below.
 */
const ABOUT_BEN = 'Mute User, Block User';

// The titles are compared as one joined string, so a wrong order fails as surely as a missing or
// surplus entry. A failed message keeps three entries, an animated picture loses "Edit Message",
// and a reply in a thread loses "Thread Reply" and "Mark as Unread".
test.each<[string, Partial<Message>, string]>([
  [
    'an own message',
    {},
    'Thread Reply, Reply, Pin to Conversation, Edit Message, Copy Message, Delete Message',
  ],
  ['a failed one', { status: MessageStatusTypes.FAILED }, 'Resend, Edit Message, Delete Message'],
  [
    'an own animated picture',
    { attachments: [{ type: FileTypes.Giphy }] },
    'Thread Reply, Reply, Pin to Conversation, Copy Message, Delete Message',
  ],
  [
    "another's pinned message",
    { ...BEN, pinned: true },
    `Thread Reply, Reply, Unpin from Conversation, Copy Message, Mark as Unread, ${ABOUT_BEN}`,
  ],
  [
    "another's reply in a thread",
    { ...BEN, parent_id: 'parent' },
    `Reply, Pin to Conversation, Copy Message, ${ABOUT_BEN}`,
  ],
])('the menu of %s', async (_, fields, titles) => {
  // The row's fields are spread last so that BEN can replace ME as the author.
  await renderMessage({ message: makeMessage({ text: 'Hello', user: ME, ...fields }) });
  await openMenu();
  expect(
    page
      .getByRole('menuitem')
      .elements()
      .map(({ textContent }) => textContent)
      .join(', '),
  ).toBe(titles);
});

// The steps build on one another. "Cancel" must leave the list empty, so that the second pass
// still finds "Block User", and "Block" must put ben in it, so that the menu offers "Unblock User"
// at the end.
test('blocking asks first and unblocking does not', async () => {
  const { client } = await renderMessage({ message: makeMessage({ text: 'Hello', ...BEN }) });
  const blocked = () => client.blockedUsers.getLatestValue().userIds;
  const alert = page.getByRole('alertdialog', { name: `Block ${people.ben.name}` });

  for (const [answer, ids] of [
    ['Cancel', []],
    ['Block', ['ben']],
  ] as const) {
    await openMenu();
    await page.getByText('Block User').click();
    await alert.getByRole('button', { name: answer }).click();
    await expect.poll(blocked).toEqual(ids);
  }
  // No dialog is answered this time, so the list can become empty only if unblocking went ahead
  // without a question.
  await openMenu();
  await page.getByText('Unblock User').click();
  await expect.poll(blocked).toEqual([]);
});

test('the entries stay the same record for a new message, and act on that one', async () => {
  const records: ReturnType<typeof useMessageActions>[] = [];
  // Takes the place of the message's view, so that each render adds the record which the hook
  // returned.
  function MessageItemView() {
    records.push(useMessageActions());
    return null;
  }
  const [message, handleQuotedReply] = [makeMessage(BEN), vi.fn()];
  const { redraw } = await renderMessage(
    { message },
    { components: { MessageItemView }, props: { handleQuotedReply } },
  );
  const [before, draws] = [records.at(-1)!, records.length];
  redraw({ message: { ...message, text: 'Edited' } });
  // A further render has to be awaited first, or the next check would compare the old record with
  // itself.
  await expect.poll(() => records.length).toBeGreaterThan(draws);
  expect(records.at(-1)).toBe(before);
  // The action belongs to the record from before the redraw, yet the observer must receive the
  // edited text: the entry looks up its message when it is called, not when it is made.
  before.quotedReply.action();
  expect(handleQuotedReply).toHaveBeenCalledWith(expect.objectContaining({ text: 'Edited' }));

  // A ban changes a title, so here the record does have to be replaced.
  redraw({ message: { ...message, user: { ...people.ben, banned: true } } });
  await expect.poll(() => records.at(-1)?.banUser.title).toBe('Unban User');
});

test('the answer to "Delete Message" holds for the message that was asked about', async () => {
  const asked = makeMessage({ id: 'asked', text: 'Hello', user: ME });
  const deleteMessage = vi.fn(async () => {});
  const { redraw } = await renderMessage({ deleteMessage, message: asked });
  await openMenu();
  await page.getByText('Delete Message').click();
  const alert = page.getByRole('alertdialog', { name: 'Delete Message' });
  await expect.element(alert).toBeVisible();
  // The row moves on to another message while the question is still open; the answer must
  // nevertheless delete the one that was asked about.
  redraw({ message: makeMessage({ id: 'next', text: 'Next', user: ME }) });
  await alert.getByRole('button', { name: 'Delete' }).click();
  expect(deleteMessage).toHaveBeenCalledExactlyOnceWith(asked);
});

test('"Edit Message" edits the message that was chosen, whatever its row shows by then', async () => {
  const chosen = makeMessage({ id: 'chosen', user: ME });
  const setEditingState = vi.fn();
  let edit = () => {};
  function MessageItemView() {
    edit = useMessageActions().editMessage.action;
    return null;
  }
  const { redraw } = await renderMessage(
    { message: chosen, setEditingState },
    { components: { MessageItemView } },
  );
  // The redraw follows at once, before anything is awaited, so an edit that looked up the row's
  // message late would receive "next". The poll allows for the editing state being set some time
  // after the call.
  edit();
  redraw({ message: makeMessage({ id: 'next', user: ME }) });
  await expect.poll(() => setEditingState.mock.calls).toEqual([[chosen]]);
});

test('a reply and a reaction are for the message that was lifted, whatever its row shows by then', async () => {
  const lifted = makeMessage({ id: 'lifted', text: 'Hello', ...BEN });
  const [sendReaction, setQuotedMessage] = [vi.fn(async () => {}), vi.fn()];
  const { redraw } = await renderMessage({ message: lifted, sendReaction, setQuotedMessage });
  // Each pass first puts the lifted message back in the row, as the previous pass ended with
  // "next" there.
  for (const choice of ['message-action-quotedReply', 'reaction-button-like']) {
    redraw({ message: lifted });
    await openMenu();
    await page.getByTestId(choice).click();
    redraw({ message: makeMessage({ id: 'next', ...BEN }) });
    // The overlay has to be gone before the next pass can open the menu again.
    await expect.poll(() => page.getByTestId('message-overlay-backdrop').query()).toBeNull();
  }
  // Quoting passes on the whole message, a reaction only its type and the message's id.
  expect([setQuotedMessage.mock.calls, sendReaction.mock.calls]).toEqual([[[lifted]], [['like', 'lifted']]]);
});

/** A menu of the app's own choice, with the entries that the default one leaves out. */
async function renderModeration(user: Message['user'] = people.ben) {
  const observers = { handleBan: vi.fn(), handleFlag: vi.fn(), handleMute: vi.fn() };
  const props: ChannelProps = {
    ...observers,
    // The menu consists of just these three entries, whatever the default chooser would have
    // offered.
    messageActions: ({ banUser, flagMessage, muteUser }) => [banUser, flagMessage, muteUser],
  };
  const message = makeMessage({ text: 'Hello', user });
  const view = await renderMessage({ message }, { props });
  // The name has to match exactly because names otherwise match in part and regardless of case, so
  // "Ban User" would also find "Unban User".
  async function choose(title: string) {
    await openMenu();
    await page.getByRole('menuitem', { exact: true, name: title }).click();
  }
  const notices = () => view.client.notifications.notifications.map(({ type }) => type);
  return { ...view, ...observers, choose, message, notices };
}

// The observer hears of both choices because it is called before the question, while the service
// is called once, after "Flag". That call is refused, which gives the single notice.
test('flagging asks first, and a refusal is told', async () => {
  const { choose, handleFlag, message, notices, service } = await renderModeration();
  for (const answer of ['Cancel', 'Flag']) {
    await choose('Flag Message');
    await page
      .getByRole('alertdialog', { name: 'Flag Message' })
      .getByRole('button', { name: answer })
      .click();
  }
  await expect.poll(notices).toEqual(['api:message:flag:failed']);
  expect(service.callsOf('flagMessage')).toEqual([{ message_id: message.id }]);
  expect(handleFlag.mock.calls).toEqual([[message], [message]]);
});

test.each([
  ['Ban User', false],
  ['Unban User', true],
])('"%s" asks the service, and its refusal does not hold up the next entry', async (title, banned) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { choose, handleBan, handleMute, message, notices, service } = await renderModeration({
    ...people.ben,
    banned,
  });
  await choose(title);
  // The call asks for the opposite of the author's present state: with banned false, the service
  // is asked to set it to true.
  await expect.poll(() => service.callsOf('setBanned')).toEqual([{ banned: !banned, user_id: 'ben' }]);
  await choose('Mute User');
  // The mute's success is the only notice, since a refused ban leaves none, and its arrival shows
  // that the queue went on after the refusal.
  await expect.poll(notices).toEqual(['api:user:mute:success']);
  expect([handleBan.mock.calls, handleMute.mock.calls]).toEqual([[[message]], [[message]]]);
});

test("the app hears of a message that is sent again, without the service's own fields", async () => {
  const [handleRetry, retrySendMessage] = [vi.fn(), vi.fn(async () => {})];
  const message = makeMessage({ status: MessageStatusTypes.FAILED, text: 'Hello', user: ME });
  await renderMessage({ message, retrySendMessage }, { props: { handleRetry } });
  await openMenu();
  await page.getByText('Resend').click();
  // The service gets the message whole; only the observer's copy, checked below, lacks fields.
  await expect.poll(() => retrySendMessage).toHaveBeenCalledExactlyOnceWith(message);
  const [told] = handleRetry.mock.lastCall!;
  expect(told).toMatchObject({ id: message.id, text: 'Hello' });
  // The filter keeps the names that are still present, so an empty list means that all three were
  // removed.
  expect(['created_at', 'type', 'user'].filter((field) => field in told)).toEqual([]);
});

/**
 * Gives the handlers for a message from ben that has arrived through the service. The returned
 * handlers are those of the first render and are not replaced by rerender, while current reads the
 * store anew at each call.
 */
async function setUpHandlers() {
  const { channel, client, options, service } = await openChannel();
  const { id } = service.say(FAMILY_CID, 'ben', 'Hello');
  const current = () => client.messageStore.get(id) as Message;
  // The message reaches the store some time after it is said, and the hook needs it at its first
  // render.
  await expect.poll(current).toBeDefined();
  const { rerender, result } = renderHook(
    () =>
      useCreateMessageActionHandlers({
        ...useMessageOperations(),
        channel,
        client,
        message: current(),
        setEditingState: () => {},
        setQuotedMessage: () => {},
      }),
    options,
  );
  const notices = () => client.notifications.notifications.map(({ message, type }) => `${type} ${message}`);
  return { current, handlers: result.current, notices, rerender, service };
}

// The same calls are made twice on the same handlers. The first pass finds nothing set and turns
// everything on, the second finds it set and turns it off.
test('the toggles decide by the state at the time of the call, and tell what they did', async () => {
  const { current, handlers, notices, rerender } = await setUpHandlers();
  for (const isOn of [true, false]) {
    await handlers.handleToggleReaction('like');
    await handlers.handleTogglePinMessage();
    await handlers.handleToggleMuteUser();
    expect([Boolean(current().own_reactions?.length), Boolean(current().pinned)]).toEqual([isOn, isOn]);
    // The hook is given its message only when it renders, so without this the second pass would
    // act on the message as it was before the reaction and the pin.
    rerender();
  }
  // The reaction is missing from the list because its success has no text.
  expect(notices()).toEqual([
    'api:message:pin:success Message pinned',
    `api:user:mute:success ${people.ben.name} has been muted`,
    'api:message:unpin:success Message unpinned',
    `api:user:unmute:success ${people.ben.name} has been unmuted`,
  ]);
});

// The handlers are awaited without a catch, so a rejection would fail the test by itself.
test.each([
  ['handleDeleteForMeMessage', 'deleteMessage', 'No.', 'api:message:delete:failed No.'],
  ['handleTogglePinMessage', 'setPinned', '', 'api:message:pin:failed Error pinning message'],
  ['handleMarkUnreadMessage', 'markUnread', 'Too old.', 'api:message:markUnread:failed Too old.'],
] as const)('a failed %s is told and not thrown', async (handler, operation, reason, notice) => {
  const { handlers, notices, service } = await setUpHandlers();
  service.fail(operation, new Error(reason));
  await handlers[handler]();
  expect(notices()).toEqual([notice]);
});

test('a reaction, a block and an unblock that fail are told and not thrown', async () => {
  const { handlers, notices, service } = await setUpHandlers();
  service.fail('addReaction', new Error('No.'));
  await handlers.handleToggleReaction('like');
  for (const operation of ['block', 'unblock']) {
    // The returned function ends the failure. In the first pass blocking fails, then succeeds,
    // which leaves ben blocked; so both calls of the second pass try to unblock him. The two
    // successes add no notice.
    const mend = service.fail('setBlocked', new Error(`Cannot ${operation}.`));
    await handlers.handleToggleBlockUser(people.ben);
    mend();
    await handlers.handleToggleBlockUser(people.ben);
  }
  expect(notices()).toEqual([
    'api:message:reaction:failed No.',
    'api:user:block:failed Cannot block.',
    'api:user:unblock:failed Cannot unblock.',
  ]);
});

test("a clipboard that refuses is told of in the kit's own words", async () => {
  givePhone({ setClipboardString: (_text, outcome) => outcome?.onFailure?.(new Error('NotAllowedError')) });
  const { handlers, notices } = await setUpHandlers();
  // Nothing needs awaiting, as this clipboard reports its refusal within the call. The error's own
  // message must not show up in the notice.
  handlers.handleCopyMessage();
  expect(notices()).toEqual(['clipboard:message:copy:failed Failed to copy message']);
});

test('a screen reader hears an entry by its title', async () => {
  await renderMessage({ message: makeMessage({ text: 'Hello', ...BEN }) });
  await openMenu();
  await expect.element(page.getByTestId('message-action-quotedReply')).toHaveAccessibleName('Reply');
});
