import type { EditableContent } from '../../protocol';
import { noNetworkError } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import type { Message } from '../records';
import { compose, eventually, say, textsOf, withRealFamily } from '../testing/realFamily';

const family = withRealFamily();
const attachments = [{ type: 'image', image_url: 'https://example.org/a.jpg' }];

test('a message shows at once, and listeners hear of it once although it comes by answer and by socket', async () => {
  const { anna, annas, bens } = await family().pair();
  const heard: unknown[] = [];
  annas.on('message.new', ({ message }) => heard.push([message.text, textsOf(annas)?.at(-1)]));
  anna.line.holdFrames();
  const sending = annas.messageOperations.send({ localMessage: compose(annas, 'hello') });
  expect(annas.messagePaginator.latestMessage).toMatchObject({ text: 'hello', status: 'sending' });
  await sending;
  expect(annas.messagePaginator.items).toMatchObject([{ status: 'received', user: { name: 'Anna' } }]);
  anna.line.releaseFrames();
  await say(bens, 'hi');
  await eventually(() => heard).toEqual([
    ['hello', 'hello'],
    ['hi', 'hi'],
  ]);
});

test('sends keep their order, also behind a slow upload', async () => {
  const { annas, bens } = await family().pair();
  let finishUpload = () => {};
  const uploaded = new Promise<void>((resolve) => {
    finishUpload = resolve;
  });
  const first = annas.messageOperations.send({
    localMessage: compose(annas, '0'),
    prepare: (message) => uploaded.then(() => message),
  });
  const texts = ['1', '2', '3', '4'];
  const rest = texts.map((text) => say(annas, text));
  await say(bens, 'between');
  await eventually(() => textsOf(annas)).toEqual(['between', '0', ...texts]);
  finishUpload();
  await Promise.all([first, ...rest]);
  await eventually(() => textsOf(bens)).toEqual(['between', '0', ...texts]);
});

test('a message that was written before its chat was opened can be taken back', async () => {
  const { client, id } = await family().connect('Anna');
  const chat = client.channel('messaging', undefined, { members: [{ user_id: id }] });
  const localMessage = compose(chat, 'Too soon');
  await expect(chat.messageOperations.send({ localMessage })).rejects.toThrow('not been opened');
  await chat.messageOperations.delete({ localMessage });
  expect(chat.messages.get(localMessage.id)).toBeUndefined();
});

test('the local file of a sent picture stays out of the service’s message', async () => {
  const { annas, bens } = await family().pair();
  const file = { uri: 'blob:picture', name: 'a.jpg', size: 1, type: 'image/jpeg' };
  const local = { ...attachments[0], localMetadata: { id: 'upload', uploadState: 'finished', file } };
  const sent = await say(annas, 'picture', { attachments: [local] });
  expect([sent?.status, sent?.attachments]).toEqual(['received', attachments]);
  await eventually(() => bens.messagePaginator.latestMessage?.attachments).toEqual(attachments);
});

test('a lost answer gives one message, without the user hearing of it', async () => {
  const { anna, annas, bens } = await family().pair();
  anna.line.holdFrames();
  anna.line.loseAnswer('sendMessage');
  expect(await say(annas, 'once')).toMatchObject({ status: 'received' });
  await say(annas, 'end');
  await eventually(() => textsOf(bens)).toEqual(['once', 'end']);
});

test('a failed message that had arrived after all turns received', async () => {
  const { anna, annas } = await family().pair();
  anna.line.holdFrames();
  anna.line.meddle = (send) => send().then(() => Promise.reject(noNetworkError()));
  await expect(say(annas, 'once')).rejects.toThrow('No connection');
  expect(annas.messagePaginator.items).toMatchObject([{ status: 'failed' }]);
  anna.line.releaseFrames();
  await eventually(() => annas.messagePaginator.items).toMatchObject([{ text: 'once', status: 'received' }]);
});

/** Two messages without a connection. Hours later by the clock, it is back. */
async function enterTunnel() {
  const pair = await family().pair();
  const { anna, annas } = pair;
  anna.line.goDown();
  anna.client.networkConnection.state.next({ isOnline: false });
  const sent = Promise.all(['one', 'two'].map((text) => say(annas, text)));
  await eventually(() => anna.line.socketsOpened).toBeGreaterThan(3);
  expect(annas.messagePaginator.items).toMatchObject([{ status: 'sending' }, { status: 'sending' }]);
  async function leave() {
    const { now } = Date;
    const clock = vi.spyOn(Date, 'now').mockImplementation(() => now() + 3 * 3_600_000);
    onTestFinished(() => clock.mockRestore());
    anna.line.isDown = false;
    await sent;
  }
  return { ...pair, leave };
}

