import { TestClock, type TestPerson } from '../../../server/testing';
import { StoreFile } from '../../../testing/offlineStore';
import { RequestError } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import type { MessageComposer } from '../composer/MessageComposer';
import type { Reaction } from '../records';
import { makeLocalAttachment } from '../testing';
import {
  compose,
  createGroup,
  eventually,
  listOf,
  open,
  type Phone,
  queued,
  say,
  sendPoll,
  statesOf,
  textsOf,
  withRealFamily,
} from '../testing/realFamily';
import { type StartOptions, startStored } from '../testing/startStored';

const clock = new TestClock();
const family = withRealFamily({ clock });
let file: StoreFile;

beforeEach(() => {
  file = new StoreFile();
  // A client that is ended in the middle of a write complains of it.
  vi.spyOn(console, 'warn').mockImplementation(() => {});
});

afterEach(async () => {
  await file.cutOff(() => family().disconnectAll());
  file.remove();
  vi.restoreAllMocks();
});

async function start(person: TestPerson, options?: StartOptions) {
  const phone = await startStored(family(), file, person, options);
  if (!options?.isDown) await phone.connected;
  const list = listOf(phone);
  phone.client.polls.registerSubscriptions();
  const chat = ({ id }: ChatChannel) => phone.client.channel('messaging', id);
  return { ...phone, chat, list };
}

type Started = Awaited<ReturnType<typeof start>>;

async function restart(phone: Started, options?: StartOptions) {
  await phone.db.flush();
  await file.kill(phone.client);
  return start(phone.person, options);
}

/** Anna has a store and her list loaded; Ben has none. */
async function pair() {
  const ben = await family().connect('Ben');
  const anna = await start(await family().server.admit('Anna'));
  const bens = await createGroup(ben, [anna]);
  await anna.list.reload();
  return { anna, ben, bens };
}

async function comeBack({ client, line }: Phone) {
  line.isDown = false;
  await eventually(() => client.wsConnection.isHealthy).toBe(true);
}

const tasksOf = async ({ db }: Started) => (await db.getPendingTasks()).map(({ type }) => type);

function viewOf(channel: ChatChannel) {
  const { data, members, membership, muteStatus, read } = channel.state;
  const { items = [], hasMoreTail } = channel.messagePaginator;
  const { polls, blockedUsers, reminders } = channel.getClient();
  return {
    ...{ data, membership, muteStatus, read, items, hasMoreTail },
    members: Object.entries(members),
    polls: items.map(({ poll_id }) => polls.fromState(poll_id)?.state.getLatestValue()),
    draft: channel.draft.getLatestValue().draft,
    blocked: blockedUsers.getLatestValue(),
    reminders: reminders.all(),
  };
}

