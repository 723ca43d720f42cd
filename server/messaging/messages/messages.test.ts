import { readFileSync } from 'node:fs';
import type { PageAnchor } from '../../../clients/protocol';
import { HOUR, SECOND } from '../../core/clock';
import { connect } from '../../testing';
import { startFamily } from '../../testing/family';
import { ANSWER_LENGTH } from '../paging';
import { countUnread, type ReadRow } from '../reads/records';
import { MAX_STORED_BYTES } from '../storedBytes';

test('a message reaches the members and nobody else, and a second try stores nothing', async () => {
  const { server, ann, ben, cid, texts } = await startFamily();
  const [member, stranger] = [await connect(server, ben), await connect(server, await server.admit('Dan'))];
  const request = { cid, id: 'm1', content: { text: 'Hello' } };
  const [first, second] = await Promise.all([1, 2].map(() => server.call(ann, 'sendMessage', request)));

  expect(second).toEqual({ message: first!.message, events: [] });
  expect((await member.drain()).events.filter(({ type }) => type === 'message.new')).toEqual(first!.events);
  expect((await stranger.drain()).events).toEqual([]);
  expect(await texts(ben)).toEqual(['Hello']);
  await expect(server.call(ben, 'sendMessage', request)).rejects.toMatchObject({ status: 409 });

  await server.call(ann, 'deleteMessage', { message_id: 'm1', mode: 'hard' });
  await expect(server.call(ann, 'sendMessage', request)).rejects.toMatchObject({ status: 410 });
});

test('times rise with the order of messages, even when the clock is set back', async () => {
  const { ann, say, clock } = await startFamily();
  const burst = await Promise.all(['a', 'b', 'c'].map((text) => say(ann, text)));
  await clock.advance(-60_000);
  const times = [...burst, await say(ann, 'd')].map((message) => message.created_at);
  expect(times).toEqual([...new Set(times)].sort((a, b) => a - b));
});

test('pages have no gaps and say where there is more', async () => {
  const { server, ann, ben, cid, say } = await startFamily();
  const sent = await Promise.all([...'abcdefg'].map((text) => say(ann, text)));
  await say(ann, { text: 'only in the thread', parent_id: sent[5]!.id });
  await server.call(ben, 'markRead', { cid, message_id: sent[1]!.id });
  const cases: [PageAnchor | undefined, string][] = [
    [undefined, '…efg'],
    [{ before: sent[4]!.position }, '…bcd…'],
    [{ before: sent[3]!.position }, 'abc…'],
    [{ after: sent[3]!.position }, '…efg'],
    [{ after: sent[0]!.position }, '…bcd…'],
    [{ around: sent[3]!.id }, '…cde…'],
    [{ around: sent[0]!.id }, 'ab…'],
    [{ first_unread: true }, '…bcd…'],
  ];
  for (const [anchor, expected] of cases) {
    const page = await server.call(ben, 'queryMessages', { cid, limit: 3, anchor });
    const texts = page.messages.map((message) => message.text).join('');
    expect(`${page.has_older ? '…' : ''}${texts}${page.has_newer ? '…' : ''}`).toBe(expected);
  }
});

test.each(['soft', 'hard'] as const)('a %s deletion leaves its words nowhere', async (mode) => {
  const { server, ann, ben, cid, say, watch, pass } = await startFamily();
  const secret = await say(ann, `${'padding '.repeat(600)} swordfish`);
  const answer = await say(ben, { text: 'Really?', quoted_message_id: secret.id });
  await server.call(ben, 'saveDraft', { cid, message: { text: 'Hm', quoted_message_id: secret.id } });
  expect(answer.quoted_message?.text).toBe(secret.text);

  const listener = await connect(server, ben);
  await server.call(ann, 'deleteMessage', { message_id: secret.id, mode });
  const { events } = await listener.drain();
  expect(events).toContainEqual(
    expect.objectContaining({ message: expect.objectContaining({ id: answer.id }) }),
  );
  expect(events).toContainEqual(expect.objectContaining({ type: 'draft.updated' }));
  expect(JSON.stringify([events, await watch(ben)])).not.toContain('swordfish');

  await pass(0);
  for (const ending of ['', '-wal'])
    expect(readFileSync(server.databaseFile + ending).includes('swordfish')).toBe(false);
});

