/*
 * Plays the life of chats through the API with a small test family: opening, joining, leaving,
 * removing, listing and deleting. What a person sees is checked in two ways, by asking anew with
 * `watch` or `texts` and by draining the events of a socket that was connected beforehand. The
 * order matters for the latter, since a socket has to be open before the change it is to report.
 * The last two tests look beneath the API, at the statements that reach the database.
 */
import { connect } from '../../testing';
import { startFamily } from '../../testing/family';

test('two people have one direct chat, whoever opens it and even at the same moment', async () => {
  const { ann, ben, startChat, watch } = await startFamily();
  // Both requests are under way together and name the people in opposite order, so neither timing
  // nor order may lead to a second chat.
  const [one, other] = await Promise.all([startChat([ann, ben]), startChat([ben, ann])]);
  expect(other).toBe(one);
  const { channel } = await watch(ann, one);
  expect(channel.id).toMatch(/^!members-/);
  // A direct chat has no name or picture of its own to change, so even those in it lack this
  // capability.
  expect(channel.own_capabilities).not.toContain('update-channel');
});

test('a chat that is named by its people alone is that of exactly these, also once others were added to it', async () => {
  const { server, ann, ben, cleo, startChat, watch } = await startFamily();
  const dan = await server.admit('Dan');
  const first = await startChat([ann, ben, cleo]);
  await server.call(ann, 'addMembers', { cid: first, user_ids: [dan.id] });
  // The first chat now has Dan in it, so it no longer fits these three, and a new one must be
  // made. Asking again in another order has to find that new one.
  const second = await startChat([ann, ben, cleo]);
  expect((await watch(ann, second)).channel.members).toHaveLength(3);
  expect(await startChat([cleo, ben, ann])).toBe(second);

  // With Ann gone the second chat holds two people, so naming all three fits neither of the
  // existing chats.
  await server.call(ann, 'removeMembers', { cid: second, user_ids: [ann.id] });
  await expect(startChat([ann, ben, cleo])).resolves.not.toBe(second);
});

test('who left a direct chat is back when either opens it or writes, unless the other is blocked', async () => {
  const { server, ann, ben, startChat, watch, say, texts } = await startFamily();
  const cid = await startChat([ann, ben]);
  const leave = () => server.call(ben, 'removeMembers', { cid, user_ids: [ben.id] });
  const count = async () => (await watch(ann, cid)).channel.members.length;

  // These are functions and not promises, since each has to run after Ben has left again: opened
  // by himself, opened by Ann, and written to by Ann.
  for (const open of [() => startChat([ben, ann]), () => startChat([ann, ben]), () => say(ann, 'Hi', cid)]) {
    await leave();
    // To someone who left, the chat looks as if it did not exist, while Ann still sees it with
    // herself as its one member.
    await expect(watch(ben, cid)).rejects.toMatchObject({ status: 404 });
    expect(await count()).toBe(1);
    await open();
    expect(await count()).toBe(2);
  }
  expect(await texts(ben, cid)).toEqual(['Hi']);

  // Ben has blocked Ann, so her opening the chat must no longer bring him back, and she stays
  // alone in it.
  await server.call(ben, 'setBlocked', { user_id: ann.id, blocked: true });
  await leave();
  await startChat([ann, ben]);
  expect(await count()).toBe(1);
});