describe('starting from the store', () => {
  test('without a connection a chat is as it was left, in every detail', async () => {
    const { anna, ben, bens } = await pair();
    const carla = await family().connect('Carla');
    const annas = anna.chat(bens);
    const first = await say(bens, 'Hello @Carla', { mentioned_users: [{ id: carla.id }] });
    await say(bens, '', { attachments: [{ type: 'image', title: 'Cake', og_scrape_url: 'https://a.test' }] });
    const hidden = await say(bens, 'Not for me', { quoted_message_id: first.id });
    const pollId = await sendPoll(bens, { voting_visibility: 'anonymous' });
    await eventually(() => anna.client.polls.fromState(pollId)).toBeDefined();
    const poll = anna.client.polls.fromState(pollId)!;
    await poll.castVote(poll.data.options[1]!.id);
    for (const type of ['wow', 'haha', 'love'])
      await annas.messageOperations.addReaction({ messageId: first.id, reaction: { type } });
    await annas.messageOperations.delete({ localMessage: hidden, options: { delete_for_me: true } });
    await Promise.all([
      annas.pin(),
      annas.mute(),
      anna.client.blockUser(carla.id),
      ben.client.pinMessage(first),
    ]);
    await anna.client.api.write('setReminder', { message_id: first.id });
    const message = { text: 'Half a thought', quoted_message_id: first.id, mentioned_user_ids: [ben.id] };
    await anna.client.api.write('saveDraft', { cid: annas.cid!, message });
    await eventually(() => annas.messagePaginator.items?.[0]?.pinned).toBe(true);
    anna.line.goDown();
    const before = viewOf(annas);

    const again = await restart(anna, { isDown: true });

    expect(again.list.state.getLatestValue().items).toEqual([again.chat(bens)]);
    expect(viewOf(again.chat(bens))).toEqual(before);
    expect(again.chat(bens).countUnread()).toBe(before.read[anna.id]?.unread_messages);
    expect(again.client.wsConnection.isHealthy).toBe(false);
  });

  test('a direct chat still knows who has left it', async () => {
    const { anna, ben } = await pair();
    const members = [anna, ben].map(({ id }) => ({ user_id: id }));
    const bens = ben.client.channel('messaging', undefined, { members });
    await bens.watch();
    await say(bens, 'Goodbye');
    await anna.list.reload();
    await bens.removeMembers({ members: [ben.id] });
    await eventually(() => anna.chat(bens).data?.departed?.name).toBe('Ben');

    const again = await restart(anna, { isDown: true });

    expect(again.chat(bens).data?.departed?.name).toBe('Ben');
  });

  test('it keeps the newest page, and pages on from there', async () => {
    const { anna, ben, bens } = await pair();
    await family().fill(ben, bens, 30);
    await eventually(() => textsOf(anna.chat(bens))).toHaveLength(30);

    const again = await restart(anna, { isDown: true });
    const annas = again.chat(bens);
    expect(textsOf(annas)).toEqual(textsOf(anna.chat(bens))?.slice(5));
    await comeBack(again);
    await annas.messagePaginator.toTail();
    expect(textsOf(annas)).toEqual(textsOf(anna.chat(bens)));
  });

  test('a store that opens after the connection catches up too, also beyond the top of the list', async () => {
    const { anna, ben, bens } = await pair();
    const old = await say(bens, 'Regretted');
    for (let count = 0; count < 31; count++) await createGroup(ben, [anna]);
    await eventually(() => anna.client.channelManager.loaded()).toHaveLength(32);
    await anna.db.flush();
    await file.kill(anna.client);
    await bens.messageOperations.delete({ localMessage: old, options: { hard: true } });

    const { client } = await family().connect(anna.person);
    const db = await file.attach(client);
    await db.flush();

    expect(client.channelManager.loaded()).toHaveLength(32);
    await eventually(() => textsOf(client.channel('messaging', bens.id))).toEqual([]);
    await eventually(() => file.holds('Regretted')).toBe(false);
  });

  test.each([
    ['within the limit', 250, false],
    ['beyond the limit', 3, true],
  ])('what went meanwhile leaves the file on catching up, %s', async (_, maxSyncEventsLimit, reloads) => {
    const { anna, ben, bens } = await pair();
    const other = await createGroup(ben, [anna], 'Left behind');
    const [soft, hard] = [await say(bens, 'Taken back'), await say(bens, 'Wiped out')];
    await say(bens, 'Quoting', { quoted_message_id: soft.id });
    const pollId = await sendPoll(bens);
    await anna.client.api.write('saveDraft', { cid: other.cid!, message: { text: 'Unfinished' } });
    await eventually(() => textsOf(anna.chat(bens))).toHaveLength(4);
    await eventually(() => anna.chat(other).draft.getLatestValue().draft).toBeDefined();
    await anna.db.flush();
    await file.kill(anna.client);
    const words = ['Taken back', 'Wiped out', 'Where to?', 'Left behind', 'Unfinished'];
    expect(words.filter((each) => file.holds(each))).toEqual(words);

    await bens.messageOperations.delete({ localMessage: soft });
    await bens.messageOperations.delete({ localMessage: hard, options: { hard: true } });
    await bens.messageOperations.delete({ localMessage: { id: pollId } });
    await other.delete();
    await say(bens, 'News');
    const again = await start(anna.person, { isDown: true, maxSyncEventsLimit });
    // Without a list, nothing but the catching up can bring this about.
    again.line.meddle = (send, name) => (name === 'queryChannels' ? new Promise(() => {}) : send());
    await comeBack(again);

    await eventually(() => textsOf(again.chat(bens))).toEqual(textsOf(bens));
    await eventually(() => words.filter((each) => file.holds(each))).toEqual([]);
    expect(file.holds('News')).toBe(true);
    expect(again.line.requests.includes('watchChannel')).toBe(reloads);
  });

  test('a chat that waited for its reload when the app ended is reloaded at the next start', async () => {
    const { anna, bens } = await pair();
    const doomed = await say(bens, 'Wiped out');
    await eventually(() => textsOf(anna.chat(bens))).toHaveLength(1);
    const second = await restart(anna, { isDown: true, maxSyncEventsLimit: 0 });
    await bens.messageOperations.delete({ localMessage: doomed, options: { hard: true } });
    second.line.meddle = () => new Promise(() => {});
    await comeBack(second);

    const third = await restart(second, { isDown: true });
    third.line.meddle = (send, name) => (name === 'queryChannels' ? new Promise(() => {}) : send());
    await comeBack(third);
    await eventually(() => textsOf(third.chat(bens))).toEqual([]);
  });

  test('the stored reactions are announced when the service cannot be asked', async () => {
    const { anna, ben, bens } = await pair();
    const { id } = await say(bens, 'Hello');
    for (const type of ['like', 'love'])
      await bens.messageOperations.addReaction({ messageId: id, reaction: { type } });
    await eventually(() => anna.chat(bens).messagePaginator.getItem(id)?.latest_reactions).toHaveLength(2);
    const { client } = await restart(anna, { isDown: true });
    const heard: (Reaction[] | undefined)[] = [];
    client.on('offline_reactions.queried', ({ offlineReactions }) => heard.push(offlineReactions));

    await expect(client.queryReactionsAndHydrate({ id }, { filter: { type: 'like' } })).rejects.toThrow();
    expect(heard).toMatchObject([[{ type: 'like', message_id: id, user: { id: ben.id, name: 'Ben' } }]]);
  });
});