test('a deleted message takes no edit, reaction or reminder', async () => {
  const { server, ann, say } = await startFamily();
  const { id: message_id } = await say(ann, 'Oops');
  await server.call(ann, 'deleteMessage', { message_id, mode: 'soft' });
  for (const late of [
    () => server.call(ann, 'updateMessage', { message_id, content: { text: 'Back' } }),
    () => server.call(ann, 'addReaction', { message_id, type: 'like', enforce_unique: false }),
    () => server.call(ann, 'setReminder', { message_id }),
  ]) {
    await expect(late()).rejects.toThrow('was deleted');
  }
});

test('deleting for oneself changes nothing for the others', async () => {
  const { server, ann, ben, say, watch, texts, unread } = await startFamily();
  const { id, version } = await say(ann, 'Hello');
  const author = await connect(server, ann);
  await server.call(ben, 'deleteMessage', { message_id: id, mode: 'for_me' });

  const [own] = (await watch(ben)).page.messages;
  expect(own).toMatchObject({ type: 'deleted', deleted_for_me: true });
  expect(own!.version).toBeGreaterThan(version);
  expect([await texts(ben), await unread(ben)]).toEqual([[undefined], 0]);
  expect([await texts(ann), (await author.drain()).events]).toEqual([['Hello'], []]);
});

test('a message of another chat cannot be read by quoting it', async () => {
  const { server, ann, ben, cleo, cid, say, startChat } = await startFamily();
  const { id } = await say(ann, 'between us', await startChat([ann, ben]));
  const content = { text: 'Look', quoted_message_id: id };
  const sent = await say(cleo, content);
  const answers = [
    await server.call(cleo, 'updateMessage', { message_id: sent.id, content }),
    await server.call(cleo, 'saveDraft', { cid, message: content }),
    await server.call(cleo, 'getMessages', { cid, ids: [id] }),
  ];
  expect(JSON.stringify([sent, answers])).not.toContain('between us');
});

test('an edit replaces what the author wrote and keeps reactions and pin', async () => {
  const { server, ann, ben, say, watch } = await startFamily();
  const { id: message_id } = await say(ann, { text: 'Hi @Ben', mentioned_user_ids: [ben.id, 'nobody'] });
  expect((await watch(ben)).page.messages[0]!.mentioned_user_ids).toEqual([ben.id]);
  await server.call(ben, 'addReaction', { message_id, type: 'like', enforce_unique: true });
  await server.call(ben, 'setPinned', { message_id, pinned: true });
  await server.call(ann, 'updateMessage', { message_id, content: { text: 'Hi all' } });

  const [edited] = (await watch(ben)).page.messages;
  expect(edited).toMatchObject({ text: 'Hi all', pinned_by_id: ben.id, reactions: [{ type: 'like' }] });
  expect(edited!.message_text_updated_at).toBeDefined();
  expect(edited!.mentioned_user_ids).toBeUndefined();
});

test('an edit that waited on one phone replaces no later one of another', async () => {
  const { server, ann, ben, say, texts } = await startFamily();
  const { id: message_id } = await say(ann, 'At six');
  const edit = (text: string, age?: number) =>
    server.call(ann, 'updateMessage', { message_id, content: { text }, age });
  await edit('At seven', HOUR);
  expect(await texts(ben)).toEqual(['At seven']);
  await edit('At eight');
  expect((await edit('At nine', HOUR)).events).toEqual([]);
  expect(await texts(ben)).toEqual(['At eight']);
  // It was written last, and only its way was longer.
  await edit('At ten', SECOND);
  expect(await texts(ben)).toEqual(['At ten']);
});

test('a unique reaction replaces only the own ones, and reactions page newest first', async () => {
  const { server, ann, ben, say } = await startFamily();
  const { id: message_id } = await say(ann, 'Hello');
  await server.call(ann, 'addReaction', { message_id, type: 'like', enforce_unique: false });
  await server.call(ben, 'addReaction', { message_id, type: 'like', enforce_unique: false });
  const { events } = await server.call(ben, 'addReaction', {
    message_id,
    type: 'love',
    enforce_unique: true,
  });
  expect(events.map(({ type }) => type)).toEqual(['reaction.deleted', 'reaction.new']);

  const first = await server.call(ann, 'queryReactions', { message_id, limit: 1 });
  const second = await server.call(ann, 'queryReactions', { message_id, limit: 1, next: first.next });
  expect(first.reactions).toMatchObject([{ type: 'love', user_id: ben.id }]);
  expect(second).toEqual({ reactions: [expect.objectContaining({ type: 'like', user_id: ann.id })] });
});

