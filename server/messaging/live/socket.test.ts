import { WebSocket } from 'ws';
import { type Change, SOCKET_PATH } from '../../../clients/protocol';
import { connect, TestSocket } from '../../testing';
import { startFamily } from '../../testing/family';
import { ANSWER_LENGTH } from '../paging';
import { MAX_MISSED_MESSAGES } from './welcome';

function describeChange(change: Change) {
  if ('message' in change) return `${change.type} ${change.message.text ?? change.message.type}`;
  return 'read' in change ? `${change.type} ${change.read.unread_messages ?? 'other'}` : change.type;
}

test('catching up gives the present form of what changed, and nothing else', async () => {
  const { server, ann, ben, cleo, cid, say, startChat } = await startFamily();
  await say(ann, 'Quiet', await startChat([ann, ben]));
  const [, edited, removed, hidden] = await Promise.all(
    ['same', 'old', 'gone', 'hidden'].map((text) => say(ann, text)),
  );
  const { cursor } = await connect(server, ben);

  await say(ann, 'new');
  await server.call(ann, 'updateMessage', { message_id: edited!.id, content: { text: 'edited' } });
  await server.call(ann, 'deleteMessage', { message_id: removed!.id, mode: 'hard' });
  await server.call(ben, 'deleteMessage', { message_id: hidden!.id, mode: 'for_me' });
  await server.call(ben, 'saveDraft', { cid, message: { text: 'Dear' } });
  await server.call(ann, 'updateChannel', { cid, name: 'Us' });
  await server.call(cleo, 'updateUser', { id: cleo.id, set: { image: await server.upload(cleo) } });
  await say(ann, 'Not for Ben', await startChat([ann, cleo]));

  const { welcome } = await connect(server, ben, cursor);
  expect(welcome.missed.map(describeChange)).toEqual([
    'channel.updated',
    'message.updated edited',
    'message.updated deleted',
    'message.new new',
    'message.removed',
    'read.updated 3',
    'draft.updated',
  ]);
  expect(welcome.users.map(({ name }) => name)).toEqual(['Cleo']);
  expect((await connect(server, ben, welcome.cursor)).welcome).toMatchObject({
    resumed: true,
    missed: [],
    users: [],
  });
});

test('a chat that was left is removed; one that was rejoined or changed too much is reset', async () => {
  const { server, ann, ben, cid, say, startChat } = await startFamily();
  const [left, rejoined] = [await startChat([ann, ben], 'left'), await startChat([ann, ben], 'rejoined')];
  const { cursor } = await connect(server, ben);
  for (const cid of [left, rejoined]) await server.call(ann, 'removeMembers', { cid, user_ids: [ben.id] });
  await server.call(ann, 'addMembers', { cid: rejoined, user_ids: [ben.id] });
  await Promise.all(Array.from({ length: MAX_MISSED_MESSAGES + 1 }, () => say(ann, 'Hello')));

  const { missed } = (await connect(server, ben, cursor)).welcome;
  expect(missed.filter((change) => 'cid' in change || 'message' in change)).toEqual([
    { type: 'channel.removed', cid: left },
    { type: 'channel.reset', cid },
    { type: 'channel.reset', cid: rejoined },
  ]);
  expect(missed.map(describeChange)).toContain(`read.updated ${MAX_MISSED_MESSAGES + 1}`);
});

test('a cursor of another database, or from beyond a restored one, is not resumed', async () => {
  const { server, ben } = await startFamily();
  const { cursor } = await connect(server, ben);
  for (const since of [
    { ...cursor, epoch: 'other' },
    { ...cursor, seq: cursor.seq + 1000 },
  ]) {
    const { welcome } = await connect(server, ben, since);
    expect([welcome.resumed, welcome.missed, welcome.users.length]).toEqual([false, [], 3]);
  }
});