test('nobody can write any more to a person who was removed, and open apps learn of it', async () => {
  const { server, ann, ben, cleo, cid: group, startChat, say } = await startFamily();
  // Ben is still in the first chat when he is removed but has already left the second. Both must
  // close, although only one still counts him as a member.
  const [direct, left] = [await startChat([ann, ben]), await startChat([cleo, ben])];
  const { id: message_id } = await say(ben, 'Hello', direct);
  const mine = await say(ann, 'Hi', direct);
  await server.call(ben, 'removeMembers', { cid: left, user_ids: [ben.id] });
  const [anns, cleos] = [await connect(server, ann), await connect(server, cleo)];
  await server.remove(ben);

  // What remains allows reading and tidying up one's own messages, but neither writing nor
  // reacting.
  const own_capabilities = ['delete-own-message', 'query-poll-votes', 'read-events'];
  for (const [socket, cid] of [
    [anns, direct],
    [cleos, left],
  ] as const) {
    const change = (await socket.drain()).events.find(({ type }) => type === 'channel.updated');
    expect(change).toMatchObject({ channel: { cid, own_capabilities } });
  }
  for (const attempt of [
    say(ann, 'Are you there?', direct),
    say(cleo, 'Come back', left),
    server.call(ann, 'addReaction', { message_id, type: 'love', enforce_unique: true }),
    server.call(ann, 'updateMessage', { message_id: mine.id, content: { text: 'Ho' } }),
  ]) {
    await expect(attempt).rejects.toMatchObject({
      status: 403,
      message: 'That person is no longer in Vinto.',
    });
  }
  // Matches the capability to delete one's own messages, which outlasts the other person. The
  // group goes on as before, since it does not depend on Ben.
  await server.call(ann, 'deleteMessage', { message_id: mine.id, mode: 'hard' });
  await say(ann, 'Ben has gone', group);
});

test('who comes back has read what they had read before they left, and the others see it', async () => {
  const { server, ann, ben, cid: group, startChat, say, watch } = await startFamily();
  const direct = await startChat([ann, ben]);
  // A direct chat is rejoined by opening it, a group by being added again. The read position must
  // survive either way.
  const back = {
    [direct]: () => startChat([ann, ben]),
    [group]: () => server.call(ann, 'addMembers', { cid: group, user_ids: [ben.id] }),
  };
  for (const [cid, bringBack] of Object.entries(back)) {
    // One message is read and the next is not, so after the return exactly one is unread. Counting
    // from the return would give 0, and forgetting the position would count the read one too.
    const { id: last_read_message_id } = await say(ann, 'Read', cid);
    await server.call(ben, 'markRead', { cid });
    await say(ann, 'Not read', cid);
    await server.call(ben, 'removeMembers', { cid, user_ids: [ben.id] });
    await bringBack();
    const readOfBen = async (by: typeof ann) =>
      (await watch(by, cid)).reads.find(({ user_id }) => user_id === ben.id);
    expect(await readOfBen(ben)).toMatchObject({ last_read_message_id, unread_messages: 1 });
    // Ann is checked for the position alone, the part of Ben's reading that the others need.
    expect(await readOfBen(ann)).toMatchObject({ last_read_message_id });
  }
});

test('members stand in order of joining, and one who is removed hears only that', async () => {
  const { server, ann, ben, cleo, cid, say, watch } = await startFamily();
  const removed = await connect(server, ben);
  await server.call(cleo, 'removeMembers', { cid, user_ids: [ben.id] });
  await say(ann, 'Without Ben');
  // The list has to match in length too, so this also shows that the message sent after the
  // removal did not reach Ben's open socket.
  expect((await removed.drain()).events).toMatchObject([{ type: 'channel.removed', cid }]);
  // Ann is already a member and keeps her place. Ben is named twice but joins once, and now stands
  // last because he joined last.
  await server.call(cleo, 'addMembers', { cid, user_ids: [ben.id, ann.id, ben.id] });
  expect((await watch(ben)).channel.members.map(({ user_id }) => user_id)).toEqual([ann.id, cleo.id, ben.id]);
});

