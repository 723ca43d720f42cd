/*
 * Checks how long messages, files, names and leftover bytes survive, against a running server with
 * a small family of clients. Time is moved by `pass`, in hours, and the tests look just before and
 * just after each limit. Some look through the API, others straight into the database or its file.
 */
import { readFileSync } from 'node:fs';
import Sqlite from 'better-sqlite3';
import { connect, type TestPerson } from '../testing';
import { type Family, startFamily } from '../testing/family';
import { MAX_REMOVED_REPLIES } from './messages/store';

const hidden = async ({ server }: Family, person: TestPerson) =>
  (await server.api('hidden', person.session)).ids;

test('a message goes 12 hours after the last other member read it, and is listed for a day', async () => {
  const family = await startFamily();
  const { server, ann, ben, cleo, cid, say, texts, pass } = family;
  const { id } = await say(ann, 'Read');
  await say(ann, 'Unread');
  // Ben reads both messages. Cleo later reads up to the first, so the second still waits for her.
  await server.call(ben, 'markRead', { cid });
  await pass(20);
  await server.call(cleo, 'markRead', { cid, message_id: id });
  // This is 31.9 hours after Ben read but 11.9 after Cleo did, which shows that the last reader
  // starts the countdown.
  await pass(11.9);
  expect(await texts(ann)).toEqual(['Read', 'Unread']);

  const listener = await connect(server, ben);
  await pass(0.2);
  expect(await texts(ann)).toEqual(['Unread']);
  expect((await listener.drain()).events).toMatchObject([{ type: 'message.removed', message_ids: [id] }]);
  // Someone who joins after the removal never had the message, so there is nothing to hide.
  expect(await hidden(family, await server.admit('Dan'))).toEqual([]);
  await pass(23);
  expect(await hidden(family, ben)).toContain(id);
  await pass(2);
  expect(await hidden(family, ben)).not.toContain(id);
  // The daily list has forgotten the id, yet the journal still reports the removal to a client
  // that returns with an old cursor.
  const { missed } = (await connect(server, ben, listener.welcome.cursor)).welcome;
  expect(missed).toContainEqual(expect.objectContaining({ message_ids: [id] }));
  // With the 0.2, 23 and 2 hours before, the cursor is now 721.2 hours old, past 30 days, so the
  // client cannot resume.
  await pass(29 * 24);
  expect((await connect(server, ben, listener.welcome.cursor)).welcome.resumed).toBe(false);
});

test('what nobody else reads goes after 30 days, and out of the unread count', async () => {
  const { server, ann, ben, say, texts, unread, pass, startChat } = await startFamily();
  // Ann is the only member. The short countdown needs at least one other reader, so her own
  // reading must not start it.
  const alone = await startChat([ann], 'notes');
  await Promise.all([say(ann, 'Note', alone), say(ann, 'Unread')]);
  await server.call(ann, 'markRead', { cid: alone });
  // One hour before the 30 days are over; the next step ends one hour after.
  await pass(30 * 24 - 1);
  expect([await texts(ann, alone), await unread(ben)]).toEqual([['Note'], 1]);
  await pass(2);
  expect([await texts(ann, alone), await texts(ann), await unread(ben)]).toEqual([[], [], 0]);
});

test.each(['left the chat', 'was removed from the circle'])(
  'nobody waits for someone who %s',
  async (how) => {
    // Ben's reading starts no countdown while Cleo has yet to read. Her going must start it, or
    // the message would stay for 30 days.
    const { server, ann, ben, cleo, cid, say, texts, pass } = await startFamily();
    await say(ann, 'Hello');
    await server.call(ben, 'markRead', { cid });
    if (how === 'left the chat') await server.call(cleo, 'removeMembers', { cid, user_ids: [cleo.id] });
    else await server.remove(cleo);
    await pass(12.1);
    expect(await texts(ann)).toEqual([]);
  },
);