test.each([
  ['chats', "departures SELECT @userId, 'messaging:' || value, @seq, '', 0"],
  [
    'messages',
    "removed_messages SELECT 'a message that went ' || value, 'messaging:' || (value % 10), 0, @seq, ''",
  ],
])('a client that missed the end of very many %s gets a short welcome', async (_name, rows) => {
  const { server, ann, ben, startChat } = await startFamily();
  for (let at = 0; at < 10; at++) await startChat([ann, ben], `${at}`);
  const { cursor } = await connect(server, ben);
  const { db } = server.server!.context;
  const upTo =
    'WITH RECURSIVE numbers (value) AS (SELECT 1 UNION ALL SELECT value + 1 FROM numbers LIMIT 40000)';
  await db.write(() => {
    const values = { userId: ben.id, seq: cursor.seq + 1 };
    db.run(`INSERT INTO ${rows.replace('SELECT', `${upTo} SELECT`)} FROM numbers`, values);
    db.run('UPDATE journal SET seq = seq + 1');
  });
  const { welcome } = await connect(server, ben, cursor);
  expect(JSON.stringify(welcome).length).toBeLessThan(1.2 * ANSWER_LENGTH);
});

test('connecting in the middle of a burst misses nothing and doubles nothing', async () => {
  const { server, ann, ben, say } = await startFamily();
  const { cursor } = await connect(server, ben);
  const sent: string[] = [];
  const keepSending = async () => {
    while (sent.length < 150) sent.push((await say(ann, 'Hello')).id);
  };
  const burst = Promise.all([keepSending(), keepSending(), keepSending()]);
  const listeners = [];
  while (sent.length < 150) listeners.push(await connect(server, ben, cursor));
  await burst;

  for (const listener of listeners) {
    const { welcome, events } = await listener.drain();
    const ids = [...welcome.missed, ...events].flatMap((change) =>
      'message' in change ? change.message.id : [],
    );
    expect(ids).toEqual(sent);
  }
});

test('a person is online from the first connection to the end of the last, and typing is passed on to the others', async () => {
  const { server, ann, ben, cid } = await startFamily();
  const watcher = await connect(server, ann);
  const presence = () => watcher.events.map((event) => 'user' in event && event.user.online);
  const [phone, tablet] = [await connect(server, ben), await connect(server, ben)];
  await phone.close();
  await server.call(ben, 'sendTyping', { cid, type: 'typing.start' });
  await watcher.drain();
  expect(presence()).toEqual([true]);
  expect(watcher.frames.at(-1)).toEqual({
    type: 'typing',
    signal: { cid, type: 'typing.start', user_id: ben.id },
  });
  expect((await tablet.drain()).frames.map(({ type }) => type)).not.toContain('typing');
  await tablet.close();
  await expect.poll(presence).toEqual([true, false]);
});

test('a token that ran out is told apart from what no fresh one mends', async () => {
  const { server, clock, ben } = await startFamily();
  for (const frame of [
    'nonsense',
    '{"type":"hello"}',
    { type: 'hello', key: 'other', token: ben.chatToken } as const,
  ]) {
    const client = new TestSocket(server);
    await client.ask(frame);
    await client.closed;
    expect(client.frames).toEqual([{ type: 'refused', error: expect.any(String) }]);
  }
  await clock.advance(2 * 3_600_000);
  expect((await connect(server, ben)).frames).toMatchObject([{ type: 'refused', expired: true }]);
  await expect(server.call(ben, 'getAppSettings', {})).rejects.toMatchObject({ status: 401 });
});

test('a client that stops reading is cut off before its events pile up', async () => {
  const { server, ann, ben, say } = await startFamily();
  const { socket } = await connect(server, ben);
  onTestFinished(() => socket.terminate());
  socket.pause();
  const attachments = Array(3).fill({ text: '€'.repeat(5000) });
  const { sockets } = server.server!.context;
  for (let sent = 0; sockets.all.length > 0 && sent < 1500; sent++) await say(ann, { attachments });
  expect(sockets.all).toEqual([]);
});

test('an oversized frame, or a socket to another address, ends only that socket', async () => {
  const { server, ann, say } = await startFamily();
  const sockets = [SOCKET_PATH, '/api/me', '/api/nothing', '/files/a/b'].map((path) => {
    const socket = new WebSocket(server.url.replace('http', 'ws') + path).on('error', () => {});
    socket.on('open', () => socket.send('x'.repeat(100_000)));
    return new Promise((closed) => socket.on('close', closed));
  });
  await Promise.all(sockets);
  expect(await say(ann, 'Still here')).toMatchObject({ text: 'Still here' });
});