test('messages outlast hours without a connection, and keep their order', async () => {
  const { bens, leave } = await enterTunnel();
  await leave();
  await eventually(() => textsOf(bens)).toEqual(['one', 'two']);
});

test('a message that is deleted in a tunnel goes at once, and is never sent', async () => {
  const { annas, bens, leave } = await enterTunnel();
  await annas.messageOperations.delete({ localMessage: annas.messagePaginator.items![0]! });
  expect(textsOf(annas)).toEqual(['two']);
  await leave();
  await eventually(() => textsOf(bens)).toEqual(['two']);
});

test('edits in a tunnel show at once, and only the last words are sent, as a new message', async () => {
  const { annas, bens, leave } = await enterTunnel();
  const [first, second] = annas.messagePaginator.items!;
  const edits = [
    { ...first!, text: 'uno' },
    { ...second!, text: 'due' },
    { ...second!, text: 'dos' },
  ].map((localMessage) => annas.messageOperations.update({ localMessage }));
  expect(textsOf(annas)).toEqual(['uno', 'dos']);
  await leave();
  await Promise.all(edits);
  await eventually(() => textsOf(bens)).toEqual(['uno', 'dos']);
  expect(bens.messagePaginator.items!.filter((each) => each.message_text_updated_at)).toEqual([]);
});

test('what is done while nobody is connected is refused, and does not wait for whoever signs in next', async () => {
  const { anna, annas } = await family().pair();
  await anna.client.disconnectUser();
  await expect(say(annas, 'Too late')).rejects.toThrow('You are not connected');
});

test('an upload that finds no connection is tried again', async () => {
  const { annas } = await family().pair();
  const prepare = vi.fn(async (message) => message).mockRejectedValueOnce(noNetworkError());
  await annas.messageOperations.send({ localMessage: compose(annas, 'picture'), prepare });
  expect(annas.messagePaginator.items).toMatchObject([{ status: 'received' }]);
});

test('a failed message keeps its place, and can be retried, edited or deleted', async () => {
  const { anna, annas, bens } = await family().pair();
  for (const text of ['retried', 'edited', 'deleted']) {
    anna.line.refuse('sendMessage');
    await expect(say(annas, text)).rejects.toThrow();
  }
  const [retried, edited, deleted] = annas.messagePaginator.items!;
  await say(bens, 'later');
  await eventually(() => textsOf(annas)).toEqual(['retried', 'edited', 'deleted', 'later']);

  const operations = annas.messageOperations;
  await operations.delete({ localMessage: deleted! });
  await Promise.all([
    operations.retry({ localMessage: retried! }),
    operations.retry({ localMessage: retried! }),
  ]);
  await operations.update({ localMessage: { ...edited!, text: 'better' } });
  expect(textsOf(annas)).toEqual(['later', 'retried', 'better']);
  await eventually(() => textsOf(bens)).toEqual(textsOf(annas));
});

test('a reaction shows at once, changes nothing else, and goes back when it fails', async () => {
  const { anna, annas, bens } = await family().pair();
  const quoted = await say(annas, 'quoted');
  const before = await say(annas, 'picture', { attachments, quoted_message_id: quoted.id });
  const now = () => annas.messagePaginator.getItem(before.id)!;
  const react = (type: string) =>
    annas.messageOperations.addReaction({
      messageId: before.id,
      reaction: { type },
      options: { enforce_unique: true },
    });

  const reacting = react('like');
  expect(now().own_reactions).toMatchObject([{ type: 'like', user: { name: 'Anna' } }]);
  await Promise.all([reacting, react('love')]);
  expect(now().reaction_groups).toEqual({ love: expect.objectContaining({ count: 1 }) });
  for (const field of ['attachments', 'user', 'quoted_message'] as const)
    expect(now()[field]).toBe(before[field]);
  expect(annas.messagePaginator.items![0]).toBe(quoted);
  await eventually(() => bens.messagePaginator.getItem(before.id)).toMatchObject({
    own_reactions: [],
    latest_reactions: [{ type: 'love' }],
  });
  expect((await anna.client.queryReactionsAndHydrate(before)).reactions).toEqual(now().latest_reactions);

  const loved = now();
  anna.line.refuse('deleteReaction');
  await expect(
    annas.messageOperations.deleteReaction({ messageId: before.id, type: 'love' }),
  ).rejects.toThrow();
  expect(now()).toEqual(loved);
});

