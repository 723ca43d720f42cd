/*
 * Checks message search through the server: how words match, whose chats are searched, how pages
 * join, and that deleted or aged messages stay hidden. Some tests reach below the operations,
 * changing a row directly, making a write fail or reading the index itself, because the database
 * check on each result would otherwise hide what the index still holds. People and members are
 * searched by name at the end.
 */
import type { MessageSearch } from '../../../clients/protocol';
import type { TestPerson } from '../../testing';
import { type Family, startFamily } from '../../testing/family';
import { Journal } from '../Journal';
import { MessageIndex } from './MessageIndex';

const search = ({ server }: Family, person: TestPerson, conditions: Partial<MessageSearch> = {}) =>
  server.call(person, 'searchMessages', { limit: 25, ...conditions });

const found = async (...args: Parameters<typeof search>) =>
  (await search(...args)).messages.map(({ text }) => text);

test('any text is a query, and neither letter case nor accents matter', async () => {
  const family = await startFamily();
  const texts = ['Große Straße', 'ΟΔΟΣ Привет', '100% "sure" *', 'NEAR the Café ❤️', 'İstanbul 東京', 'a_b'];
  for (const text of texts) await family.say(family.ann, text);
  // The numbers are the places in `texts` of the messages expected, newest first. Each word of a
  // query must occur somewhere, in any order and even inside a word: 'a e' finds 3 and 0, which
  // have both letters, but not 5, which has no e. 'OR' is a word like others, and 'text', a field
  // name in the stored body, finds nothing.
  const cases: [query: string, ...at: number[]][] = [
    ['STRASSE gro', 0],
    ['οδοσ пРИВ', 1],
    ['%', 2],
    ['"', 2],
    ['*', 2],
    ['near cafe', 3],
    ['❤', 3],
    ['istanbul', 4],
    ['京', 4],
    ['_', 5],
    ['Straße OR Café'],
    ['a e', 3, 0],
    ["'; --\u0000\ud800"],
    ['x'.repeat(20_000)],
    ['text'],
    [' ', 5, 4, 3, 2, 1, 0],
  ];
  for (const [text, ...at] of cases) {
    // The label is cut because one of the queries has 20,000 letters.
    expect(await found(family, family.ben, { text }), text.slice(0, 20)).toEqual(at.map((i) => texts[i]));
  }
});

test("only the asker's chats are searched, whatever the conditions name", async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, cid, say, startChat } = family;
  await say(ann, 'For all');
  await say(ann, 'For Ben', await startChat([ann, ben]));
  expect(await found(family, ben)).toEqual(['For Ben', 'For all']);
  expect(await found(family, ben, { cids: [cid, cid] })).toEqual(['For all']);
  expect(await found(family, ben, { member_ids: [cleo.id] })).toEqual(['For all']);
  // Ann is also in the direct chat with Ben, but naming her must not open that chat to Cleo.
  expect(await found(family, cleo, { member_ids: [ann.id] })).toEqual(['For all']);
  await server.call(cleo, 'removeMembers', { cid, user_ids: [cleo.id] });
  expect(await found(family, cleo)).toEqual([]);
});

test('files, pictures and pins are found in pages, also after a restart', async () => {
  const family = await startFamily();
  const { server, ann, say } = family;
  const url = 'https://a.example/';
  // Its picture belongs to a link preview, as `og_scrape_url` tells, so the searches for images
  // below must not find it.
  await say(ann, { text: 'link', attachments: [{ type: 'image', og_scrape_url: url }] });
  const first = await say(ann, { text: 'both', attachments: [{ type: 'file' }, { type: 'image' }] });
  await say(ann, { text: 'reply', parent_id: first.id, attachments: [{ type: 'video' }] });
  const last = await say(ann, { text: 'photo', attachments: [{ type: 'image' }] });
  for (const { id } of [first, last]) await server.call(ann, 'setPinned', { message_id: id, pinned: true });
  await server.call(ann, 'setPinned', { message_id: last.id, pinned: false });

  // The first round sees entries noted while writing, the second those loaded from the database
  // after the restart. Both must give the same answers.
  for (const _ of ['as written', 'as read at the start']) {
    const media = { attachment_types: ['image', 'video'], limit: 2 };
    const { next } = await search(family, ann, media);
    expect(await found(family, ann, media)).toEqual(['photo', 'reply']);
    expect(await search(family, ann, { ...media, next })).toEqual({
      messages: [expect.objectContaining({ text: 'both' })],
    });
    expect(await found(family, ann, { ...media, oldest_first: true })).toEqual(['both', 'reply']);
    // `next` is the position of 'reply', the last on the first page. Going the other way from
    // there leaves only 'photo', so the cursor itself does not depend on the direction.
    expect(await found(family, ann, { ...media, next, oldest_first: true })).toEqual(['photo']);
    expect(await found(family, ann, { pinned: true })).toEqual(['both']);
    expect(await found(family, ann, { pinned: true, text: 'photo' })).toEqual([]);
    await server.restart();
  }
});