test('who leaves a muted group loses the mute, and the last one takes the group and its files along', async () => {
  const { server, ann, ben, cleo, cid, say } = await startFamily();
  const image_url = await server.upload(ann);
  await say(ann, { attachments: [{ type: 'image', image_url }] });
  await server.call(ben, 'updateMembership', { cid, muted: true });
  const bens = await connect(server, ben);
  // Ben takes Cleo out along with himself, which leaves Ann as the only member. The file must stay
  // for as long as she is there.
  await server.call(ben, 'removeMembers', { cid, user_ids: [ben.id, cleo.id] });
  expect((await bens.drain()).events.at(-1)).toMatchObject({ relations: { muted_cids: [] } });
  expect((await fetch(server.url + image_url)).status).toBe(200);

  await server.call(ann, 'removeMembers', { cid, user_ids: [ann.id] });
  // The union is empty only if both tables are, so no message may be left behind without its chat.
  expect(server.server!.context.db.column('SELECT cid FROM channels UNION SELECT cid FROM messages')).toEqual(
    [],
  );
  expect((await fetch(server.url + image_url)).status).toBe(404);
});

test('name and picture are set and taken away one by one', async () => {
  const { server, ben, cid, watch } = await startFamily();
  await server.call(ben, 'updateChannel', { cid, name: ' Us ' });
  const picture = await server.upload(ben);
  await server.call(ben, 'updateChannel', { cid, image: picture });
  expect((await watch(ben)).channel).toMatchObject({ name: 'Us', image: picture });
  // An empty name takes the name away, whereas a field that is left out stays as it was. That is
  // why the picture is still there afterwards.
  await server.call(ben, 'updateChannel', { cid, name: '' });
  const { name, image } = (await watch(ben)).channel;
  expect([name, image]).toEqual([undefined, picture]);
});

test('pins, mutes and drafts reach the own other phone and nobody else', async () => {
  const { server, ann, ben, cid, watch } = await startFamily();
  // The tablet is a second sign-in of Ben's and should see his settings. Ann's socket is there to
  // show that she hears nothing of them.
  const [tablet, other] = [await server.secondPhone(ben), await connect(server, ann)];
  await server.call(ben, 'updateMembership', { cid, pinned: true, muted: true, archived: true });
  // Takes back one of the three settings; the pin and the mute must not be touched by it.
  await server.call(ben, 'updateMembership', { cid, archived: false });
  await server.call(ben, 'saveDraft', { cid, message: { text: 'Dear' } });
  expect((await other.drain()).events).toEqual([]);
  expect((await watch(ann)).draft).toBeUndefined();

  const { membership, draft } = await watch(tablet);
  // Comparing the keys shows that `archived_at` is gone altogether and not merely empty.
  expect(Object.keys(membership)).toEqual(['cid', 'pinned_at', 'muted_at', 'version']);
  expect(draft?.message).toEqual({ text: 'Dear' });
  expect((await connect(server, tablet)).welcome.relations.muted_cids).toEqual([cid]);
});

test('the list pages by the newest message, and a deleted chat goes with its messages', async () => {
  const { server, ann, ben, cid, startChat, say, texts } = await startFamily();
  const [second, third] = [await startChat([ann, ben], 'second'), await startChat([ann, ben], 'third')];
  // Lifts the oldest chat to the top. The others have no messages and follow with the newest
  // first, so pages of two give family and third, then second.
  await say(ben, 'Up');
  const first = await server.call(ben, 'queryChannels', { limit: 2, message_limit: 1 });
  const rest = await server.call(ben, 'queryChannels', { limit: 2, message_limit: 1, next: first.next });
  expect([...first.channels, ...rest.channels].map(({ channel }) => channel.cid)).toEqual([
    cid,
    third,
    second,
  ]);
  // No cursor is given once the list has come to its end, which is how a client knows to stop.
  expect(rest.next).toBeUndefined();

  await server.call(ann, 'deleteChannel', { cid });
  // The chat begun again under the same name must not show the messages of the deleted one.
  expect(await texts(ben, await startChat([ben, ann], 'family'))).toEqual([]);
});

