/*
 * Drives the message list of a chat against a test server, with Ben writing and Anna reading, and
 * compares the texts she sees. The usual scene has sixty messages and a page size of ten, so Anna
 * starts with 51 to 60 and has to ask for anything older. From there the tests page, jump, or
 * change messages from Ben's side, and they hold back or lose an answer on Anna's line to fix the
 * order in which things arrive. Ben's changes reach her on their own time, hence the waits with
 * eventually before the list is compared.
 */
import { TestClock } from '../../../server/testing';
import type { ClientOptions } from '../ClientConfig';
import { createGroup, eventually, open, say, textsOf, withRealFamily } from '../testing/realFamily';

const clock = new TestClock();
const family = withRealFamily({ clock });

/**
 * Both ends count, and the numbers come as strings to match message texts: range(51, 53) gives
 * "51", "52", "53".
 */
const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `${from + index}`);

/** Anna opens a chat in which Ben wrote "1" to "60", ten to a page. */
async function longChat(options?: ClientOptions, readUpTo?: number) {
  // The options are spread last, so a caller that passes its own messagePaginator replaces the
  // page size of 10 altogether.
  const anna = await family().connect('Anna', { messagePaginator: { pageSize: 10 }, ...options });
  const ben = await family().connect('Ben');
  const bens = await createGroup(ben, [anna]);
  const ids = await family().fill(ben, bens, 60);
  // Texts count from 1 and the ids from 0, so text 20 has its id at index 19.
  const idOf = (text: number) => ids[text - 1]!;
  // Has to come before Anna opens the chat, so that she starts out with this read position. Both 0
  // and undefined leave the chat unread.
  if (readUpTo)
    await family().server.call(anna.person, 'markRead', { cid: bens.cid!, message_id: idOf(readUpTo) });
  const annas = await open(anna, bens);
  return { anna, ben, annas, bens, idOf, paginator: annas.messagePaginator };
}

test('pages back to the start, one request for a page however often it is asked for', async () => {
  const { anna, annas, paginator } = await longChat();
  const newest = paginator.latestMessage;
  // Both calls start from the same oldest position and so share one key in the paginator's map of
  // running pages; the second gets the promise of the first.
  const loads = [paginator.toTail(), paginator.toTail()];
  expect(paginator.state.getLatestValue().isLoading).toBe(true);
  await Promise.all(loads);
  expect(anna.line.requests.filter((name) => name === 'queryMessages')).toHaveLength(1);
  while (paginator.hasMoreTail) await paginator.toTail();
  expect(textsOf(annas)).toEqual(range(1, 60));
  expect(paginator.items?.at(-1)).toBe(newest);
});

test('a page size counts from the next page on: configured, or set on the list itself', async () => {
  const { anna, annas, paginator } = await longChat();
  const { config } = anna.client;
  const sizes: number[] = [];
  // The order matters, as each setting outranks the one before: channel configuration goes over
  // the general one, and a size set on the list over both. Were the list's own size set first, all
  // three pages would bring 2.
  for (const change of [
    () => config.setConfig('messagePaginator', { pageSize: 4 }),
    () => config.setConfig('channel', { messagePaginator: { pageSize: 3 } }),
    () => (paginator.pageSize = 2),
  ]) {
    const before = textsOf(annas)!.length;
    change();
    await paginator.toTail();
    sizes.push(textsOf(annas)!.length - before);
  }
  expect(sizes).toEqual([4, 3, 2]);
});

test('a jump shows its own stretch, which new messages leave alone and paging joins to the newest', async () => {
  const { annas, bens, paginator, idOf } = await longChat();
  await paginator.jumpToMessage(idOf(20));
  // Kept from before the new message, to compare with afterwards.
  const { items, hasMoreHead } = paginator.state.getLatestValue();
  expect(textsOf(annas)).toContain('20');
  expect(hasMoreHead).toBe(true);
  await say(bens, '61');
  await eventually(() => paginator.aggregateState.getLatestValue().latestMessage?.text).toBe('61');
  // The very same array, not just an equal one: publishing reuses the old items when the shown
  // stretch has not changed.
  expect(paginator.items).toBe(items);
  while (paginator.hasMoreHead) await paginator.toHead();
  expect(textsOf(annas)).toEqual(range(Number(items![0]!.text), 61));
});

