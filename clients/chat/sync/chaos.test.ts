/*
 * Puts real clients and a server process through random failures, then checks that nothing
 * acknowledged was lost and that everybody agrees. `stir` drives both tests: phones take random
 * turns while lines fail and the server is killed, until all are healed and connected. The first
 * test then compares the phones with the database and with newly connected clients, and a
 * `Diarist` adds a phone whose offline store is ended and reopened. The second compares poll
 * counts and votes. Both draw from one `dice`, so the choices of the second depend on whether the
 * first has run.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import Database from 'better-sqlite3';
import pLimit from 'p-limit';
import { StoreFile } from '../../../testing/offlineStore';
import { noNetworkError } from '../../shared';
import type { ChannelPaginator } from '../channels/ChannelPaginator';
import type { ChatChannel } from '../channels/ChatChannel';
import type { ClientPoll } from '../polls/ClientPoll';
import type { Message } from '../records';
import { compose, createGroup, listOf, open, type Phone, RealFamily, sendPoll } from '../testing/realFamily';
import { startStored } from '../testing/startStored';

// CHAOS_SEED and CHAOS_SECONDS give other and longer runs. The seed fixes the choices, not the timing.
const SEED = Number(process.env.CHAOS_SEED ?? 1);
/**
 * `stir` divides this among `KILLS + 1` rounds. With 4 seconds and 2 kills a round has about 1333
 * ms, which a roll then stretches or shortens to between 667 and 2000 ms.
 */
const DURATION_MS = Number(process.env.CHAOS_SECONDS ?? 4) * 1000;
const KILLS = 2;
/** A chat that the random actions leave alone. */
const DIARY = 'Diary';

/**
 * A small generator that can be seeded, which `Math.random` cannot. The same seed gives the same
 * row of rolls, though the order in which concurrent actions draw from it still depends on timing.
 */
class Dice {
  constructor(private state: number) {}

  roll(): number {
    // `Math.imul` keeps the low 32 bits, which a plain product would lose to rounding, and `>>> 0`
    // makes the result unsigned, so a roll is at least 0 and below 1. Seed 1 gives 1015568748, a
    // first roll of about 0.236.
    this.state = (Math.imul(this.state, 1664525) + 1013904223) >>> 0;
    return this.state / 2 ** 32;
  }

  /**
   * Gives `undefined` for an empty list, which callers have to expect. A roll is used up even
   * then.
   */
  pick<T>(items: readonly T[]): T | undefined {
    return items[Math.floor(this.roll() * items.length)];
  }
}

/**
 * `message` is one that the service has received, by whomever, and `own` is one by the phone's
 * user. Both are missing in a chat without such messages, so actions check before they use them.
 */
interface Turn {
  phone: Phone;
  other: Phone;
  channel: ChatChannel;
  message?: Message;
  own?: Message;
}

const dice = new Dice(SEED);
/**
 * Filled only after a send has succeeded. These messages must be in the database at the end,
 * however often the server was killed.
 */
const acknowledged: Message[] = [];
/** Messages and channels whose deletion was tried, whatever the answer. */
const doomed = new Set<string>();
const lists = new Map<Phone, ChannelPaginator>();

const channelsOf = (phone: Phone) => lists.get(phone)?.state.getLatestValue().items ?? [];

async function send(channel: ChatChannel, fields?: Partial<Message>) {
  const localMessage = compose(channel, `said ${dice.roll()}`, fields);
  await channel.messageOperations.send({ localMessage });
  // Not reached when the send fails, so a message whose answer was lost is not counted as
  // acknowledged, even if the server has stored it.
  acknowledged.push(localMessage);
}

const pollsOf = (channel: ChatChannel) =>
  (channel.messagePaginator.items ?? []).flatMap(
    ({ poll_id }) => channel.getClient().polls.fromState(poll_id) ?? [],
  );

/** Presses one option, as the card does, or now and then writes a comment. */
async function answer(poll?: ClientPoll) {
  if (!poll) return;
  const { options, ownVotesByOptionId } = poll.state.getLatestValue();
  const { id } = dice.pick(options)!;
  // An option that already has a vote of this user is taken back, another one is voted for, so
  // repeated turns go both ways.
  const own = ownVotesByOptionId[id];
  if (dice.roll() < 0.1) await poll.addAnswer(`commented ${dice.roll()}`);
  else await (own ? poll.removeVote(own.id) : poll.castVote(id));
}