describe('the queue', () => {
  test('what was done without a connection shows after a restart, and then happens once and in order', async () => {
    const { anna, bens } = await pair();
    const annas = anna.chat(bens);
    const [kept, regretted] = [await say(annas, 'Kept'), await say(annas, 'Regretted')];
    anna.line.goDown();
    const like = { messageId: kept.id, reaction: { type: 'like' } };
    const operations = annas.messageOperations;
    const one = compose(annas, 'One');
    queued(operations.send({ localMessage: one }));
    queued(operations.addReaction(like));
    queued(operations.deleteReaction({ messageId: kept.id, type: 'like' }));
    queued(operations.update({ localMessage: { ...one, text: 'One, better' } }));
    queued(operations.addReaction(like));
    queued(operations.delete({ localMessage: regretted }));
    queued(operations.update({ localMessage: { ...kept, text: 'Kept well' } }));
    queued(operations.send({ localMessage: compose(annas, 'Two') }));
    await anna.db.flush();
    const queue = await anna.db.getPendingTasks();

    const again = await restart(anna, { isDown: true });
    // Were it stored anew, the next end of the app could lose a part of it.
    await again.db.flush();
    expect(await again.db.getPendingTasks()).toEqual(queue);
    const shown = again.chat(bens);
    expect(statesOf(shown)).toEqual([
      'Kept well: received',
      'undefined: received',
      'One, better: sending',
      'Two: sending',
    ]);
    expect(shown.messagePaginator.getItem(kept.id)?.own_reactions).toHaveLength(1);
    await comeBack(again);

    await eventually(() => tasksOf(again)).toEqual([]);
    expect(again.line.requests.filter((name) => /Message$|Reaction$/.test(name))).toEqual([
      ...['sendMessage', 'addReaction', 'deleteReaction'],
      ...['addReaction', 'deleteMessage', 'updateMessage', 'sendMessage'],
    ]);
    await eventually(() => textsOf(bens)).toEqual(['Kept well', undefined, 'One, better', 'Two']);
    expect(bens.messagePaginator.getItem(kept.id)?.latest_reactions).toHaveLength(1);
  });

  test('a refused message holds up nothing, stays as failed across restarts, and goes out when retried', async () => {
    const { anna, bens } = await pair();
    anna.line.goDown();
    const annas = anna.chat(bens);
    const refused = compose(annas, 'Refused');
    queued(annas.messageOperations.send({ localMessage: refused }));
    queued(annas.messageOperations.addReaction({ messageId: 'nothing', reaction: { type: 'like' } }));
    queued(annas.messageOperations.send({ localMessage: compose(annas, 'Fine') }));
    let sends = 0;
    // The second one meets a server that stumbles, which is no refusal.
    anna.line.meddle = (send, name) =>
      name === 'sendMessage' && sends < 2
        ? Promise.reject(new RequestError('No.', [403, 500][sends++]!))
        : send();
    await comeBack(anna);
    await eventually(() => textsOf(bens)).toEqual(['Fine']);
    await eventually(() => tasksOf(anna)).toEqual(['send-message']);

    const again = await restart(anna);
    expect(statesOf(again.chat(bens))).toEqual(['Fine: received', 'Refused: failed']);
    await again.chat(bens).messageOperations.retry({ localMessage: refused });
    await eventually(() => textsOf(bens)).toEqual(['Fine', 'Refused']);
    await eventually(() => tasksOf(again)).toEqual([]);
  });

  test('a message that was reworded while it waited keeps its new words when it is refused', async () => {
    const { anna, bens } = await pair();
    anna.line.goDown();
    const { messageOperations } = anna.chat(bens);
    const localMessage = compose(anna.chat(bens), 'At six', { parent_id: 'nothing', show_in_channel: true });
    queued(messageOperations.send({ localMessage }));
    const edit = messageOperations.update({ localMessage: { ...localMessage, text: 'At seven' } });
    anna.line.isDown = false;
    await edit;
    await eventually(() => tasksOf(anna)).toEqual(['send-message']);

    expect(statesOf((await restart(anna)).chat(bens))).toEqual(['At seven: failed']);
  });

  test('replies that wait or have failed stand in their thread after a restart', async () => {
    const { anna, bens } = await pair();
    const parentMessage = await say(bens, 'Parent');
    await say(bens, 'Earlier', { parent_id: parentMessage.id });
    const reply = (text: string) => say(anna.chat(bens), text, { parent_id: parentMessage.id });
    anna.line.meddle = (send, name) =>
      name === 'sendMessage' ? Promise.reject(new RequestError('No.', 403)) : send();
    await expect(reply('Refused')).rejects.toThrow();
    anna.line.goDown();
    queued(reply('Waiting'));

    const again = await restart(anna, { isDown: true });
    const thread = again.client.threads.ensure({ channel: again.chat(bens), parentMessage });
    expect(statesOf(thread)).toEqual(['Refused: failed', 'Waiting: sending']);
    await comeBack(again);
    await thread.reload();
    await eventually(() => statesOf(thread)?.sort()).toEqual([
      'Earlier: received',
      'Refused: failed',
      'Waiting: received',
    ]);
  });

  test('a message that waits while its writer is removed from the chat does not pass for sent', async () => {
    const { anna, bens } = await pair();
    const channel = anna.chat(bens);
    anna.line.goDown();
    await eventually(() => anna.client.wsConnection.isHealthy).toBe(false);
    const sending = channel.messageOperations.send({ localMessage: compose(channel, 'Too late') });
    const refused = expect(sending).rejects.toThrow();
    await bens.removeMembers({ members: [anna.id] });
    await comeBack(anna);
    await refused;
    await eventually(() => tasksOf(anna)).toEqual([]);
  });

  test('a failed message that is removed stays away', async () => {
    const { anna, bens } = await pair();
    const localMessage = compose(anna.chat(bens), 'Refused', { parent_id: 'nothing', show_in_channel: true });
    await expect(anna.chat(bens).messageOperations.send({ localMessage })).rejects.toThrow();

    await anna.db.handleRemoveMessage({ messageId: localMessage.id });

    expect(textsOf((await restart(anna)).chat(bens))).toEqual([]);
  });

  test.each<[string, (scene: Awaited<ReturnType<typeof pair>>, id: string) => unknown]>([
    [
      'it is taken out of its list',
      ({ anna, bens }, id) => anna.chat(bens).messagePaginator.removeItem({ id }),
    ],
    [
      'its writer is removed from the chat and let in again',
      async ({ anna, bens }) => {
        await bens.removeMembers({ members: [anna.id] });
        await eventually(() => anna.chat(bens).initialized).toBe(false);
        await bens.addMembers({ members: [anna.id] });
        await eventually(() => anna.chat(bens).initialized).toBe(true);
      },
    ],
    [
      'it had arrived after all, and is no longer among the newest',
      async ({ anna, ben, bens }, id) => {
        await anna.client.api.write('sendMessage', { cid: bens.cid!, id, content: { text: 'Arrived' } });
        await family().fill(ben, bens, 25);
        await eventually(() => textsOf(anna.chat(bens))).toHaveLength(26);
      },
    ],
  ])('a restart does not bring back a failure that was gone because %s', async (_, happen) => {
    const scene = await pair();
    const { anna, bens } = scene;
    const failuresOf = (phone: Started) =>
      statesOf(phone.chat(bens))?.filter((state) => state.endsWith('failed'));
    const localMessage = compose(anna.chat(bens), 'Refused', { parent_id: 'nothing', show_in_channel: true });
    await expect(anna.chat(bens).messageOperations.send({ localMessage })).rejects.toThrow();
    expect(failuresOf(anna)).toEqual(['Refused: failed']);

    await happen(scene, localMessage.id);

    expect(failuresOf(anna)).toEqual([]);
    expect(failuresOf(await restart(anna, { isDown: true }))).toEqual([]);
  });

  test('a waiting message that is deleted is not sent, and is deleted if it had arrived unnoticed', async () => {
    const { anna, bens } = await pair();
    const annas = anna.chat(bens);
    const [arrived, unsent] = [compose(annas, 'Arrived'), compose(annas, 'Unsent')];
    anna.line.holdFrames();
    const answered = anna.line.holdAnswer('sendMessage');
    queued(annas.messageOperations.send({ localMessage: arrived }));
    await answered;
    anna.line.goDown();
    queued(annas.messageOperations.send({ localMessage: unsent }));
    for (const localMessage of [arrived, unsent]) await annas.messageOperations.delete({ localMessage });
    expect(textsOf(annas)).toEqual([]);

    const again = await restart(anna);

    await eventually(() => tasksOf(again)).toEqual([]);
    await eventually(() => bens.messagePaginator.items?.map(({ type }) => type)).toEqual(['deleted']);
  });

  test('a file is uploaded after the restart, ahead of its message', async () => {
    const { anna, bens } = await pair();
    const uploaded = await family().server.upload(anna.person);
    anna.line.goDown();
    const { attachmentManager } = anna.chat(bens).messageComposer;
    attachmentManager.upsertAttachments([makeLocalAttachment('pending', { type: 'text/plain' })]);
    queued(anna.chat(bens).messageComposer.send());

    const again = await restart(anna, { isDown: true });
    vi.spyOn(again.line, 'upload').mockResolvedValue({ file: uploaded, size: 1 });
    await comeBack(again);

    await eventually(() => bens.messagePaginator.items?.[0]?.attachments?.[0]?.asset_url).toContain(uploaded);
  });

  /** Types and leaves the chat, which saves at once. */
  function leaveWith({ messageComposer }: { messageComposer: MessageComposer }, text: string) {
    const leave = messageComposer.registerSubscriptions();
    messageComposer.textComposer.handleChange({ text, selection: { start: 0, end: 0 } });
    leave();
  }

  test('a draft waits on when its answer is lost or the server cannot keep it, and not when its chat or thread is gone', async () => {
    const { anna, bens } = await pair();
    const annas = anna.chat(bens);
    const parentMessage = compose(annas, 'Gone');
    leaveWith(anna.client.threads.ensure({ channel: annas, parentMessage }), 'Dear');
    await eventually(() => anna.line.requests).toContain('saveDraft');
    await eventually(() => tasksOf(anna)).toEqual([]);
    leaveWith(annas, 'Dear '.repeat(10_000));
    await eventually(() => anna.line.requests.filter((name) => name === 'saveDraft')).toHaveLength(2);
    await anna.db.flush();
    expect(await tasksOf(anna)).toEqual(['create-draft']);
    leaveWith(annas, 'Dear');
    await eventually(() => tasksOf(anna)).toEqual([]);
    anna.line.loseAnswer('saveDraft');
    leaveWith(annas, 'Dear Ben');
    await eventually(() => annas.draft.getLatestValue().draft?.message?.text).toBe('Dear Ben');
    expect(await tasksOf(anna)).toEqual(['create-draft']);
  });

  test('only the latest draft waits; it returns to its composer and reaches the service', async () => {
    const { anna, bens } = await pair();
    const parentMessage = await say(bens, 'Parent');
    anna.line.goDown();
    for (const text of ['First', 'Second']) leaveWith(anna.chat(bens), text);
    leaveWith(anna.client.threads.ensure({ channel: anna.chat(bens), parentMessage }), 'Reply');
    await anna.db.flush();

    const again = await restart(anna, { isDown: true });
    expect(await tasksOf(again)).toEqual(['create-draft', 'create-draft']);
    expect(again.chat(bens).messageComposer.textComposer.text).toBe('Second');
    await comeBack(again);

    await eventually(() => tasksOf(again)).toEqual([]);
    const chat = await family().server.call(anna.person, 'watchChannel', { id: bens.id, message_limit: 1 });
    const thread = await family().server.call(anna.person, 'getThread', {
      parent_id: parentMessage.id,
      message_limit: 1,
    });
    expect([chat.draft?.message?.text, thread.draft?.message?.text]).toEqual(['Second', 'Reply']);
  });

  test('a chat that was read without a connection stays read, and the service hears of it', async () => {
    const { anna, bens } = await pair();
    const { id } = await say(bens, 'Hello');
    await eventually(() => anna.chat(bens).countUnread()).toBe(1);
    anna.line.goDown();
    anna.client.messageDeliveryReporter.throttledMarkRead(anna.chat(bens));

    const again = await restart(anna, { isDown: true });
    expect(again.chat(bens).countUnread()).toBe(0);
    await comeBack(again);
    await eventually(() => bens.state.read[anna.id]?.last_read_message_id).toBe(id);
  });
});

