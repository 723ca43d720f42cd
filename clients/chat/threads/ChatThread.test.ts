/*
 * Lets two people of one family talk through a test server and checks what the first one's client
 * shows of threads: a single thread's replies and counts, and the list with its unseen ids.
 * `annas` and `bens` are the same chat as each of the two clients holds it. News from the other
 * side arrives in its own time, so it is awaited with `eventually`, while a plain `expect` states
 * what must hold at that very moment.
 */
import { eventually, open, say, textsOf, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();

test('replies stay in their thread unless sent to the channel too, and are read with it', async () => {
  const { anna, annas, bens } = await family().pair();
  const parentMessage = await say(annas, 'parent');
  const parent_id = parentMessage.id;
  await say(bens, 'one', { parent_id });
  const thread = anna.client.threads.ensure({ channel: annas, parentMessage });
  // `ensure` makes the thread without asking the service, so the items are undefined, not an empty
  // list, until the first reload.
  expect(thread.messagePaginator.items).toBeUndefined();
  await thread.reload();
  await say(bens, 'two', { parent_id, show_in_channel: true });
  await eventually(() => textsOf(thread)).toEqual(['one', 'two']);
  expect(textsOf(annas)).toEqual(['parent', 'two']);
  // `toBe` asks for the same object: channel and thread show one and the same message, not two
  // copies that could drift apart.
  expect(thread.messagePaginator.latestMessage).toBe(annas.messagePaginator.latestMessage);
  // The count comes from the parent's `reply_count`, not from the loaded replies, so it may arrive
  // later than the reply itself.
  await eventually(() => thread.state.getLatestValue().replyCount).toBe(2);

  const unread = () => thread.state.getLatestValue().read[anna.id]?.unreadMessageCount;
  expect(unread()).toBe(2);
  expect(thread.messagePaginator.getFirstUnread()?.text).toBe('one');
  thread.markRead();
  // Checked without waiting: the own count falls to 0 before the service has answered.
  expect(unread()).toBe(0);
  // Asks the service afresh, since the client's state alone would not show that the mark was sent.
  // One message is enough, as just `read` is looked at.
  const onService = async () =>
    (await family().server.call(anna.person, 'getThread', { parent_id, message_limit: 1 })).read;
  await eventually(onService).toMatchObject({ unread_messages: 0 });
});

test('a bounded window holds for a thread too', async () => {
  const { anna, annas, bens } = await family().pair();
  const parentMessage = await say(annas, 'parent');
  const thread = anna.client.threads.ensure({ channel: annas, parentMessage });
  await thread.reload();
  // Set after the reload, so the window of two has to hold against replies that arrive one at a
  // time: the third pushes out 'one'.
  thread.messagePaginator.configState.next({ maxLoadedItems: 2 });
  for (const text of ['one', 'two', 'three']) await say(bens, text, { parent_id: thread.id });
  await eventually(() => textsOf(thread)).toEqual(['two', 'three']);
  expect(textsOf(annas)).toEqual(['parent']);
  // Paging to the end brings 'one' back, and all three stay although the limit is still 2.
  await thread.messagePaginator.toTail();
  expect(textsOf(thread)).toEqual(['one', 'two', 'three']);
});

test('a new thread is unseen until the list is reloaded, which also loads its channel', async () => {
  const { anna, annas, bens } = await family().pair();
  const { threads } = anna.client;
  threads.registerSubscriptions();
  // The list is loaded while it is still empty, so the thread that begins next is reported as
  // unseen instead of coming with this load.
  await threads.reload();
  const { id } = await say(annas, 'parent');
  await say(bens, 'reply', { parent_id: id });
  await eventually(() => threads.state.getLatestValue().unseenThreadIds).toEqual([id]);
  await threads.reload();
  expect(threads.state.getLatestValue().unseenThreadIds).toEqual([]);
  expect(threads.paginator.state.getLatestValue().items?.[0]).toBe(threads.get(id));

  // A second client of the same person has loaded nothing yet, so the reply and the channel's name
  // must both come through the reload of its list.
  const fresh = (await family().connect(anna.person)).client;
  await fresh.threads.reload();
  expect(textsOf(fresh.threads.get(id)!)).toEqual(['reply']);
  expect(fresh.threads.get(id)?.channel.data?.name).toBe('Family');
});

test('a thread that began while no chat root followed is there for the next one', async () => {
  const { anna, annas, bens } = await family().pair();
  const { threads } = anna.client;
  threads.registerSubscriptions();
  await threads.reload();
  threads.unregisterSubscriptions();
  const { id } = await say(annas, 'parent');
  await say(bens, 'reply', { parent_id: id });
  // The reply must have reached this client before the subscriptions return, because the next
  // check does not wait.
  await eventually(() => annas.messagePaginator.latestMessage?.reply_count).toBe(1);

  threads.registerSubscriptions();
  expect(threads.state.getLatestValue().unseenThreadIds).toEqual([id]);
  // An unseen id keeps the list from counting as complete, so showing it loads it again.
  threads.activate();
  await eventually(() => threads.paginator.state.getLatestValue().items?.[0]?.id).toBe(id);
});

test('someone who only reads along tells the service so, or the replies would wait for them', async () => {
  const { anna, annas, bens } = await family().pair();
  const parentMessage = await say(bens, 'parent');
  const parent_id = parentMessage.id;
  const reply = await say(bens, 'one', { parent_id });
  await eventually(() => annas.messagePaginator.latestMessage?.reply_count).toBe(1);
  // She wrote neither the parent nor a reply, so no read record has to exist for her, and
  // `markRead` must send its mark even with a count of 0.
  const thread = anna.client.threads.ensure({ channel: annas, parentMessage });
  await thread.reload();
  thread.markRead();
  await eventually(
    async () => (await family().server.call(anna.person, 'getThread', { parent_id, message_limit: 1 })).read,
  ).toMatchObject({ last_read_message_id: reply.id });
});

test('the first answer to an own message that is not loaded is a new thread, one to another’s is not', async () => {
  const { anna, ben, annas, bens } = await family().pair();
  const [bensOwn, annasOwn] = [await say(bens, 'his'), await say(annas, 'hers')];
  // Thirty more messages push both parents out of what the later client loads when it opens the
  // chat, so it cannot look up who wrote them.
  await family().fill(ben, bens, 30);
  const later = await family().connect(anna.person);
  await open(later, annas);
  const { threads } = later.client;
  threads.registerSubscriptions();
  // His message is answered first, so a wrong entry for it would stand beside hers and the exact
  // comparison would fail.
  await say(bens, 'one', { parent_id: bensOwn.id });
  await say(bens, 'two', { parent_id: annasOwn.id });
  await eventually(() => threads.state.getLatestValue().unseenThreadIds).toEqual([annasOwn.id]);
});

test('a new thread is noticed in a chat that is not loaded', async () => {
  const { anna, annas, bens } = await family().pair();
  const { id } = await say(annas, 'hers');
  // This client never opens the chat. With the parent unknown, the manager remembers its id and
  // decides when the parent's own update tells who takes part.
  const { threads } = (await family().connect(anna.person)).client;
  threads.registerSubscriptions();
  await say(bens, 'one', { parent_id: id });
  await eventually(() => threads.state.getLatestValue().unseenThreadIds).toEqual([id]);
});

test('paging reaches the new threads that the first page cannot hold', async () => {
  const { anna, annas, bens } = await family().pair();
  const { threads } = anna.client;
  threads.registerSubscriptions();
  await threads.reload();
  // A page of the list holds 25 threads, so of these 27 two are left for a second page.
  for (const parent_id of await family().fill(anna, annas, 27)) await say(bens, 'reply', { parent_id });
  await eventually(() => threads.state.getLatestValue().unseenThreadIds).toHaveLength(27);
  await threads.reload();
  await threads.paginator.toTail();
  expect(threads.paginator.state.getLatestValue().items).toHaveLength(27);
});

test('a reload does not settle for a later page that is on its way', async () => {
  const { anna, annas, bens } = await family().pair();
  const { threads } = anna.client;
  // Leaving one message unanswered gives 26 threads, just enough for a second page to exist behind
  // the first 25.
  const [newest, ...others] = await family().fill(anna, annas, 27);
  for (const parent_id of others) await say(bens, 'reply', { parent_id });
  await threads.reload();
  threads.registerSubscriptions();
  await say(bens, 'reply', { parent_id: newest });
  await eventually(() => threads.state.getLatestValue().unseenThreadIds).toContain(newest);
  // Holds back the answer for the second page, so that the reload surely starts while that page is
  // still loading.
  const held = anna.line.holdAnswer('queryThreads');
  const paging = threads.paginator.toTail();
  const release = await held;
  const reloading = threads.reload();
  release();
  await Promise.all([paging, reloading]);
  // Had the reload merely joined the load of the second page, the thread answered last would be
  // missing from the top.
  expect(threads.paginator.state.getLatestValue().items?.[0]?.id).toBe(newest);
});

test('a reply that is erased stops counting, and a thread leaves the list with its parent or its chat', async () => {
  const { anna, ben, annas, bens } = await family().pair();
  const { server } = family();
  const { threads } = anna.client;
  threads.registerSubscriptions();
  const [older, newer] = await family().fill(anna, annas, 2);
  for (const parent_id of [older, newer]) await say(bens, 'one', { parent_id });
  const listed = () => threads.paginator.state.getLatestValue().items?.map(({ id }) => id);
  await threads.reload();
  const stateOf = (id = '') => threads.get(id)?.state.getLatestValue();
  const unread = () => stateOf(older)?.read[anna.id]?.unreadMessageCount;

  const reply = await say(bens, 'two', { parent_id: older });
  // The second reply also moves the older thread to the front, as the list is sorted by the latest
  // reply.
  await eventually(() => [listed(), unread()]).toEqual([[older, newer], 2]);
  await server.call(ben.person, 'deleteMessage', { message_id: reply.id, mode: 'hard' });
  await eventually(unread).toBe(1);

  // Taken before the parent is erased, as a view with the thread open would have it: that view
  // must learn of the deletion though the list drops the thread.
  const { state } = threads.get(older!)!;
  await server.call(anna.person, 'deleteMessage', { message_id: older!, mode: 'hard' });
  await eventually(listed).toEqual([newer]);
  expect(state.getLatestValue().deletedAt).toBeDefined();
  await server.call(anna.person, 'removeMembers', { cid: annas.cid!, user_ids: [anna.id] });
  await eventually(listed).toEqual([]);
});

test('after a gap the open thread is loaded anew, and a thread that has gone leaves the list', async () => {
  const { anna, annas, bens } = await family().pair();
  const { threads } = anna.client;
  const [kept, gone] = await family().fill(anna, annas, 2);
  for (const parent_id of [kept, gone]) await say(bens, 'one', { parent_id });
  const listed = () => threads.paginator.state.getLatestValue().items?.map(({ id }) => id);
  threads.activate();
  await eventually(listed).toEqual([gone, kept]);
  const thread = threads.get(kept!)!;
  // Marks the thread as being on screen but loads nothing by itself. It is this mark that makes
  // the thread reload after the gap.
  thread.activate();

  await anna.client.closeConnection();
  await family().server.call(anna.person, 'deleteMessage', { message_id: gone!, mode: 'hard' });
  await say(bens, 'two', { parent_id: kept });
  // A cursor from an unknown epoch cannot be continued, so the client has to load anew instead of
  // catching up event by event.
  anna.client.sync.cursor = { epoch: 'another database', seq: 1e9 };
  await anna.client.openConnection();
  await eventually(() => textsOf(thread)).toEqual(['one', 'two']);
  await eventually(listed).toEqual([kept]);
  // The flag turns false only when a snapshot has been applied, which shows that the thread itself
  // was reloaded.
  await eventually(() => thread.state.getLatestValue()).toMatchObject({ isStateStale: false, replyCount: 2 });
});

test('a chat with more news than are sent one by one still brings its new threads', async () => {
  const { anna, ben, annas, bens } = await family().pair();
  const { threads } = anna.client;
  const { id } = await say(annas, 'parent');
  const listed = () => threads.paginator.state.getLatestValue().items?.map((thread) => thread.id);
  // Of two lists, one goes.
  threads.activate();
  threads.activate();
  // The number of shown lists went 1, 2 and is now 1 again, so the list is still recovered after
  // the reconnection.
  threads.deactivate();
  await eventually(listed).toEqual([]);

  await anna.client.closeConnection();
  await say(bens, 'reply', { parent_id: id });
  // These messages come on top of the reply, so that the missed news is too much to be sent singly
  // and the thread must be found another way.
  await family().fill(ben, bens, 201);
  await anna.client.openConnection();

  await eventually(listed).toEqual([id]);
});
