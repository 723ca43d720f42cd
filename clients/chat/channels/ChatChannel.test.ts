/*
 * Runs several phones against one server and checks what each sees of a shared channel: its state,
 * its readings and its place in the list. Changes made on one phone are awaited on another with
 * eventually, while a plain expect right after a call demands that the result is there at once.
 * The line of a phone is the lever for trouble: it can go down, hold back an answer, refuse a
 * request or record what was asked. The tests that compare with toBe check that unchanged parts of
 * the state remain the same objects.
 */
import { RequestError } from '../../shared';
import { createGroup, eventually, listOf, open, say, textsOf, withRealFamily } from '../testing/realFamily';
import { ChannelPaginator } from './ChannelPaginator';

const family = withRealFamily();
/**
 * Builds the options that name a direct chat by its members, without an id.
 */
const membersOf = (...phones: { id: string }[]) => ({ members: phones.map(({ id }) => ({ user_id: id })) });

describe('state', () => {
  test('showing a direct chat that is held already brings back whoever left it', async () => {
    const [anna, ben] = [await family().connect('Anna'), await family().connect('Ben')];
    const annas = anna.client.channel('messaging', undefined, membersOf(anna, ben));
    await annas.watch();
    // Ben's removal goes straight to the server, so Anna's phone learns of it through an event
    // alone.
    await family().server.call(ben.person, 'removeMembers', { cid: annas.cid!, user_ids: [ben.id] });
    await eventually(() => annas.state.memberCount).toBe(1);
    // The chat is activated at once; what activate returns is kept for the end of the test, to
    // undo it.
    onTestFinished(annas.activate());
    await eventually(() => annas.state.memberCount).toBe(2);
  });

  // Components compare by identity, so a new name must not hand out new member or capability
  // objects.
  test('name and members follow on every phone, and what did not change stays identical', async () => {
    const { anna, ben, annas, bens } = await family().pair();
    const carla = await family().connect('Carla');
    const { ownCapabilities, members } = bens.state;
    await annas.updatePartial({ set: { name: 'Cousins' } });
    await eventually(() => bens.data).toMatchObject({ name: 'Cousins', custom: { name: 'Cousins' } });
    // These are toBe and not toEqual: an equal copy would fail. The capabilities must even be one
    // object in the state and in the data.
    expect(bens.state.members).toBe(members);
    expect(bens.state.ownCapabilities).toBe(ownCapabilities);
    expect(bens.data?.own_capabilities).toBe(ownCapabilities);

    const answer = await annas.addMembers({ members: [carla.id] });
    // The answer to the call already names all three, with no event to wait for.
    expect(answer.members.map(({ user }) => user?.name)).toEqual(['Anna', 'Ben', 'Carla']);
    await family().server.remove(carla.person);
    // The active count leaves out deactivated people. The next line looks at the first two members
    // only, and so leaves open whether Carla is still listed.
    await eventually(() => bens.state.activeMemberCount).toBe(2);
    expect(Object.keys(bens.state.members).slice(0, 2)).toEqual([anna.id, ben.id]);
    await annas.updatePartial({ unset: ['name'] });
    expect(annas.data?.custom).toEqual({});
  });

  test('presence touches no message, and a new picture reaches every one', async () => {
    const { anna, annas, bens } = await family().pair();
    await say(annas, 'hello');
    await eventually(() => textsOf(bens)).toEqual(['hello']);
    // Kept to show that Anna going offline leaves the list of messages untouched. The one watcher
    // that remains is Ben himself.
    const { items } = bens.messagePaginator;
    await anna.client.closeConnection();
    await eventually(() => bens.state.members[anna.id]?.user?.online).toBe(false);
    expect(bens.state.watcherCount).toBe(1);
    expect(bens.messagePaginator.items).toBe(items);

    const uri = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7';
    const { file: image } = await anna.client.uploadImage({
      file: { uri, name: 'me.gif', type: 'image/gif' },
    });
    await anna.client.updateUsersPartial({ users: [{ id: anna.id, set: { image } }] });
    // The stored image must be an address that can really be loaded, not just a path.
    expect((await fetch(anna.client.user!.image!)).ok).toBe(true);
    // Ben's copy of the message was sent before the picture existed, and its sender must show it
    // all the same.
    await eventually(() => bens.messagePaginator.latestMessage?.user?.image).toBe(image);
    expect(bens.state.members[anna.id]?.user?.image).toBe(image);
  });

  test('pins, mutes and blocks are in the stores when the call settles', async () => {
    const { anna, ben, annas } = await family().pair();
    const { client } = anna;
    const mutesChanged = vi.fn();
    client.on('notification.channel_mutes_updated', mutesChanged);
    // Both calls run at once, and the state is checked further down without waiting, so it must be
    // in place when they settle.
    await Promise.all([annas.pin(), annas.mute()]);
    // Taken after the channel was muted: blocking and muting a person must not replace the list of
    // muted channels, nor raise its event a second time.
    const { mutedChannels } = client;
    await Promise.all([client.blockUser(ben.id), client.moderation.mute({ target_ids: [ben.id] })]);
    expect(annas.state).toMatchObject({
      membership: { pinned_at: expect.any(Number) },
      muteStatus: { muted: true },
    });
    expect(client.mutedChannels).toBe(mutedChannels);
    expect(mutesChanged).toHaveBeenCalledOnce();
    expect((await client.getBlockedUsers()).blocks).toMatchObject([{ blocked_user: { name: 'Ben' } }]);
    expect(client.mutedUsersStore.getLatestValue().mutedUsers).toMatchObject([
      { user: { id: anna.id }, target: { id: ben.id } },
    ]);
    // Banning is not offered, and the call has to say so by failing.
    await expect(client.moderation.ban({ target_user_id: ben.id })).rejects.toThrow();
  });

  test('typing is announced once, and ends with the message or runs out', async () => {
    // The short lifetime lets a typing that nobody ends run out within the test.
    const { anna, ben, annas, bens } = await family().pair({ client: { timing: { typingLifetime: 300 } } });
    annas.keystroke();
    // The second keystroke falls into the same typing, so one request is all that goes out before
    // the message.
    annas.keystroke();
    await eventually(() => bens.state.typing[anna.id]?.user?.name).toBe('Anna');
    expect(anna.line.requests.filter((name) => name === 'sendTyping')).toHaveLength(1);
    await say(annas, 'done');
    await eventually(() => bens.state.typing).toEqual({});

    const seen: string[][] = [];
    // The selector gives a new array for each state, yet the expected sequence has no repetitions,
    // so the store has to compare what is inside.
    annas.state.subscribeWithSelector(
      ({ typing }) => Object.keys(typing).filter((id) => id === ben.id),
      (ids) => seen.push(ids),
    );
    // Sent to the server directly and never followed by a stop, so the last empty list can only
    // come from the lifetime.
    await family().server.call(ben.person, 'sendTyping', { cid: bens.cid!, type: 'typing.start' });
    await eventually(() => seen).toEqual([[], [ben.id], []]);
  });

  test('typing ends by itself after a pause', async () => {
    // After 50 milliseconds without a keystroke the phone itself announces the end.
    const { anna, annas, bens } = await family().pair({ client: { timing: { typingPause: 50 } } });
    const seen: boolean[] = [];
    bens.state.subscribeWithSelector(
      ({ typing }) => ({ isTyping: anna.id in typing }),
      ({ isTyping }) => seen.push(isTyping),
    );
    annas.keystroke();
    await eventually(() => seen).toEqual([false, true, false]);
    // One request for the start and one for the end.
    expect(anna.line.requests.filter((name) => name === 'sendTyping')).toHaveLength(2);
  });

  test('the late answer to a message does not end the typing of the next', async () => {
    const { anna, annas } = await family().pair();
    // Resolves once the answer has reached the line, with a function that lets it through.
    const held = anna.line.holdAnswer('sendMessage');
    await say(annas, 'one');
    annas.keystroke();
    (await held)();
    // Another round trip, which gives the late answer time to be handled before the check.
    await annas.pin();
    expect(annas.isTyping).toBe(true);
  });
});