test('sending from old history shows the newest messages in the same turn', async () => {
  const { annas, paginator, idOf } = await longChat();
  await paginator.jumpToMessage(idOf(5));
  // Not awaited yet, so the list is read before the send has finished. The held page 51 to 60 plus
  // the own message makes 51 to 61.
  const sending = say(annas, '61');
  expect(textsOf(annas)).toEqual(range(51, 61));
  await sending;
});

test('the focus lasts until the list has arrived, and a missing message gives a notice instead', async () => {
  const { anna, paginator, idOf } = await longChat();
  const signal = () => paginator.messageFocusSignal.getLatestValue().signal;
  await paginator.jumpToMessage('no-such-message');
  expect(signal()).toBeUndefined();
  expect(anna.client.notifications.notifications).toMatchObject([{ type: 'api:message:jump:failed' }]);

  await paginator.jumpToMessage(idOf(55), { focusSignalTtlMs: 1 });
  const earlier = signal()!;
  await paginator.jumpToMessage(idOf(55), { focusSignalTtlMs: 1 });
  // This token belongs to the first jump. It must not end the focus that the second jump set, even
  // though both point at the same message.
  paginator.scheduleMessageFocusSignalClear(earlier);
  await paginator.toTail();
  expect(signal()?.messageId).toBe(idOf(55));
  paginator.scheduleMessageFocusSignalClear(signal()!);
  await eventually(signal).toBeUndefined();
});

test('when the newest messages cannot be loaded the reader stays and is told, and may try again', async () => {
  const { anna, annas, paginator, idOf } = await longChat();
  await paginator.jumpToMessage(idOf(20));
  const shown = textsOf(annas);
  // Without this the newest stretch counts as good, and the jump would show it without a request,
  // never meeting the lost answer.
  paginator.distrust();
  anna.line.loseAnswer('queryMessages');
  expect(await paginator.jumpToTheLatestMessage()).toBe(false);
  expect(textsOf(annas)).toEqual(shown);
  expect(anna.client.notifications.notifications).toMatchObject([
    { message: 'The newest messages could not be loaded.' },
  ]);
  // The failed load left the list marked stale, so this asks again. The page that arrives replaces
  // all that was held, including the stretch around 20.
  expect(await paginator.jumpToTheLatestMessage()).toBe(true);
  expect(textsOf(annas)).toEqual(range(51, 60));
});

test('of two jumps the later one wins', async () => {
  const { anna, annas, paginator, idOf } = await longChat();
  const held = anna.line.holdAnswer('queryMessages');
  const slow = paginator.jumpToMessage(idOf(5));
  // Waits until the first jump's answer is being held, so that the second jump is sure to overtake
  // it.
  const release = await held;
  await paginator.jumpToMessage(idOf(30));
  release();
  await slow;
  expect(textsOf(annas)).toContain('30');
});

test('a jump that is called off while it loads leaves nothing for the next visit', async () => {
  const { anna, annas, paginator, idOf } = await longChat();
  const held = anna.line.holdAnswer('queryMessages');
  const jumping = paginator.jumpToMessage(idOf(5));
  const release = await held;
  // Raises the jump count, so the page is still taken in when it arrives but neither shown nor
  // focused.
  paginator.clearMessageFocusSignal();
  release();
  await jumping;
  expect(paginator.messageFocusSignal.getLatestValue().signal).toBeUndefined();
  expect(textsOf(annas)).toEqual(range(51, 60));
});

test('an empty chat gets over a jump to a message that has gone', async () => {
  const { messagePaginator } = (await family().pair()).annas;
  const error = () => messagePaginator.state.getLatestValue().lastQueryError;
  await messagePaginator.jumpToMessage('gone');
  expect(error()).toBeDefined();
  // The error came from the failed jump, and an empty chat may have no further page to clear it,
  // so jumping to the latest has to do so itself.
  expect(await messagePaginator.jumpToTheLatestMessage()).toBe(true);
  expect(error()).toBeUndefined();
});

test('what changed while a page was under way is not undone by it', async () => {
  const { anna, ben, annas, bens, paginator, idOf } = await longChat();
  const held = anna.line.holdAnswer('queryMessages');
  const loading = paginator.toTail();
  const release = await held;
  await family().server.call(ben.person, 'updateMessage', {
    message_id: idOf(41),
    content: { text: 'edited' },
  });
  await family().server.call(ben.person, 'deleteMessage', { message_id: idOf(42), mode: 'hard' });
  await say(bens, '61');
  // Message 61 was written after the edit and the deletion, so its arrival serves as the sign that
  // those have come through too. Only then is the outdated page let in.
  await eventually(() => paginator.latestMessage?.text).toBe('61');
  release();
  await loading;
  expect(textsOf(annas)).toEqual(['edited', ...range(43, 61)]);
});