const POLL_RULES = [
  { allow_answers: true },
  { allow_answers: true, voting_visibility: 'anonymous' },
  { enforce_unique_vote: false, max_votes_allowed: '2' },
  { enforce_unique_vote: false, voting_visibility: 'anonymous' },
] as const;

/** Each with its weight. */
const ACTIONS: [number, (turn: Turn) => unknown][] = [
  [30, ({ channel }) => send(channel)],
  [5, ({ channel, message }) => send(channel, { quoted_message_id: message?.id })],
  [
    3,
    ({ channel, message }) => send(channel, { parent_id: message?.id, show_in_channel: dice.roll() < 0.5 }),
  ],
  [
    8,
    ({ channel, own }) =>
      own && channel.messageOperations.update({ localMessage: { ...own, text: `edited ${dice.roll()}` } }),
  ],
  [4, ({ channel, own }) => own && channel.messageOperations.delete({ localMessage: own })],
  [
    2,
    ({ channel, message }) =>
      message &&
      channel.messageOperations.delete({ localMessage: message, options: { delete_for_me: true } }),
  ],
  [
    4,
    ({ channel, own }) =>
      own &&
      doomed.add(own.id) &&
      channel.messageOperations.delete({ localMessage: own, options: { hard: true } }),
  ],
  [
    10,
    ({ channel, message }) =>
      message &&
      channel.messageOperations.addReaction({
        messageId: message.id,
        reaction: { type: dice.pick(['like', 'love'])! },
        options: { enforce_unique: dice.roll() < 0.5 },
      }),
  ],
  [
    4,
    ({ channel, message }) =>
      message && channel.messageOperations.deleteReaction({ messageId: message.id, type: 'like' }),
  ],
  [4, ({ channel }) => sendPoll(channel, dice.pick(POLL_RULES))],
  [15, ({ channel }) => answer(dice.pick(pollsOf(channel)))],
  [2, ({ phone, message }) => message && phone.client.pinMessage(message)],
  [5, ({ phone, channel }) => phone.client.messageDeliveryReporter.throttledMarkRead(channel)],
  [2, ({ channel, message }) => message && channel.markUnread({ message_id: message.id })],
  [5, ({ channel, other }) => channel.addMembers({ members: [other.id] })],
  // The creator stays, because a group goes with its last member.
  [
    2,
    ({ channel, other }) =>
      other.id !== channel.data?.created_by?.id && channel.removeMembers({ members: [other.id] }),
  ],
  [2, ({ channel }) => channel.updatePartial({ set: { name: `named ${dice.roll()}` } })],
  [2, ({ channel }) => (dice.roll() < 0.5 ? channel.mute() : channel.unmute())],
  [0.5, ({ phone, other }) => createGroup(phone, [other])],
  [
    0.5,
    ({ phone, other }) =>
      phone.client
        .channel('messaging', undefined, { members: [{ user_id: phone.id }, { user_id: other.id }] })
        .watch(),
  ],
  [0.2, ({ channel }) => doomed.add(channel.cid!) && channel.delete()],
  [4, ({ channel }) => channel.messagePaginator.toTail()],
  [
    2,
    ({ channel, message }) =>
      message && channel.messagePaginator.jumpToMessage(message.quoted_message_id ?? message.id),
  ],
  [1, ({ channel }) => channel.watch()],
  [1, ({ phone }) => lists.get(phone)?.reload()],
];
/**
 * The weights add up to 118.2, so they are shares of that sum and not percentages. A new action
 * can be added without changing the others.
 */
const TOTAL_WEIGHT = ACTIONS.reduce((sum, [weight]) => sum + weight, 0);

/**
 * Walks down the list and takes off weights until the roll is used up. A roll of 0.27 starts at
 * about 31.9: sending takes 30 and leaves 1.9, the quoted message takes 5 and goes below zero, so
 * that one is picked.
 */
function pickAction() {
  let left = dice.roll() * TOTAL_WEIGHT;
  return ACTIONS.find(([weight]) => {
    left -= weight;
    return left <= 0;
  })![1];
}