test('who leaves a full chat of many people holds up nobody', async () => {
  const { server, ann, cid, say } = await startFamily();
  const { db } = server.server!.context;
  const names = Array.from({ length: 37 }, (_, at) => `Cousin ${at}`);
  // Sorted, so that the one person who is waited for comes last, and a search through the cousins
  // by id would try the 36 others first.
  const user_ids = (await Promise.all(names.map((name) => server.admit(name)))).map(({ id }) => id).sort();
  await server.call(ann, 'addMembers', { cid, user_ids });
  const { id, position } = await say(ann, 'Hello');
  const count = 20_000;
  // Copies the message 20,000 times, at the positions directly after it.
  db.run(
    `WITH RECURSIVE n (at) AS (SELECT 1 UNION ALL SELECT at + 1 FROM n WHERE at < ${count})
     INSERT INTO messages (position, id, cid, user_id, in_channel, version, created_at, updated_at, expires_at, body)
     SELECT position + at, at, cid, user_id, 1, version, created_at, updated_at, expires_at, body
     FROM messages, n WHERE id = ?`,
    id,
  );
  // Moves the journal past the copies' positions, so that later writes do not get numbers already
  // in use.
  db.run(`UPDATE journal SET seq = seq + ${count}`);
  // All wait for one person.
  db.run('UPDATE reads SET position = ? WHERE user_id != ?', position + count, user_ids.at(-1));
  const lengths: number[] = [];
  // None of these five is the person waited for, so each removal has to check the messages without
  // being able to start their countdown.
  for (const userId of user_ids.slice(0, 5)) {
    const start = performance.now();
    await server.call(ann, 'removeMembers', { cid, user_ids: [userId] });
    lengths.push(performance.now() - start);
  }
  // The fastest of five runs counts, so that one pause of the machine does not fail the test.
  expect(Math.min(...lengths)).toBeLessThan(100);
});

test('unread replies outlive the words of the message they answer', async () => {
  const { server, ann, ben, cleo, cid, say, texts, pass } = await startFamily();
  const { id: parent_id } = await say(ann, 'Dinner?');
  await say(ann, { text: 'At six', parent_id });
  // Without a `parent_id` this reads the channel alone, and the reply stays unread.
  for (const person of [ben, cleo]) await server.call(person, 'markRead', { cid });
  await pass(13);
  const { page } = await server.call(ben, 'getThread', { parent_id, message_limit: 5 });
  expect(page.messages).toMatchObject([{ text: 'At six' }]);
  // The parent is still listed but has no text, because its thread needs it.
  expect(await texts(ben)).toEqual([undefined]);

  // Now the reply is read too. When its 12 hours are over, nothing holds the parent any longer.
  for (const person of [ben, cleo]) await server.call(person, 'markRead', { cid, parent_id });
  await pass(13);
  expect(await texts(ben)).toEqual([]);
});

test('a message with a very long thread loses its words at once, and goes with all replies at the next sweep', async () => {
  const { server, ann, ben, cid, say, texts, pass } = await startFamily();
  const { id: parent_id } = await say(ann, 'Oops');
  // One reply more than the limit, so that the deletion cannot take the whole thread at once.
  const replies = Array.from({ length: MAX_REMOVED_REPLIES + 1 }, () => say(ben, { text: 'Ha', parent_id }));
  await Promise.all(replies);
  await server.call(ann, 'deleteMessage', { message_id: parent_id, mode: 'hard' });
  expect(await texts(ben)).toEqual([undefined]);
  await server.call(ann, 'markRead', { cid, parent_id });
  // 0.02 hours are 72 seconds, enough for the next sweep.
  await pass(0.02);
  expect(await texts(ben)).toEqual([]);
  // Looks at the table itself, since replies left behind would not show among the channel's texts.
  expect(server.server!.context.db.all('SELECT 1 FROM messages')).toEqual([]);
});