test('a failed page keeps the items, and its error stands until the next success', async () => {
  const { anna, paginator } = await longChat();
  const { items } = paginator;
  anna.line.loseAnswer('queryMessages');
  await expect(paginator.toTail()).rejects.toThrow('No connection');
  expect(paginator.state.getLatestValue()).toMatchObject({
    items,
    isLoading: false,
    lastQueryError: expect.any(Error),
  });
  // Works only because a page leaves the map of running pages even when it fails; otherwise this
  // call would get the same rejected promise again.
  await paginator.toTail();
  expect(paginator.state.getLatestValue().lastQueryError).toBeUndefined();
});

// With 12 read, the list loads around that message; with nothing read, it asks for the first
// unread one. If message 12 is gone, it pages back from 51 until a page reaches something older,
// four pages in all. With 57 read, message 58 is already loaded.
test.each([
  ['after what was read', 12, false],
  ['of a chat that was never read', 0, false],
  ['although the message that was read last is gone', 12, true],
  ['among the newest', 57, false],
])('finds the first unread message %s, after the chat was marked read', async (_, readUpTo, isGone) => {
  const { anna, ben, annas, paginator, idOf } = await longChat({}, readUpTo);
  // Must come before the chat is marked read, since the later jump goes by this snapshot. With 12
  // read it holds 48 unread.
  paginator.seedUnreadSnapshot();
  expect(paginator.unreadStateSnapshot.getLatestValue()).toMatchObject({ unreadCount: 60 - readUpTo });
  anna.client.messageDeliveryReporter.throttledMarkRead(annas);
  await eventually(() => annas.state.read[anna.id]?.last_read_message_id).toBe(idOf(60));
  if (isGone)
    await family().server.call(ben.person, 'deleteMessage', { message_id: idOf(readUpTo), mode: 'hard' });
  await paginator.jumpToTheFirstUnreadMessage();
  expect(paginator.messageFocusSignal.getLatestValue().signal?.messageId).toBe(idOf(readUpTo + 1));
  expect(textsOf(annas)).toContain(`${readUpTo + 1}`);
});

test('own words that follow what was read count as read, though the service was not told', async () => {
  const { anna, annas, bens, idOf, paginator } = await longChat({}, 60);
  const { id } = await say(annas, 'mine');
  await say(bens, 'theirs');
  await eventually(() => annas.countUnread()).toBe(1);
  // The recorded read position is still 60, so the snapshot below can only get "mine" from the
  // list: it is the message just before the first unread one by someone else.
  expect(annas.state.read[anna.id]?.last_read_message_id).toBe(idOf(60));
  paginator.seedUnreadSnapshot();
  expect(paginator.unreadStateSnapshot.getLatestValue()).toMatchObject({
    lastReadMessageId: id,
    unreadCount: 1,
  });
});

test('a bounded window lets the oldest go, except while it is suspended, and pages them in again', async () => {
  const { annas, bens, paginator } = await longChat({
    channel: { messagePaginator: { maxLoadedItems: 10 } },
  });
  paginator.setPruningSuspended(true);
  await say(bens, '61');
  await eventually(() => textsOf(annas)).toEqual(range(51, 61));
  // Only lifts the ban; nothing is dropped until the next message. With 62 there are twelve, and
  // the last ten are 53 to 62.
  paginator.setPruningSuspended(false);
  await say(bens, '62');
  await eventually(() => textsOf(annas)).toEqual(range(53, 62));
  // Paging back does not prune, or the ten messages just fetched would be dropped at once. The
  // list may therefore hold 20 despite the limit of 10.
  await paginator.toTail();
  expect(textsOf(annas)).toEqual(range(43, 62));
});

test('messages that go by age leave the items and the latest message', async () => {
  const { annas, paginator } = await longChat();
  await clock.advance(31 * 24 * 3_600_000);
  // The items are an empty list rather than absent, because the stretch still counts as loaded,
  // and nothing older is left to ask for.
  await eventually(() => paginator.state.getLatestValue()).toMatchObject({ items: [], hasMoreTail: false });
  expect(paginator.aggregateState.getLatestValue().latestMessage).toBeNull();
  expect(annas.countUnread()).toBe(0);
});