async function act(phone: Phone, other: Phone) {
  // The diary is left out because its content is compared with the entries of the `Diarist`, and a
  // stray message would break that.
  const channel = dice.pick(channelsOf(phone).filter(({ data }) => data?.name !== DIARY));
  if (!channel) return;
  // Messages that are still being sent or have failed are left out, since the server may not know
  // their ids.
  const stored = channel.messagePaginator.items?.filter(({ status }) => status === 'received') ?? [];
  const own = dice.pick(stored.filter(({ user }) => user?.id === phone.id));
  await pickAction()({ phone, other, channel, message: dice.pick(stored), own });
}

/**
 * Undoes both lasting disturbances, a line that is down and frames that are held. It does no harm
 * to a phone that has neither.
 */
const heal = ({ line }: Phone) => {
  line.isDown = false;
  line.releaseFrames();
};

/**
 * Three of the six are `heal`, so half of the picks repair a phone. Without them more and more
 * lines would stay down until the end of the run.
 */
const DISTURBANCES: ((phone: Phone) => void)[] = [
  ({ line }) => line.cutSocket(),
  ({ line }) => line.goDown(),
  ({ line }) => line.holdFrames(),
  heal,
  heal,
  heal,
];

async function delayOrLose<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  // The request is sent before anything is lost, so an error thrown below stands for a lost
  // answer: the server may have done the work while the phone believes that it failed. Retrying
  // must then not do it twice.
  const answer = await send();
  if (dice.roll() < 0.3) await sleep(dice.roll() * 150);
  if (dice.roll() < 0.1) throw noNetworkError();
  return answer;
}

/** Takes its time like a photo, and is not always lucky. */
async function upload(message: Message): Promise<Message> {
  await sleep(dice.roll() * 50);
  if (dice.roll() < 0.2) throw noNetworkError();
  return message;
}

async function showEverything(phone: Phone) {
  // The list is made once for a phone and kept, so that a later call checks the one that went
  // through the failures and not a new one.
  const list = lists.get(phone) ?? listOf(phone, 3);
  lists.set(phone, list);
  phone.client.polls.registerSubscriptions();
  while (list.state.getLatestValue().hasMoreTail) await list.toTail();
  for (const { messagePaginator } of channelsOf(phone)) {
    // A random jump may have left the list at an old message, so loading begins again from the
    // latest and goes on until no page is left.
    await messagePaginator.jumpToTheLatestMessage();
    while (messagePaginator.hasMoreTail) await messagePaginator.toTail();
  }
}

/** What failed is retried, as a person would, and thrown away when the service refuses it. */
async function settleFailed(phone: Phone) {
  for (const { messagePaginator, messageOperations } of channelsOf(phone)) {
    // `filter` makes a new array, so the loop is not disturbed when a retry or a removal changes
    // the list.
    for (const localMessage of messagePaginator.items?.filter(({ status }) => status !== 'received') ?? []) {
      await messageOperations.retry({ localMessage }).catch(() => messagePaginator.removeItem(localMessage));
    }
  }
}

/**
 * Gathers the state that two clients of one person must agree on, as plain values that `toEqual`
 * can compare in depth.
 */
function viewOf(phone: Phone) {
  return channelsOf(phone).map((channel) => {
    const { cid, state, messagePaginator } = channel;
    const polls = pollsOf(channel).map((poll) => poll.state.getLatestValue());
    const { data, members, watchers, membership, muteStatus, read } = state;
    return {
      cid,
      data,
      members,
      watchers,
      membership,
      muteStatus,
      read,
      polls,
      messages: messagePaginator.items,
    };
  });
}

/**
 * Reduces the view to what `storedOutlineOf` can read from the database. Members are sorted here
 * because the query sorts them too, and an empty or missing text becomes null to match NULL.
 */
const outlineOf = (phone: Phone) =>
  Object.fromEntries(
    viewOf(phone).map(({ cid, members, messages }) => [
      cid,
      { members: Object.keys(members).sort(), messages: messages?.map(({ id, text }) => [id, text || null]) },
    ]),
  );

/**
 * `raw` gives rows as arrays, so a message is a pair of id and text as in `outlineOf`. One that
 * this user deleted for themselves keeps its place but has no text.
 */
function storedOutlineOf(database: Database.Database, userId: string) {
  const cids = database.prepare('SELECT cid FROM members WHERE user_id = ?').pluck().all(userId);
  const members = database.prepare('SELECT user_id FROM members WHERE cid = ? ORDER BY user_id').pluck();
  const messages = database.prepare(`
    SELECT id, iif(id IN (SELECT message_id FROM deleted_for_me WHERE user_id = ?), NULL, body ->> 'text')
    FROM messages WHERE cid = ? AND in_channel ORDER BY position`);
  return Object.fromEntries(
    cids.map((cid) => [cid, { members: members.all(cid), messages: messages.raw().all(userId, cid) }]),
  );
}