test('whoever begins a full chat anew waits for it, and the others do not', async () => {
  const { server, ann, ben, cid, say, texts, startChat } = await startFamily();
  const other = await startChat([ben], 'other');
  // Enough messages that clearing them away takes noticeably longer than sending a single one, on
  // which the order of the endings below depends.
  await Promise.all(Array.from({ length: 1500 }, () => say(ann, 'Hello')));
  await server.call(ann, 'deleteChannel', { cid });
  const ended: string[] = [];
  // Both start at once. The new beginning has to wait until the old messages are gone, while a
  // message to another chat must get through in the meantime.
  await Promise.all([
    startChat([ann, ben], 'family').then(() => ended.push('begun')),
    say(ben, 'Hello', other).then(() => ended.push('said')),
  ]);
  expect([ended, await texts(ben)]).toEqual([['said', 'begun'], []]);
});

test('the list of chats asks the database nothing more for more messages', async () => {
  // Ways of reading through the database object; counting their calls shows whether something is
  // asked once per message.
  const { server, ann, ben, say } = await startFamily();
  const { db } = server.server!.context;
  const spies = (['get', 'all', 'column', 'each'] as const).map((method) => vi.spyOn(db, method));
  async function countStatements() {
    // Drops the calls made by sending messages in between, so that only the listing is counted.
    for (const spy of spies) spy.mockClear();
    await server.call(ben, 'queryChannels', { limit: 10, message_limit: 25 });
    return spies.flatMap((spy) => spy.mock.calls).length;
  }
  await say(ann, 'Hello');
  // Checks the token, which is then remembered.
  await countStatements();
  const withOne = await countStatements();
  // Makes eleven messages, still below the limit of 25, so the list has to load all of them and
  // yet ask no more often than for one.
  for (let more = 0; more < 10; more++) await say(ann, 'Hello');
  expect(await countStatements()).toBe(withOne);
});

test('no statement of sending, opening, reading or catching up walks a whole history', async () => {
  const { server, ann, ben, cid, say, watch, pass } = await startFamily();
  const { db } = server.server!.context;
  const { cursor } = await connect(server, ben);
  // Set up after the first connection, so that what is recorded comes from the actions below.
  const spies = (['get', 'all', 'column', 'run'] as const).map((method) => vi.spyOn(db, method));
  const { id } = await say(ann, 'Hello');
  await say(ann, { text: 'Reply', parent_id: id, quoted_message_id: id });
  await watch(ben);
  await server.call(ben, 'queryChannels', { limit: 10, message_limit: 10 });
  await server.call(ann, 'queryThreads', { limit: 10, message_limit: 10 });
  await server.call(ben, 'queryMessages', { cid, limit: 10, anchor: { first_unread: true } });
  await server.call(ben, 'markRead', { cid });
  await server.call(ann, 'deleteMessage', { message_id: id, mode: 'hard' });
  // Connecting with the cursor taken before the messages makes the server catch up on what changed
  // since.
  await connect(server, ben, cursor);
  await pass(1);

  // Gathers the recorded statements into a list of its own first, so the plans asked for below,
  // which pass through the same spied method, are not added to it.
  const reading = spies.flatMap((spy) => spy.mock.calls).filter(([sql]) => /\bmessages\b/.test(sql));
  const steps = reading.flatMap(([sql, ...values]) =>
    db.all<{ detail: string }>(`EXPLAIN QUERY PLAN ${sql}`, ...values).map(({ detail }) => detail),
  );
  // Guards against an empty pass: if the spies caught nothing, the check below would succeed
  // without having looked at any plan.
  expect(steps.length).toBeGreaterThan(20);
  // SCAN means walking the whole table or index. The second pattern catches an index by version
  // that is narrowed by chat alone, which still walks that chat's whole history; narrowed by
  // version as well, the plan has more inside the brackets and does not match.
  expect(steps.filter((step) => /^SCAN (messages|m|p)\b|by_version \(cid=\?\)/.test(step))).toEqual([]);
});