describe('whose store it is', () => {
  test.each(['the same client', 'a new client'])(
    'the next person on %s gets neither the chats nor the queue',
    async (where) => {
      const { anna, ben, bens } = await pair();
      const secret = await createGroup(anna, [await family().connect('Carla')], 'Surprise party');
      anna.line.goDown();
      queued(say(anna.chat(bens), 'From Anna'));
      queued(say(secret, 'Do not tell Ben'));
      await anna.db.flush();
      await anna.client.disconnectUser();

      let next = anna;
      if (where === 'a new client') next = await start(ben.person);
      else {
        anna.line.isDown = false;
        await anna.client.connectUser(ben.person, () => family().server.refresh(ben.person));
        await anna.db.init(ben.id);
      }
      await next.list.reload();
      await say(next.chat(bens), 'From Ben');

      expect(next.db.state.getLatestValue()).toEqual({ initialized: true, userId: ben.id });
      expect(next.list.state.getLatestValue().items).toEqual([next.chat(bens)]);
      await eventually(() => textsOf(bens)).toEqual(['From Ben']);
      expect(['Surprise party', 'Do not tell Ben'].filter((words) => file.holds(words))).toEqual([]);
    },
  );

  test('a token of somebody else than the assumed user ends the start, and leaves store and queue alone', async () => {
    const { anna, ben, bens } = await pair();
    anna.line.goDown();
    queued(say(anna.chat(bens), 'From Anna'));
    const mistaken = await restart(
      { ...anna, person: { ...anna.person, chatToken: ben.person.chatToken } },
      { isDown: true },
    );

    mistaken.line.isDown = false;
    await expect(mistaken.connected).rejects.toThrow();
    expect(mistaken.client.userId).toBeUndefined();

    await restart(anna);
    await eventually(() => bens.messagePaginator.items).toMatchObject([
      { text: 'From Anna', user: { id: anna.id } },
    ]);
  });

  test('a file that the app deleted on signing out is made anew for the same user', async () => {
    const { anna, bens } = await pair();
    await anna.db.flush();
    await anna.client.disconnectUser();
    file.delete();

    await anna.client.connectUser(anna.person, anna.person.chatToken);
    await anna.db.init(anna.id);
    await say(await open(anna, bens), 'Back again');

    expect(textsOf((await restart(anna, { isDown: true })).chat(bens))).toEqual(['Back again']);
  });

  test('signing out and in again keeps the chats, the queue and what was typed last', async () => {
    const { anna, bens } = await pair();
    anna.line.goDown();
    queued(say(anna.chat(bens), 'Waiting'));
    const { textComposer } = anna.chat(bens).messageComposer;
    textComposer.handleChange({ text: 'Half a th', selection: { start: 9, end: 9 } });
    await anna.client.disconnectUser();
    await eventually(() => tasksOf(anna)).toEqual(['send-message', 'create-draft']);

    queued(anna.client.connectUser(anna.person, () => family().server.refresh(anna.person)));
    await eventually(() => statesOf(anna.chat(bens))).toEqual(['Waiting: sending']);
    await comeBack(anna);
    await eventually(() => textsOf(bens)).toEqual(['Waiting']);
  });
});