type Stored = Awaited<ReturnType<typeof startStored>>;

/** A phone with an offline store that is ended at random moments. It keeps a diary, and knows what that must say. */
class Diarist {
  /**
   * What the diary must say in the end. Entries are changed when an action is begun, not when it
   * succeeds, because the offline store has to carry it through in any case.
   */
  readonly entries: { id: string; text: string; reactions: string[] }[] = [];
  restarts = 0;
  /**
   * One turn at a time, so that a restart does not fall between an action and the writing of its
   * task.
   */
  private readonly inTurn = pLimit(1);

  constructor(
    private readonly family: RealFamily,
    private readonly file: StoreFile,
    readonly phone: Stored,
    private readonly diaryId: string,
  ) {}

  /** Settles when the action is queued: the promises of an app that was ended never do. */
  takeTurn(other: Phone): Promise<void> {
    return this.inTurn(async () => {
      // One turn in ten is a restart, half of those with the line down. Half of all turns write in
      // the diary, and the remaining four in ten are random actions elsewhere.
      const roll = dice.roll();
      if (roll < 0.1) return this.restart(dice.roll() < 0.5);
      // Not awaited, because the action may be waiting for a client that is ended later. Waiting
      // for the outbox is enough: what is written there can outlive a restart.
      (roll < 0.6 ? this.write() : act(this.phone, other)).catch(() => {});
      await this.phone.db.outbox?.whenWritten();
    });
  }

  async restart(isDown: boolean): Promise<void> {
    const { family, file, phone } = this;
    // Kept from the old line, because the restarted phone gets a new one that would otherwise lose
    // no answers.
    const { meddle } = phone.line;
    await file.kill(phone.client);
    const maxSyncEventsLimit = dice.pick([5, 250]);
    const next = await startStored(family, file, phone.person, { isDown, maxSyncEventsLimit });
    next.line.meddle = meddle;
    // The new client is copied into the old object, since `phones` and the keys of `lists` refer
    // to that object. Arguments are evaluated from left to right, so `listOf` already sees the new
    // client.
    lists.set(Object.assign(phone, next), listOf(phone, 3));
    phone.client.polls.registerSubscriptions();
    this.restarts += 1;
  }

  private write(): Promise<void> {
    const diary = this.phone.client.channel('messaging', this.diaryId);
    const operations = diary.messageOperations;
    // Taken from the last three entries, so that edits and reactions often hit a message whose
    // sending is still queued.
    const entry = dice.pick(this.entries.slice(-3));
    const text = `wrote ${dice.roll()}`;
    const roll = dice.roll();
    // No entry has this id and none is changed here. The tasks queued behind it must still get
    // through.
    if (roll < 0.05) return operations.addReaction({ messageId: 'refused', reaction: { type: 'like' } });
    // Of the rolls, 0.05 to 0.5 write a new entry, up to 0.7 edit one and the rest switch a
    // reaction. As long as there is no entry, everything from 0.05 on writes one.
    if (!entry || roll < 0.5) {
      const localMessage = compose(diary, text);
      this.entries.push({ id: localMessage.id, text, reactions: [] });
      return operations.send({ localMessage, prepare: dice.roll() < 0.2 ? upload : undefined });
    }
    if (roll < 0.7) {
      entry.text = text;
      const localMessage = compose(diary, text, { id: entry.id });
      return operations.update({ localMessage, prepare: dice.roll() < 0.5 ? upload : undefined });
    }
    // Turned over before the request, so the branch below reads the wanted state: a like that is
    // now expected is added, otherwise it is removed.
    entry.reactions = entry.reactions.length > 0 ? [] : ['like'];
    return entry.reactions.length > 0
      ? operations.addReaction({ messageId: entry.id, reaction: { type: 'like' } })
      : operations.deleteReaction({ messageId: entry.id, type: 'like' });
  }
}