// Each case gives a name for the title and the act after which the file must be gone.
test.each<[string, (family: Family, id: string) => Promise<unknown>]>([
  ['age', ({ pass }) => pass(30 * 24 + 1)],
  [
    'a deletion',
    ({ server, ann }, message_id) => server.call(ann, 'deleteMessage', { message_id, mode: 'soft' }),
  ],
  [
    'an edit',
    ({ server, ann }, message_id) =>
      server.call(ann, 'updateMessage', { message_id, content: { text: 'No' } }),
  ],
  ['the end of its chat', ({ server, ann, cid }) => server.call(ann, 'deleteChannel', { cid })],
])('a file goes from its message by %s', async (_, act) => {
  const family = await startFamily();
  const { server, ann, ben, say } = family;
  const asset_url = await server.upload(ann);
  const status = async () => (await server.server!.app.inject(asset_url)).statusCode;
  const { id } = await say(ann, { attachments: [{ type: 'file', asset_url }] });
  // A reaction changes the message but not its attachments, so the file must still be served
  // afterwards.
  await server.call(ben, 'addReaction', { message_id: id, type: 'like', enforce_unique: true });
  expect(await status()).toBe(200);
  await act(family, id);
  expect(await status()).toBe(404);
});

test('an unchanged list of hidden ids is not sent again', async () => {
  const { server, ann, say } = await startFamily();
  const ask = (tag = '') =>
    server.server!.app.inject({
      url: '/api/hidden',
      headers: { authorization: `Bearer ${ann.session}`, 'if-none-match': tag },
    });
  // If-None-Match compares weakly, so the tag must match even with `W/` in front.
  const tag = `W/${(await ask()).headers.etag}`;
  expect(await ask(tag)).toMatchObject({ statusCode: 304, body: '' });
  const { id } = await say(ann, 'Oops');
  await server.call(ann, 'deleteMessage', { message_id: id, mode: 'hard' });
  // The old tag no longer fits once the list has changed, and the full list comes back.
  expect((await ask(tag)).json()).toEqual({ ids: [id] });
});

test("copies of words in the database's unused room go within the hour", async () => {
  const { server, ann, say, pass } = await startFamily();
  // A row that moves to another page leaves such a copy, but when that happens cannot be foreseen.
  new Sqlite(server.databaseFile)
    .exec("PRAGMA secure_delete = OFF; CREATE TABLE left_over AS SELECT 'A secret'; DROP TABLE left_over")
    .close();
  // No time has passed, so the copy must still be there. Without this check the test could succeed
  // with no copy ever made.
  await pass(0);
  expect(readFileSync(server.databaseFile).includes('A secret')).toBe(true);
  await pass(1);
  expect(readFileSync(server.databaseFile).includes('A secret')).toBe(false);
  // The server must still be able to write to its database after the cleaning.
  await say(ann, 'Still works');
});

test("a removed person's drafts and picture go at once, the name of one who was not let in after a week", async () => {
  const { server, ann, ben, cid, pass } = await startFamily();
  const image = await server.upload(ben);
  await server.call(ben, 'updateUser', { id: ben.id, set: { image } });
  await server.call(ben, 'saveDraft', { cid, message: { text: 'Never sent' } });
  await server.api('decline', ann.session, { id: (await server.join('Declined Dan')).id });
  await server.join('Waiting Wendy');
  await server.remove(ben);
  // Searches the raw bytes of the file, so a text also counts as kept if its row is deleted but
  // its bytes remain.
  const kept = () =>
    ['Never sent', 'Declined Dan', 'Waiting Wendy'].filter((text) =>
      readFileSync(server.databaseFile).includes(text),
    );

  expect((await server.server!.app.inject(image)).statusCode).toBe(404);
  expect((await connect(server, ann)).welcome.users.filter((user) => user.image)).toEqual([]);
  await pass(6 * 24);
  expect(kept()).toEqual(['Declined Dan', 'Waiting Wendy']);
  // Six days and 25 hours make 169 hours, one more than a week.
  await pass(25);
  expect(kept()).toEqual([]);
});