test('a write that fails is made up for by the next, and actions go on meanwhile', async () => {
  const { anna, bens } = await pair();
  const full = [vi.spyOn(anna.db, 'executeSqlBatch'), vi.spyOn(anna.db, 'addPendingTask')];
  for (const spy of full) spy.mockRejectedValue(new Error('database or disk is full'));
  await say(anna.chat(bens), 'Sent all the same');
  await anna.db.flush();
  expect(file.holds('Sent all the same')).toBe(false);

  for (const spy of full) spy.mockRestore();
  expect(textsOf((await restart(anna, { isDown: true })).chat(bens))).toEqual(['Sent all the same']);
});

test('a store that the app empties while it is in use leaves no half chats, and keeps what is queued from then on', async () => {
  const { anna, bens } = await pair();
  await say(bens, 'Earlier');
  await eventually(() => textsOf(anna.chat(bens))).toEqual(['Earlier']);
  await anna.db.flush();

  await anna.db.resetDB();
  await say(anna.chat(bens), 'Since');
  anna.line.goDown();
  queued(say(anna.chat(bens), 'Waiting'));
  const again = await restart(anna);

  await eventually(() => textsOf(bens)).toEqual(['Earlier', 'Since', 'Waiting']);
  await again.list.reload();
  await eventually(() => textsOf(again.chat(bens))).toEqual(['Earlier', 'Since', 'Waiting']);
});

// Last, since it moves the server's clock.
test.each([250, 0])(
  'a message that went by age leaves the file (at most %i changes)',
  async (maxSyncEventsLimit) => {
    const { anna, bens } = await pair();
    const { id: message_id } = await say(bens, 'Long ago');
    await anna.client.api.write('markRead', { cid: bens.cid!, message_id });
    await eventually(() => file.holds('Long ago')).toBe(true);
    await file.kill(anna.client);

    await clock.advance(30 * 3_600_000);
    await family().server.refresh(anna.person);
    await eventually(() => textsOf(bens)).toEqual([]);
    const again = await start(anna.person, { maxSyncEventsLimit });

    await eventually(() => file.holds('Long ago')).toBe(false);
    expect(textsOf(again.chat(bens))).toEqual([]);
  },
);