/** Lets `phones` take turns while their lines fail and the server is killed, until `everyone` is connected again. */
async function stir(family: RealFamily, phones: Phone[], everyone: Phone[], takeTurn: () => Promise<void>) {
  for (const { line } of phones) line.meddle = delayOrLose;
  const actions: Promise<unknown>[] = [];
  for (let round = 0; round <= KILLS; round++) {
    const end = Date.now() + (DURATION_MS / (KILLS + 1)) * (0.5 + dice.roll());
    // A busy machine gets through fewer actions, and must not pass for having done none.
    for (let turn = 0; turn < 150 || Date.now() < end; turn++) {
      // Turns overlap, as nobody waits for one before starting the next. Errors are swallowed
      // because failing is part of the run; what counts is the state at the end.
      actions.push(takeTurn().catch(() => {}));
      if (dice.roll() < 0.1) dice.pick(DISTURBANCES)!(dice.pick(phones)!);
      await sleep(3);
    }
    // No kill follows the last round, so two kills separate three rounds.
    if (round === KILLS) break;
    await family.server.kill();
    await family.server.start();
  }

  const calm = () => {
    for (const phone of everyone) {
      phone.line.meddle = (send) => send();
      heal(phone);
    }
  };
  // The lines are healed before the wait, so that actions still under way can come to an end.
  calm();
  await Promise.all(actions);
  // A last restart may have brought a line that is down.
  calm();
  await expect.poll(() => everyone.every(({ client }) => client.wsConnection.isHealthy)).toBe(true);
}

test(`phones that were cut off end like one that was never there before (seed ${SEED})`, {
  timeout: DURATION_MS + 120_000,
}, async () => {
  const family = await RealFamily.start({ childProcess: true });
  onTestFinished(() => family.close());
  // Spied on but not silenced, so errors are still printed. The last check of this test requires
  // that there were none.
  const logged = vi.spyOn(console, 'error');
  onTestFinished(() => logged.mockRestore());
  const options = { messagePaginator: { pageSize: 10 } };
  const phones: Phone[] = [];
  for (const name of ['Anna', 'Ben', 'Carla', 'Dora']) phones.push(await family.connect(name, options));
  // A client that is ended in the middle of a write complains of it.
  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {});
  onTestFinished(() => warned.mockRestore());
  const file = new StoreFile();
  onTestFinished(() => file.cutOff(() => family.disconnectAll()).then(() => file.remove()));
  const stored = await startStored(family, file, await family.server.admit('Emil'));
  await stored.connected;
  const diary = await createGroup(stored, phones, DIARY);
  const diarist = new Diarist(family, file, stored, diary.id!);
  phones.push(stored);
  // Five phones at this point, so five groups that everybody is in, besides the diary.
  for (const phone of phones)
    await createGroup(
      phone,
      phones.filter((other) => other !== phone),
    );
  phones.push(
    await family.connect(await family.server.secondPhone(phones[0]!.person), {
      messagePaginator: { pageSize: 5, maxLoadedItems: 12 },
    }),
  );
  const sleeper = await family.connect(await family.server.secondPhone(phones[1]!.person));
  const everyone = [...phones, sleeper];
  for (const phone of everyone) await showEverything(phone);

  await stored.db.flush();

  // Ben's second phone takes no turns and stays down until `stir` calms everyone, so it has the
  // whole run to catch up with at once.
  sleeper.line.goDown();
  await stir(family, phones, everyone, () => {
    // `phones` already contains `stored`, so it is in this list twice and gets two turns in seven.
    // `other` may turn out to be the same phone.
    const [phone, other] = [dice.pick([...phones, stored])!, dice.pick(phones)!];
    return phone === stored ? diarist.takeTurn(other) : act(phone, other);
  });
  // A task marked as failed will not leave the queue by itself and is not waited for. `Object`
  // turns a missing payload into an empty object, on which `Reflect.get` does not throw.
  const waiting = async () =>
    (await stored.db.getPendingTasks()).filter(({ payload }) => !Reflect.get(Object(payload), 'hasFailed'));
  await expect.poll(waiting, { timeout: 60_000 }).toEqual([]);
  await lists.get(stored)?.reload();
  for (const phone of phones) {
    await phone.client.channelManager.recover();
    await showEverything(phone);
    await settleFailed(phone);
  }

  const database = new Database(family.server.databaseFile, { readonly: true });
  onTestFinished(() => void database.close());
  const storedIds = new Set(database.prepare('SELECT id FROM messages').pluck().all());
  // A message may be missing when its own deletion, that of its chat or that of its thread's
  // parent was tried. Anything else that was acknowledged and is not stored is lost.
  const lost = acknowledged.filter(
    ({ id, cid, parent_id = '' }) =>
      !storedIds.has(id) && ![id, cid, parent_id].some((owner) => doomed.has(owner)),
  );
  expect(lost).toEqual([]);
  // Keeps the check above from passing because hardly anything was sent.
  expect(acknowledged.length).toBeGreaterThan(20);

  for (const phone of everyone) {
    // A client of the same person that has seen none of the failures. Where the old phone differs
    // from it, a change was missed or wrongly applied.
    const fresh = await family.connect(phone.person);
    await vi.waitFor(
      async () => {
        // Loaded anew on every attempt, because late events may still be changing both sides.
        await Promise.all([showEverything(phone), showEverything(fresh)]);
        expect(outlineOf(phone)).toEqual(storedOutlineOf(database, phone.id));
        expect(viewOf(phone)).toEqual(viewOf(fresh));
      },
      { timeout: 15_000 },
    );
  }
  // The order is compared too, so edits and reactions must not have moved an entry, and none may
  // be there twice.
  const written = stored.client.channel('messaging', diary.id).messagePaginator.items ?? [];
  expect(
    written.map(({ id, text, own_reactions }) => ({
      id,
      text,
      reactions: own_reactions?.map(({ type }) => type),
    })),
  ).toEqual(diarist.entries);
  expect(warned.mock.calls.filter(([, error]) => !String(error).includes('connection is not open'))).toEqual(
    [],
  );
  // Shows that the offline store was really put to the test, with at least four restarts.
  expect(diarist.restarts).toBeGreaterThan(3);

  // The file alone says the same, as far as it reaches.
  const newestOf = (phone: Phone) =>
    viewOf(phone).map(({ polls, watchers, members, messages, ...view }) => ({
      ...view,
      members: Object.keys(members),
      messages: messages?.slice(-25),
    }));
  // Closed before the view is taken, so no event can change it between here and the restart.
  await stored.client.closeConnection();
  const newest = newestOf(stored);
  await stored.db.flush();
  // Starts with the line down, so what is shown now can come only from the file.
  await diarist.restart(true);
  await stored.db.flush();
  expect(newestOf(stored)).toEqual(newest);
  expect(logged).not.toHaveBeenCalled();
});