test('the unread count follows sending, reading, marking unread and deleting', async () => {
  const { server, ann, ben, cid, say, unread } = await startFamily();
  const [a, b, c] = await Promise.all([...'abc'].map((text) => say(ann, text)));
  await say(ben, 'own');
  expect([await unread(ann), await unread(ben)]).toEqual([1, 3]);
  await server.call(ben, 'markRead', { cid, message_id: b!.id });
  await server.call(ben, 'markRead', { cid, message_id: a!.id });
  expect(await unread(ben)).toBe(1);
  await server.call(ben, 'markUnread', { cid, message_id: a!.id });
  expect(await unread(ben)).toBe(3);
  const listener = await connect(server, ben);
  await server.call(ann, 'deleteMessage', { message_id: c!.id, mode: 'soft' });
  expect((await listener.drain()).events.at(-1)).toMatchObject({ read: { unread_messages: 2 } });

  await Promise.all(Array.from({ length: 97 }, () => say(ann, 'more')));
  await server.call(ben, 'markUnread', { cid, message_id: b!.id });
  await expect(server.call(ben, 'markUnread', { cid, message_id: a!.id })).rejects.toThrow('newest 100');
});

test('each deletion leaves every count as counting anew would have it', async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, cid, say } = family;
  const { id: parent_id } = await say(ann, 'Dinner?');
  const said = [await say(ben, 'Read'), await say(ann, 'Hidden'), await say(ben, 'Unread')];
  for (const person of [ben, cleo, ann])
    said.push(await say(person, { text: 'Yes', parent_id, show_in_channel: person !== ann }));
  await server.call(cleo, 'markRead', { cid, message_id: said[0]!.id });
  const forgetting = [
    [cleo, said[1], 'for_me'],
    [cleo, said[1], 'for_me'],
    [ann, said[1], 'soft'],
    [ann, said[1], 'hard'],
    [ben, said[0], 'soft'],
    [ben, said[3], 'soft'],
    [ben, said[2], 'hard'],
    [ann, said[5], 'hard'],
    [ann, { id: parent_id }, 'hard'],
  ] as const;
  const { db } = server.server!.context;
  for (const [person, message, mode] of forgetting) {
    await server.call(person, 'deleteMessage', { message_id: message!.id, mode });
    const counts = db
      .all<ReadRow>('SELECT * FROM reads')
      .map((row) => [row.unread, countUnread({ db }, row, row.user_id, row.position)]);
    expect(counts.length).toBeGreaterThan(2);
    for (const [stored, counted] of counts) expect(stored, `after ${mode}`).toBe(counted);
  }
});

test('reading takes away an unread mark that was set on an own message', async () => {
  const { server, ann, cid, say, watch } = await startFamily();
  const { id: message_id } = await say(ann, 'For later');
  const mark = async () =>
    (await watch(ann)).reads.find(({ user_id }) => user_id === ann.id)?.first_unread_message_id;
  await server.call(ann, 'markUnread', { cid, message_id });
  expect(await mark()).toBe(message_id);
  await server.call(ann, 'markRead', { cid });
  expect(await mark()).toBeFalsy();
});

test('a thread hangs neither on a reply nor on a message of another chat', async () => {
  const { ann, ben, say, startChat } = await startFamily();
  const reply = await say(ben, { text: 'Yes', parent_id: (await say(ann, 'Dinner?')).id });
  await expect(say(ann, { text: 'Good', parent_id: reply.id })).rejects.toThrow('thread of its own');
  const elsewhere = await say(ben, 'Between us', await startChat([ann, ben]));
  await expect(say(ann, { text: 'Look', parent_id: elsewhere.id })).rejects.toMatchObject({ status: 404 });
});