test('what was edited away, deleted or has aged is not found', async () => {
  const family = await startFamily();
  const { server, ann, ben, say, pass } = family;
  const sent = async () => (await say(ann, 'Secret')).id;
  await server.call(ann, 'updateMessage', { message_id: await sent(), content: { text: 'Open' } });
  // Each mode gets a message of its own. The one deleted 'for_me' is gone for Ann alone, so Ben
  // still finds exactly one 'Secret'.
  for (const mode of ['soft', 'hard', 'for_me'] as const)
    await server.call(ann, 'deleteMessage', { message_id: await sent(), mode });
  expect(await found(family, ann)).toEqual(['Open']);
  expect(await found(family, ben, { text: 'secret' })).toEqual(['Secret']);

  const { db, clock } = server.server!.context;
  // Written past the index, which still holds the entry. So the first check shows that the
  // database condition hides an aged message even before a sweep, and the second that it stays
  // hidden after time has passed.
  await db.write(() => db.run("UPDATE messages SET expires_at = ? WHERE body LIKE '%Secret%'", clock.now()));
  expect(await found(family, ben)).toEqual(['Open']);
  await pass(1);
  expect(await found(family, ben)).toEqual(['Open']);
});

test('a write that is rolled back changes nothing of what is found', async () => {
  const family = await startFamily();
  const { server, ann, say } = family;
  const { id: message_id } = await say(ann, 'Stays');
  // Set on the prototype, so that it also reaches the journal the running server already has.
  const publish = vi.spyOn(Journal.prototype, 'publish').mockImplementation(() => {
    throw new Error('The disk failed.');
  });
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => {
    for (const spy of [publish, logged]) spy.mockRestore();
  });
  // Each fails after it has told the index.
  const writes = await Promise.allSettled([
    say(ann, 'Never'),
    server.call(ann, 'updateMessage', { message_id, content: { text: 'Never' } }),
    server.call(ann, 'deleteMessage', { message_id, mode: 'soft' }),
    server.call(ann, 'deleteMessage', { message_id, mode: 'hard' }),
  ]);
  expect(writes.map(({ status }) => status)).toEqual(Array(4).fill('rejected'));
  // Four calls show that each write got as far as publishing and did not fail earlier for another
  // reason.
  expect(publish).toHaveBeenCalledTimes(4);
  publish.mockRestore();
  // A write that succeeds runs what waits for its commit. Had the failed ones left their index
  // changes waiting, these would take effect now and the searches below would show it.
  await say(ann, 'Later');
  expect(await found(family, ann, { text: 'never' })).toEqual([]);
  expect(await found(family, ann, { text: 'stays' })).toEqual(['Stays']);
});

test('the index keeps nothing of a message that is gone', async () => {
  const load = vi.spyOn(MessageIndex.prototype, 'load');
  onTestFinished(() => load.mockRestore());
  const { server, ann, ben, cleo, cid, say, startChat, pass } = await startFamily();
  // The spy lets the real `load` run and records its `this`, which is the index the server uses.
  const index = load.mock.contexts[0] as MessageIndex;
  const direct = await startChat([ann, ben]);
  await say(ann, 'Goes with its chat', direct);
  await server.call(ann, 'deleteChannel', { cid: direct });
  const parent = await say(ann, 'Goes with its thread');
  await say(ben, { text: 'Reply', parent_id: parent.id });
  await server.call(ann, 'deleteMessage', { message_id: parent.id, mode: 'hard' });
  await server.call(ann, 'deleteMessage', { message_id: (await say(ann, 'Blanked')).id, mode: 'soft' });
  const { position } = await say(ann, 'Ages');
  // Asks the index directly, with a test that everything passes and no end of time. Through the
  // operation, the database would hide leftover entries and the test would prove nothing.
  const indexed = () =>
    [cid, direct].flatMap((chat) => index.find(chat, () => true, { limit: 99 }, Infinity).positions);
  // The deleted chat, the thread with its reply and the blanked message have all left the index;
  // only 'Ages' remains, until its time is up.
  expect(indexed()).toEqual([position]);
  for (const reader of [ben, cleo]) await server.call(reader, 'markRead', { cid });
  await pass(13);
  expect(indexed()).toEqual([]);
});

test('people and members are found by name', async () => {
  const { server, ann, cid } = await startFamily();
  // Admitted to the server but not a member of the group, so 'ben' finds this person among the
  // users and not among the members.
  await server.admit('Émile Benoît');
  const names = async (answer: Promise<{ users: { name: string }[] }>) =>
    (await answer).users.map(({ name }) => name);
  expect(await names(server.call(ann, 'queryUsers', { name: 'BEN', limit: 9 }))).toEqual([
    'Ben',
    'Émile Benoît',
  ]);
  expect(await names(server.call(ann, 'queryMembers', { cid, name: 'ben', limit: 9 }))).toEqual(['Ben']);
  // Backwards the members are Cleo, Ben and Ann. The offset is applied after sorting and skips
  // Cleo.
  const lastTwo = { cid, descending: true, limit: 9, offset: 1 };
  expect(await names(server.call(ann, 'queryMembers', lastTwo))).toEqual(['Ben', 'Ann']);
});