describe('reading', () => {
  // Follows one message through both receipts, and counts the requests that many calls to mark it
  // lead to.
  test('the sender sees delivered, then read; the reader sees 0 at once', async () => {
    const { ben, annas, bens } = await family().pair();
    const { id: msgId, created_at: timestamp } = await say(annas, 'hello');
    const tracker = annas.messageReceiptsTracker;
    await eventually(() => tracker.deliveredForMessage({ msgId, timestamp })).toMatchObject([
      { user_id: ben.id },
    ]);
    // Kept as an object: the reading that follows must not rebuild the list of those who have
    // received the message.
    const delivered = tracker.deliveredForMessage({ msgId, timestamp });
    expect(tracker.readersForMessage({ msgId, timestamp })).toEqual([]);
    expect(bens.state.read[ben.id]?.unread_messages).toBe(1);

    // Five calls in a row, as from repeated rendering. The count is 0 right after them, before any
    // answer, and in the end a single request has gone out.
    for (let call = 0; call < 5; call++) ben.client.messageDeliveryReporter.throttledMarkRead(bens);
    expect(bens.state.read[ben.id]?.unread_messages).toBe(0);
    await eventually(
      () => tracker.snapshotStore.getLatestValue().lastReadRefByOthers?.timestamp,
    ).toBeGreaterThanOrEqual(timestamp);
    expect(tracker.deliveredForMessage({ msgId, timestamp })).toBe(delivered);

    // Long enough for a repetition.
    await ben.client.timers.sleep(3 * ben.client.timers.timing.markReadInterval);
    expect(ben.line.requests.filter((name) => name === 'markRead')).toHaveLength(1);
  });

  test('only the first listening of somebody else is told', async () => {
    const { anna, ben, annas, bens } = await family().pair();
    const { id } = await say(annas, 'listen');
    await eventually(() => textsOf(bens)).toEqual(['listen']);
    // Anna plays her own message, which tells nobody. Ben plays it twice, and only his first time
    // is sent, hence 0 and 1 requests.
    for (const channel of [annas, bens, bens]) await channel.markMessagePlayed(id);
    await eventually(() => annas.messagePaginator.latestMessage?.mark_groups).toMatchObject({
      played: { latest_by: [{ user_id: ben.id }] },
    });
    const told = [anna, ben].map(({ line }) => line.requests.filter((name) => name === 'markPlayed').length);
    expect(told).toEqual([0, 1]);
  });

  // The reading is kept while the line is down, and must name the message that was newest at that
  // moment.
  test('reading without a network is told later, and covers only what was seen', async () => {
    const { ben, annas, bens } = await family().pair();
    const seen = await say(annas, 'seen');
    await eventually(() => bens.countUnread()).toBe(1);
    ben.line.goDown();
    ben.client.messageDeliveryReporter.throttledMarkRead(bens);
    await say(annas, 'unseen');
    // Ben cannot know of the second message yet, so his count is 0 although one is waiting on the
    // server.
    expect(bens.countUnread()).toBe(0);
    ben.line.isDown = false;
    await eventually(() => annas.state.read[ben.id]?.last_read_message_id).toBe(seen.id);
    // The reading stopped at the first message, so the second arrives as unread and is not
    // swallowed by it.
    await eventually(() => bens.countUnread()).toBe(1);
  });

  test('a reading that meets a restarting server is told once more', async () => {
    const { ben, annas, bens } = await family().pair();
    const { id } = await say(annas, 'seen');
    await eventually(() => bens.countUnread()).toBe(1);
    let tries = 0;
    // Only the first attempt meets the 502; the next goes through. The count must not jump back in
    // between.
    ben.line.meddle = (send, name) =>
      name === 'markRead' && tries++ === 0 ? Promise.reject(new RequestError('Bad gateway', 502)) : send();
    ben.client.messageDeliveryReporter.throttledMarkRead(bens);
    await eventually(() => annas.state.read[ben.id]?.last_read_message_id).toBe(id);
    expect(bens.countUnread()).toBe(0);
  });

  // Ben's reading is still unsent when he signs out and Anna signs in on the same client. Sending
  // it then would mark the chat as read for her.
  test('a reading is not told in the name of whoever signs in after its reader', async () => {
    const { anna, ben, annas, bens } = await family().pair();
    const { id } = await say(annas, 'seen');
    await eventually(() => bens.countUnread()).toBe(1);
    const busy = new RequestError('Bad gateway', 502);
    let refuse = (_: Error) => {};
    const asked: string[] = [];
    ben.line.meddle = (send, name) => {
      asked.push(name);
      // Left pending, so that the test decides when it fails: only after the other person has
      // signed in.
      if (name === 'markUnread') return new Promise((_, reject) => (refuse = reject));
      return name === 'markRead' ? Promise.reject(busy) : send();
    };
    ben.client.messageDeliveryReporter.throttledMarkRead(bens);
    const marking = bens.markUnread({ message_id: id });
    await eventually(() => asked).toContain('markUnread');
    await ben.client.disconnectUser();
    await ben.client.connectUser(anna.person, anna.person.chatToken);
    // Cleared so that just the requests made from here on are judged; Ben's own attempts are no
    // concern.
    asked.length = 0;
    // A failed marking as unread normally lets the waiting reading go out again, which makes this
    // the risky moment.
    refuse(busy);
    await expect(marking).rejects.toThrow();
    expect(asked).not.toContain('markRead');
  });

  test('a server that goes on failing is asked ever less often to take a reading', async () => {
    const { ben, annas, bens } = await family().pair();
    await say(annas, 'seen');
    await eventually(() => bens.countUnread()).toBe(1);
    const tries: number[] = [];
    ben.line.meddle = (send, name) => {
      if (name !== 'markRead') return send();
      tries.push(performance.now());
      return Promise.reject(new RequestError('Out of order', 500));
    };
    ben.client.messageDeliveryReporter.throttledMarkRead(bens);
    // Seven attempts are enough for the pauses to have grown. The last pause must exceed twice the
    // usual interval, where a steady repetition would stay near one.
    await eventually(() => tries.length).toBeGreaterThan(6);
    const [before = 0, last = 0] = tries.slice(-2);
    expect(last - before).toBeGreaterThan(2 * ben.client.timers.timing.markReadInterval);
  });

  test('a chat that is read on this phone only counts what has come since, also while away', async () => {
    const { ben, annas, bens } = await family().pair();
    await say(annas, 'one');
    await eventually(() => bens.countUnread()).toBe(1);
    // Nothing is told to the service, which goes on counting the first message as unread.
    bens.markReadLocally();
    const { created_at } = await say(annas, 'two');
    // With this the service sends a count of its own, which knows of no reading.
    await eventually(() => bens.reads.own?.last_delivered_at).toBe(created_at);
    // The service would say 2, but the first message was read here, so 1 is right.
    expect(bens.countUnread()).toBe(1);
    await ben.client.closeConnection();
    await say(annas, 'three');
    await ben.client.openConnection();
    // The second and third message count. The local reading has to outlast the closed connection,
    // or the first would return and make it 3.
    await eventually(() => bens.countUnread()).toBe(2);
  });

  test('marking unread wins over a reading that was just told, and arrivals raise only the count', async () => {
    const { ben, annas, bens } = await family().pair();
    await say(annas, 'one');
    const { id } = await say(annas, 'two');
    await eventually(() => bens.countUnread()).toBe(2);
    ben.client.messageDeliveryReporter.throttledMarkRead(bens);
    // Called right after the reading, whose request may still be under way, and the mark must win
    // in either case.
    await bens.markUnread({ message_id: id });
    const snapshot = () => bens.messagePaginator.unreadStateSnapshot.getLatestValue();
    const marked = snapshot();
    expect(marked).toMatchObject({ firstUnreadMessageId: id, unreadCount: 1 });
    await say(annas, 'three');
    // Only the number moves, from 1 to 2. The first unread message and the last reading stay where
    // the mark has put them, so the divider does not jump.
    await eventually(snapshot).toEqual({ ...marked, unreadCount: 2 });
    expect(bens.countUnread()).toBe(2);
  });

  // Marking unread must not give up a reading before the service has agreed. The first half has
  // one waiting to be sent, the second one that was made on this phone only.
  test('a chat stays read when marking unread fails, and the reading is still told', async () => {
    const { ben, annas, bens } = await family().pair();
    const { id } = await say(annas, 'one');
    await eventually(() => bens.countUnread()).toBe(1);
    ben.line.goDown();
    ben.client.messageDeliveryReporter.throttledMarkRead(bens);
    await expect(bens.markUnread({ message_id: id })).rejects.toThrow();
    expect(bens.countUnread()).toBe(0);
    ben.line.isDown = false;
    // Still told after the failure, as soon as the line is back.
    await eventually(() => annas.state.read[ben.id]?.last_read_message_id).toBe(id);

    await say(annas, 'two');
    await eventually(() => bens.countUnread()).toBe(1);
    bens.markReadLocally();
    // Here the line works and the service refuses, which must leave the local reading in force as
    // well.
    ben.line.refuse('markUnread');
    await expect(bens.markUnread({ message_id: id })).rejects.toThrow();
    expect(bens.countUnread()).toBe(0);
  });
});