test('replies count in their thread, and in the channel only when also sent there', async () => {
  const { server, ann, ben, cleo, cid, say, texts, unread } = await startFamily();
  const { id: parent_id } = await say(ann, 'Dinner?');
  await say(ben, { text: 'Yes', parent_id });
  await say(ben, { text: 'At six', parent_id, show_in_channel: true });
  const threadsOf = async (person: typeof ann) =>
    (await server.call(person, 'queryThreads', { limit: 10, message_limit: 10 })).threads;

  expect([await texts(ann), await unread(ann)]).toEqual([['Dinner?', 'At six'], 1]);
  expect(await threadsOf(ann)).toMatchObject([
    {
      parent: { reply_count: 2, thread_participant_ids: [ben.id] },
      read: { unread_messages: 2 },
      page: { messages: [{ text: 'Yes' }, { text: 'At six' }] },
    },
  ]);
  await server.call(ann, 'markRead', { cid, parent_id });
  await server.call(cleo, 'markRead', { cid, parent_id });
  expect(await threadsOf(ann)).toMatchObject([{ read: { unread_messages: 0 } }]);
  expect(await threadsOf(cleo)).toEqual([]);
});

test('a command mutes for its sender, who alone hears of it', async () => {
  const { server, ann, ben, say, texts } = await startFamily();
  expect(await say(ann, '/mute @ben')).toMatchObject({ type: 'ephemeral', text: 'You muted Ben.' });
  expect((await connect(server, ann)).welcome.relations.muted_ids).toEqual([ben.id]);
  await say(ann, { text: '/unmute @B', mentioned_user_ids: [ben.id] });
  expect((await connect(server, ann)).welcome.relations.muted_ids).toEqual([]);
  await expect(say(ann, '/mute @Nobody')).rejects.toThrow('choose the person');
  const photo = { type: 'image', image_url: 'https://pictures.example/1.jpg' };
  await expect(say(ann, { text: '/mute @ben', attachments: [photo] })).rejects.toThrow('of its own');
  await say(ann, '/muted colours');
  expect(await texts(ben)).toEqual(['/muted colours']);
});

test('a reminder is set, moved, and goes with its message', async () => {
  const { server, ann, ben, say } = await startFamily();
  const { id: message_id, created_at } = await say(ann, 'Call me');
  const own = await connect(server, ben);
  await server.call(ben, 'setReminder', { message_id });
  await server.call(ben, 'setReminder', { message_id, remind_at: created_at });
  expect((await server.call(ben, 'queryReminders', { limit: 5 })).reminders).toMatchObject([
    { remind_at: created_at },
  ]);
  expect((await server.call(ann, 'queryReminders', { limit: 5 })).reminders).toEqual([]);
  await server.call(ann, 'deleteMessage', { message_id, mode: 'hard' });
  const types = (await own.drain()).events
    .map(({ type }) => type)
    .filter((type) => type.startsWith('reminder'));
  expect(types).toEqual(['reminder.created', 'reminder.updated', 'reminder.deleted']);
});

test('reminders page newest first', async () => {
  const { server, ann, say } = await startFamily();
  const ids = (await Promise.all([...'abc'].map((text) => say(ann, text)))).map(({ id }) => id);
  for (const message_id of ids) await server.call(ann, 'setReminder', { message_id });
  const first = await server.call(ann, 'queryReminders', { limit: 2 });
  const last = await server.call(ann, 'queryReminders', { limit: 2, next: first.next });
  expect([...first.reminders, ...last.reminders].map(({ message_id }) => message_id)).toEqual(ids.reverse());
  expect(last.next).toBeUndefined();
});

test('a recording counts as played by each listener once, and not by its speaker', async () => {
  const { server, ann, ben, cid, say } = await startFamily();
  const { id } = await say(ann, 'Listen');
  for (const person of [ann, ben, ben]) await server.call(person, 'markPlayed', { message_id: id });
  const { messages } = await server.call(ann, 'getMessages', { cid, ids: [id] });
  expect(messages[0]?.played_by).toMatchObject([{ user_id: ben.id }]);
});

const FULL = { text: 'x'.repeat(5000), attachments: Array(8).fill({ text: 'x'.repeat(5000) }) };