test('reactions are paged from the newest, or from the oldest', async () => {
  const { anna, annas } = await family().pair();
  const message = await say(annas, 'one');
  for (const type of ['like', 'love', 'haha'])
    await annas.messageOperations.addReaction({ messageId: message.id, reaction: { type } });
  async function typesIn(direction: -1 | 1) {
    const query = { limit: 2, sort: [{ direction, field: 'created_at' as const }] };
    const first = await anna.client.queryReactionsAndHydrate(message, query);
    const second = await anna.client.queryReactionsAndHydrate(message, { ...query, next: first.next });
    return [...first.reactions, ...second.reactions].map(({ type }) => type);
  }
  expect(await typesIn(1)).toEqual(['like', 'love', 'haha']);
  expect(await typesIn(-1)).toEqual(['haha', 'love', 'like']);
});

test('edits and deletions reach the other side and the quotes; a refused edit is taken back', async () => {
  const { annas, bens } = await family().pair();
  const first = await say(annas, 'frist');
  const second = await say(annas, 'second', { quoted_message_id: first.id });
  await annas.messageOperations.update({ localMessage: { ...first, text: 'first' } });
  await eventually(() => bens.messagePaginator.items).toMatchObject([
    { text: 'first', message_text_updated_at: expect.any(Number) },
    { quoted_message: { text: 'first' } },
  ]);
  await expect(bens.messageOperations.update({ localMessage: { ...first, text: 'mine' } })).rejects.toThrow();
  expect(textsOf(bens)).toEqual(['first', 'second']);

  await annas.messageOperations.delete({ localMessage: second, options: { hard: true } });
  await annas.messageOperations.delete({ localMessage: first, options: {} });
  await eventually(() => bens.messagePaginator.items).toMatchObject([{ id: first.id, type: 'deleted' }]);
  expect(bens.countUnread()).toBe(0);
});

test('an edit that only takes a picture away never shows as new words', async () => {
  const { annas } = await family().pair();
  const message = await say(annas, 'Look', { attachments });
  const marks = new Set();
  annas.messagePaginator.state.subscribe(({ items }) => marks.add(items?.[0]?.message_text_updated_at));
  await annas.messageOperations.update({ localMessage: { ...message, attachments: [] } });
  expect([...marks]).toEqual([undefined]);
});

/** For every field that an edit can change, an edit of nothing else. */
const EDITS: Record<keyof EditableContent, (other: { id: string; quoted: Message }) => Partial<Message>> = {
  text: () => ({ text: 'Hello' }),
  attachments: () => ({ attachments }),
  quoted_message_id: ({ quoted }) => ({ quoted_message_id: quoted.id, quoted_message: quoted }),
  mentioned_user_ids: ({ id }) => ({ mentioned_users: [{ id }] }),
  mentioned_channel: () => ({ mentioned_channel: true }),
  mentioned_here: () => ({ mentioned_here: true }),
  mentioned_roles: () => ({ mentioned_roles: ['admin'] }),
  mentioned_group_ids: () => ({ mentioned_group_ids: ['sailors'] }),
};

test.each(Object.entries(EDITS))(
  'an edit of only %s shows at once, and arrives also while its message is on its way',
  async (field, edit) => {
    const { anna, ben, annas, bens } = await family().pair();
    const change = edit({ id: ben.id, quoted: await say(annas, 'quoted') });
    const valueIn = (message: Partial<Message> = {}) =>
      anna.client.hydrator.content(message)[field as keyof EditableContent];
    const heldBy = (channel: ChatChannel, { id }: Message) => valueIn(channel.messages.get(id)?.message);

    anna.line.holdFrames();
    const answered = anna.line.holdAnswer('sendMessage');
    const underWay = compose(annas, 'Helo');
    const sending = annas.messageOperations.send({ localMessage: underWay });
    const letThrough = await answered;
    const editing = annas.messageOperations.update({ localMessage: { ...underWay, ...change } });
    letThrough();
    await Promise.all([sending, editing]);
    await eventually(() => heldBy(bens, underWay)).toEqual(valueIn(change));

    const stored = await say(annas, 'Helo');
    const saving = annas.messageOperations.update({ localMessage: { ...stored, ...change } });
    expect(heldBy(annas, stored)).toEqual(valueIn(change));
    await saving;
  },
);

test('what was deleted for oneself stays deleted when it changes', async () => {
  const { annas, bens } = await family().pair();
  const message = await say(annas, 'one');
  await eventually(() => textsOf(bens)).toEqual(['one']);
  await bens.messageOperations.delete({ localMessage: message, options: { delete_for_me: true } });
  await annas.messageOperations.update({ localMessage: { ...message, text: 'two' } });
  await say(annas, 'end');
  await eventually(() => bens.messagePaginator.items).toMatchObject([{ type: 'deleted' }, { text: 'end' }]);
});