describe('the list', () => {
  test('of the chats with one person goes on until it has found one', async () => {
    const { anna, ben } = await family().pair();
    // Two newer groups without Ben stand ahead of the shared one. With a page size of 1, the first
    // pages hold no match, and the list must ask on and not end empty.
    for (const name of ['a', 'b']) await createGroup(anna, [], name);
    // A second phone of Anna's, which holds no channels yet.
    const { client } = await family().connect(anna.person);
    const listWith = (id: string) => {
      const filters = { members: { $in: [id] } };
      const paginator = new ChannelPaginator({ client, id: 'with one person', filters, pageSize: 1 });
      client.channelManager.insertPaginator({ paginator });
      return paginator;
    };
    await listWith(anna.id).reload();
    // Of Ben's, which takes its place, nothing is held yet.
    const list = listWith(ben.id);
    // Taking the place of the first list may already have loaded this one.
    if (!list.isInitialized) await list.reload();
    expect(list.state.getLatestValue().items).toMatchObject([{ data: { name: 'Family' } }]);
  });

  // The page is asked for before the gap and arrives after it, so its position refers to an older
  // order of the list.
  test('finds a chat that was made in a gap of the events while a further page was loading', async () => {
    const [anna, ben] = [await family().connect('Anna'), await family().connect('Ben')];
    for (const name of ['a', 'b', 'c']) await createGroup(ben, [anna], name);
    const phone = await family().connect(anna.person);
    const list = listOf(phone, 1);
    const names = () => list.state.getLatestValue().items?.map(({ data }) => data?.name);
    await list.reload();
    // Holds the next page back from here until the list has been refreshed after the gap.
    const answered = phone.line.holdAnswer('queryChannels');
    const paging = list.toTail();
    const letThrough = await answered;
    await phone.client.closeConnection();
    for (const name of ['new', 'newest']) await createGroup(ben, [anna], name);
    // A position from another epoch cannot be continued, so the missed events are not replayed and
    // the phone has to fetch afresh.
    phone.client.sync.cursor = { epoch: 'another database', seq: 1e9 };
    await phone.client.openConnection();
    // Waits until the loaded channels have had their new snapshots; only then is the late page let
    // through.
    await eventually(() => phone.client.channelManager.loaded().some(({ replica }) => replica.isStale)).toBe(
      false,
    );
    letThrough();
    await paging;
    // One chat is still absent between the newest and c. Paging on must find it and put it in its
    // place, which a position behind b would skip.
    expect(names()).toEqual(['newest', 'c', 'b']);
    while (list.next) await list.toTail();
    expect(names()).toEqual(['newest', 'new', 'c', 'b', 'a']);
  });

  test('pages, puts the newest first, and follows joining, leaving and deleting', async () => {
    const [anna, ben] = [await family().connect('Anna'), await family().connect('Ben')];
    const groups = [];
    for (const name of ['a', 'b', 'c', 'd', 'e']) groups.push(await createGroup(ben, [anna], name));
    // The groups c and e are not needed by name; they only fill the pages.
    const [a, b, , d] = groups;
    const phone = await family().connect(anna.person);
    const list = listOf(phone, 2);
    const names = () =>
      list.state
        .getLatestValue()
        .items?.map(({ data }) => data?.name)
        .join('');
    const loading = list.reload();
    // Loading shows at once, while the items stay undefined, so that an empty list is not mistaken
    // for the result.
    expect(list.state.getLatestValue()).toMatchObject({ isLoading: true });
    expect(names()).toBeUndefined();
    await loading;
    expect(names()).toBe('ed');

    // Group a lies beyond the two that are loaded. A message brings it to the front without its
    // page.
    await say(a!, 'from beyond the loaded page');
    await eventually(names).toBe('aed');
    await list.toTail();
    // The further pages bring c and b, and a is not listed twice although its page contains it as
    // well. What was loaded stays, whatever the options say.
    await list.toTail({ keepPreviousItems: true, reset: 'yes' });
    expect(names()).toBe('aedcb');
    await b!.delete();
    await d!.removeMembers({ members: [anna.id] });
    await createGroup(ben, [anna], 'f');
    // Three changes at once: b is deleted, Anna has left d, and f is new at the front.
    await eventually(names).toBe('faec');

    await say(d!, 'while she was out');
    await d!.addMembers({ members: [anna.id] });
    await eventually(names).toBe('dfaec');
    const { items } = list.state.getLatestValue();
    // The message was sent while Anna was out, so no event brought it to her. It has to come with
    // the snapshot on her return.
    expect(textsOf(items![0]!)).toEqual(['while she was out']);
    // A second list is filled at once from what the phone holds, in the same order and without a
    // reload.
    expect(
      listOf(phone)
        .state.getLatestValue()
        .items?.map(({ cid }) => cid),
    ).toEqual(items?.map(({ cid }) => cid));
  });

  test('a failed first page stands as an error until the connection is back', async () => {
    const { anna } = await family().pair();
    const list = listOf(anna);
    anna.line.goDown();
    await expect(list.reload()).rejects.toThrow();
    expect(list.state.getLatestValue().lastQueryError).toBeInstanceOf(Error);
    // A failed load must not pass for an empty list, so the list does not count as initialized.
    expect(list.isInitialized).toBe(false);
    anna.line.isDown = false;
    // Nobody calls reload again: the list recovers by itself once the line is back.
    await eventually(() => list.state.getLatestValue().items?.length).toBe(1);
    expect(list.state.getLatestValue().lastQueryError).toBeUndefined();
  });

  test('a direct chat is one object, also when its event outruns the answer', async () => {
    const [anna, ben] = [await family().connect('Anna'), await family().connect('Ben')];
    const list = listOf(anna);
    await list.reload();
    const direct = anna.client.channel('messaging', undefined, membersOf(anna, ben));
    // The chat has no id until the answer comes, but the event that lists it arrives earlier. The
    // list must then show this very object and not a second one.
    const held = anna.line.holdAnswer('watchChannel');
    const watching = direct.watch();
    const release = await held;
    await eventually(() => list.state.getLatestValue().items?.[0] === direct).toBe(true);
    release();
    await watching;
    expect(direct.id).toMatch(/^!members-/);
    // The order in which the members are named makes no difference.
    expect(anna.client.channel('messaging', undefined, membersOf(ben, anna))).toBe(direct);

    await (await open(ben, direct)).removeMembers({ members: [ben.id] });
    await eventually(() => direct.state.memberCount).toBe(1);
    const again = anna.client.channel('messaging', undefined, membersOf(anna, ben));
    await again.watch();
    // After Ben has left, asking for the two gives another object. Watching it leads back to the
    // first, which is named as the one to use, and Ben is a member again.
    expect(again.state.supersededBy).toBe(direct);
    expect([again.cid, again.state.memberCount]).toEqual([direct.cid, 2]);

    await (await open(ben, direct)).removeMembers({ members: [ben.id] });
    await eventually(() => direct.state.memberCount).toBe(1);
    // Showing the chat is enough to bring Ben back, with no call to watch.
    direct.activate();
    await eventually(() => direct.state.memberCount).toBe(2);
  });
});

test.each([
  ['is fetched once', false, 1],
  ['is listed although the answer was lost', true, 2],
])('a new group %s', async (_, isLost, requests) => {
  const [anna, ben] = [await family().connect('Anna'), await family().connect('Ben')];
  const list = listOf(anna);
  await list.reload();
  anna.line.meddle = async (send) => {
    // Meddles with the first request alone, and steps aside for those that follow.
    anna.line.meddle = (next) => next();
    const before = anna.client.sync.cursor;
    const answer = await send();
    // Waits until the events have moved on, so that the news of the group is in before its answer.
    await eventually(() => anna.client.sync.cursor).not.toBe(before);
    if (isLost) throw new Error('Lost');
    return answer;
  };
  // In the second case the call fails by design, though the group exists on the server.
  await createGroup(anna, [ben]).catch(() => {});
  await eventually(() => list.state.getLatestValue().items).toHaveLength(1);
  // When the answer arrives, the event must not cause a second fetch. When it is lost, one more
  // request fetches the group.
  expect(anna.line.requests.filter((name) => name === 'watchChannel')).toHaveLength(requests);
});