test('full messages come in short pages without gaps, and leave room for the other chats of a list', async () => {
  const { server, ann, ben, cid, say, startChat } = await startFamily();
  const { cursor } = await connect(server, ben);
  const other = await startChat([ann, ben]);
  const sent: string[] = [];
  while (sent.length < 40) sent.push((await say(ann, FULL)).id);
  await say(ann, 'Hello', other);

  const read: string[] = [];
  for (let before = Number.MAX_SAFE_INTEGER, hasOlder = true; hasOlder; ) {
    const page = await server.call(ben, 'queryMessages', { cid, limit: 300, anchor: { before } });
    expect(JSON.stringify(page).length).toBeLessThan(1.2 * ANSWER_LENGTH);
    read.unshift(...page.messages.map(({ id }) => id));
    [before, hasOlder] = [page.messages[0]!.position, page.has_older];
  }
  expect(read).toEqual(sent);
  const { channels } = await server.call(ben, 'queryChannels', { limit: 30, message_limit: 25 });
  expect(channels.map(({ page }) => page.messages.length)).toEqual([1, 2]);
  const { missed } = (await connect(server, ben, cursor)).welcome;
  expect(missed.filter((change) => 'message' in change || change.type === 'channel.reset')).toMatchObject([
    { type: 'channel.reset', cid },
    { message: { text: 'Hello' } },
  ]);
  await expect(say(ann, { ...FULL, attachments: Array(10).fill(FULL.attachments[0]) })).rejects.toThrow(
    'large',
  );
});

test('quotes follow the words of their message only, and a chat with too many of them is loaded anew', async () => {
  const { server, ann, ben, cid, say } = await startFamily();
  const { id: message_id } = await say(ann, FULL);
  const quote = () => say(ben, { text: 'This', quoted_message_id: message_id });
  const { id } = await quote();
  const listener = await connect(server, ben);
  async function heardOf(action: () => Promise<unknown>) {
    const known = listener.events.length;
    await action();
    return (await listener.drain()).events.slice(known);
  }
  const edit = (text: string) =>
    server.call(ann, 'updateMessage', { message_id, content: { ...FULL, text } });
  const react = { message_id, type: 'like', enforce_unique: true };
  expect(await heardOf(() => server.call(ann, 'addReaction', react))).toHaveLength(1);
  expect(await heardOf(() => edit('Edited'))).toMatchObject([
    { message: { id: message_id } },
    { message: { id, quoted_message: { text: 'Edited' } } },
  ]);

  for (let count = 0; count < 30; count++) await quote();
  const { cursor } = await connect(server, ben);
  const reset = { type: 'channel.reset', cid };
  expect(await heardOf(() => edit('Again'))).toMatchObject([{ message: { id: message_id } }, reset]);
  expect((await connect(server, ben, cursor)).welcome.missed).toContainEqual(reset);
});

test('one person can store only so much of any kind, and has it back once that is gone', async () => {
  const family = await startFamily();
  const { server, clock, ann, ben, cid, say, ask, startChat } = family;
  const { db } = server.server!.context;
  const bytesOf = ({ id }: typeof ann) =>
    db.column<number>('SELECT bytes FROM stored_bytes WHERE user_id = ?', id)[0] ?? 0;
  const { id: message_id } = await say(ann, 'Hello');
  const like = { message_id, type: 'like', enforce_unique: true };
  const storing: [typeof ann, () => Promise<unknown>][] = [
    [ann, () => ask(ann)],
    [
      ann,
      async () =>
        server.call(ann, 'deleteMessage', { message_id: (await say(ann, 'Oops')).id, mode: 'hard' }),
    ],
    [ann, async () => server.call(ann, 'deleteChannel', { cid: await startChat([ann, ben], 'brief') })],
    [ben, () => server.call(ben, 'addReaction', like)],
  ];
  for (const [person, store] of storing) {
    const before = bytesOf(person);
    await store();
    expect(bytesOf(person)).toBeGreaterThan(before);
  }

  const sql = 'UPDATE stored_bytes SET bytes = bytes + ?';
  await db.write(() => db.run(sql, MAX_STORED_BYTES));
  const edit = { message_id, content: { text: 'Hello, all of you' } };
  const tries = [
    say(ann, 'More'),
    ask(ann),
    server.call(ann, 'updateMessage', edit),
    startChat([ann], 'more'),
    server.call(ben, 'addReaction', { ...like, type: 'love' }),
  ];
  for (const result of await Promise.allSettled(tries))
    expect(result).toMatchObject({
      reason: { status: 403, message: expect.stringContaining('Delete some') },
    });
  await db.write(() => db.run(sql, -MAX_STORED_BYTES));

  await server.call(ben, 'deleteReaction', like);
  expect(bytesOf(ben)).toBe(0);
  await server.call(ann, 'deleteChannel', { cid });
  await clock.advance(31 * 24 * 3_600_000);
  expect(db.column('SELECT bytes FROM stored_bytes')).toEqual([0, 0]);
  expect(db.column('SELECT 1 FROM departures')).toEqual([]);
});