test(`twenty people who vote at once all end with the database's counts (seed ${SEED})`, {
  timeout: DURATION_MS + 120_000,
}, async () => {
  const family = await RealFamily.start({ childProcess: true });
  onTestFinished(() => family.close());
  const phones: Phone[] = [];
  // Twenty people whose votes overlap, so the counts change through the answers to one's own votes
  // and through events about the others' at the same time.
  for (let count = 0; count < 20; count++) phones.push(await family.connect(`Voter ${count}`));
  const group = await createGroup(phones[0]!, phones.slice(1));
  for (const rules of POLL_RULES) await sendPoll(group, rules);
  const channels = await Promise.all(phones.map((phone) => open(phone, group)));
  for (const { client } of phones) client.polls.registerSubscriptions();

  await stir(family, phones, phones, () => answer(dice.pick(pollsOf(dice.pick(channels)!))));

  const database = new Database(family.server.databaseFile, { readonly: true });
  onTestFinished(() => void database.close());
  const counts = database
    .prepare("SELECT option_id, count(*) FROM poll_votes WHERE option_id != '' GROUP BY 1")
    .raw();
  const own = database.prepare('SELECT id FROM poll_votes WHERE user_id = ? ORDER BY id').pluck();
  // Makes sure that votes on at least seven options are there to compare.
  expect(counts.all().length).toBeGreaterThan(6);
  await vi.waitFor(
    () => {
      for (const channel of channels) {
        const states = pollsOf(channel).map(({ state }) => state.getLatestValue());
        const shown = states.flatMap((state) => Object.entries(state.vote_counts_by_option));
        const owned = states.flatMap((state) => [
          ...Object.values(state.ownVotesByOptionId),
          state.ownAnswer,
        ]);
        // Both sides are pairs of option and count. `sort` compares them as text that begins with
        // the option's id, to match the order of the grouped rows.
        expect(shown.sort()).toEqual(counts.all());
        // The empty array makes `flatMap` drop a missing answer, so only votes that exist are
        // compared with the user's rows.
        expect(owned.flatMap((vote) => vote?.id ?? []).sort()).toEqual(own.all(channel.getClient().userId));
      }
    },
    { timeout: 15_000 },
  );
});
