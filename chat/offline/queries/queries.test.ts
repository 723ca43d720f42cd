/*
 * Runs the offline store's queries against a real database and checks what comes back through the
 * same store object. Before each test one channel is filled with a message, its reactions, a mark,
 * a location, a draft, members and a read state, and tests build on that shared content. Small
 * builders make the records, and `read` fetches the channel as ann sees it. Where a call must
 * change nothing, a dump of the tables before and after is compared.
 */
import { nowNs, type PendingTask, type StoredMessage } from '../../../clients/chat';
import { StoreFile } from '../../../testing/offlineStore';
import { OfflineStoreApis as db } from '../OfflineStoreApis';
import { SqliteClient } from '../SqliteClient';
import { TABLE_NAMES } from '../sql/schema';
import { convertFilterSortToQuery } from './channelQueries';
import { upsertLocation } from './writeMessages';

const cid = 'messaging:family';
const userId = 'ann';
const ann = { id: 'ann', name: 'Ann' };
const ben = { id: 'ben', name: 'Ben' };
/** Above 2^53, as today's times are. */
const at = (step: number) => 1_700_000_000_000_000_000 + step * 256;

/**
 * The fields are spread last, so they win over these defaults. Times passed through `at` lie 256
 * apart, the distance between neighbouring doubles at that size; a step of 1 would round to the
 * same number.
 */
const message = (id: string, fields?: Partial<StoredMessage>) => ({
  id,
  cid,
  user: ben,
  created_at: at(1),
  ...fields,
});
const reaction = (type: string, user = ann, step = 1) => ({
  created_at: at(step),
  message_id: 'first',
  type,
  user,
  user_id: user.id,
});
/**
 * The text doubles as the message id, so drafts with different texts are different messages.
 * Without `parent_id` it is the channel's own draft.
 */
const draft = (text: string, parent_id?: string) => ({
  channel_cid: cid,
  message: { id: text, text },
  parent_id,
});
/**
 * It has no `end_at`, so it does not count as a live location until a test adds one.
 */
const place = { channel_cid: cid, latitude: 1.5, longitude: 2.5, message_id: 'first', user_id: 'ben' };
/**
 * Ann's two reactions must come back as `own_reactions`, ben's must not. The mark is by zoe, for
 * whom no user record is given.
 */
const first = message('first', {
  latest_reactions: [reaction('like', ann, 1), reaction('love', ann, 2), reaction('like', ben, 3)],
  mark_groups: { played: { latest_by: [{ created_at: at(1), user_id: 'zoe' }] } },
  reaction_groups: { like: { count: 2 } },
  reminder: { channel_cid: cid, created_at: at(1), message_id: 'first', updated_at: at(1), user_id: userId },
  shared_location: place,
  text: 'Hello',
});
const task = (type: string, fields?: Partial<PendingTask>) => ({
  channelId: 'family',
  channelType: 'messaging',
  payload: { type },
  type,
  ...fields,
});

/**
 * Draft, membership and own reactions depend on the user asked for, here ann. The `!` holds only
 * while the channel is stored.
 */
const read = async () => (await db.getChannels({ channelIds: [cid], userId }))[0]!;
const readFirst = async () => (await read()).messages.find(({ id }) => id === 'first')!;
const reactions = async () =>
  (await readFirst()).latest_reactions?.map((each) => `${each.user?.id} ${each.type}`);
/**
 * Maps each table name to its rows, so two equal dumps mean that a call left no trace in these
 * tables.
 */
const dump = async () =>
  Object.fromEntries(
    await Promise.all(
      TABLE_NAMES.map(async (name) => [name, await SqliteClient.executeSql(`SELECT * FROM ${name}`)]),
    ),
  );

// Ann is missing from `members` and comes only as `membership`, so storing has to add her. The
// returned function is the teardown that removes the store's file.
beforeEach(async () => {
  const file = new StoreFile();
  await SqliteClient.initializeDatabase();
  const entry = {
    channel: { cid, frozen: true, name: 'Family', own_capabilities: ['send-message'], truncated_by: ben },
    draft: draft('Unsent'),
    members: [{ created_at: at(2), user: ben, user_id: 'ben' }],
    membership: { created_at: at(1), pinned_at: at(5), user: ann },
    messages: [first],
    read: [{ unread_messages: 3, user: ann }],
  };
  // The entry without a channel must be skipped without harming the next one, and the flag is what
  // lets the messages in.
  await db.upsertChannels({ channels: [{}, entry], isLatestMessagesSet: true });
  return () => file.remove();
});

describe('channels', () => {
  test('a channel comes back whole', async () => {
    // Booleans of the channel come back as 1, and `truncated_by` only as an id. Ben precedes ann
    // since members are sorted by newest `created_at`, at(2) before at(1). A read without a time
    // gets 0.
    expect(await read()).toMatchObject({
      channel: { frozen: 1, name: 'Family', own_capabilities: ['send-message'], truncated_by_id: 'ben' },
      draft: { channel: { cid }, message: { text: 'Unsent' } },
      members: [{ user: ben }, { user: ann }],
      membership: { pinned_at: at(5), user_id: userId },
      messages: [
        {
          ...first,
          attachments: [],
          own_reactions: [{ type: 'like' }, { type: 'love' }],
          poll_id: '',
          user: { ...ben, banned: false, role: 'user' },
        },
      ],
      read: [{ last_read: 0, unread_messages: 3, user: ann }],
    });
  });

  test('storing it again keeps its messages, and adds none without the flag', async () => {
    // This record has no `frozen`, so the stored 1 must survive, while the name is replaced.
    await db.upsertChannels({ channels: [{ channel: { cid, name: 'Us' }, messages: [message('second')] }] });
    expect(await read()).toMatchObject({ channel: { frozen: 1, name: 'Us' }, messages: [{ id: 'first' }] });
  });

  test('they come in the order asked for, each with its 25 newest messages', async () => {
    await db.upsertChannelData({ channel: { cid: 'other' } });
    const messages = Array.from({ length: 30 }, (_, step) =>
      message(`${step}`, { cid: 'other', created_at: at(step) }),
    );
    // Stored newest first, so the ascending order expected below cannot stem from the order of
    // insertion.
    await db.upsertMessages({ messages: [...messages].reverse() });

    const entries = await db.getChannels({ channelIds: ['other', 'unknown', cid], userId });

    // Of the steps 0 to 29 the newest 25 are 5 to 29, hence `slice(5)`. The unknown cid leaves no
    // gap in the list.
    expect(entries.map((entry) => entry.messages.map(({ id }) => id))).toEqual([
      messages.slice(5).map(({ id }) => id),
      ['first'],
    ]);
    // An empty list means no channels, whereas leaving the list out of `selectChannels` means all
    // of them.
    expect(await db.getChannels({ channelIds: [], userId })).toEqual([]);
  });

  test('deleting one takes what hangs on it; the draft that stays does not fail the others', async () => {
    await db.upsertChannelData({ channel: { cid: 'other' } });
    // This is one statement on `channels`; the rows of messages, members and the like go along
    // with it in the database.
    await db.deleteChannel({ cid });

    // The names keep the order of `TABLE_NAMES`, so the expected list follows that order too.
    const filled = Object.entries<unknown[]>(await dump()).filter(([, rows]) => rows.length > 0);
    expect(filled.map(([name]) => name)).toEqual(['channels', 'draft', 'draftMessage', 'reads', 'users']);
    // The draft row of the deleted channel is still there, but results are built from channel
    // rows, so only 'other' appears.
    expect(await db.getChannels({ channelIds: [cid, 'other'], userId })).toHaveLength(1);
    expect(await db.getDraft({ cid, userId })).toBeNull();
    expect([await db.channelExists({ cid }), await db.getAllChannelIds()]).toEqual([false, ['other']]);
  });

  test('only a live location that has not ended is active', async () => {
    // A missing end is not live, and at(1) is long past. The middle one ends 1e12 nanoseconds from
    // now, about 17 minutes.
    for (const [end_at, count] of [
      [undefined, 0],
      [nowNs() + 1e12, 1],
      [at(1), 0],
    ] as const) {
      // The message id stays the same, so each round replaces the location: the count falls back
      // from 1 to 0.
      await upsertLocation({ location: { ...place, end_at } });
      expect((await read()).active_live_locations).toHaveLength(count);
    }
  });

  test('a query finds its latest list, and a faulty predefined filter counts as none', async () => {
    // A limit of 0 is a real limit and not a missing one: the channel found below has no messages
    // although 'first' is stored.
    const query = { filters: { type: 'messaging' }, options: { message_limit: 0 } };
    const predefinedFilter = { filter: {}, name: 'mine' };
    const ask = () => db.getChannelsForFilterSort({ ...query, userId });
    // Null means that this query was never stored; a stored query without channels gives an empty
    // list instead.
    expect(await ask()).toBeNull();
    await db.upsertCidsForQuery({ ...query, cids: [], predefinedFilter });
    expect(await ask()).toEqual({ channels: [], predefinedFilter });

    await db.upsertCidsForQuery({ ...query, cids: [cid] });
    // In turn: no text, broken JSON, JSON null, no `filter`, and a `sort` of the wrong kind. The
    // channels must still come with each of them.
    for (const text of [null, '{', 'null', '{"name":"a"}', '{"name":"a","filter":{},"sort":1}']) {
      await SqliteClient.executeSql('UPDATE channelQueries SET predefinedFilter = ?', [text]);
      expect(await ask()).toMatchObject({ channels: [{ messages: [] }], predefinedFilter: undefined });
    }
  });

  // Filters keep the order of their keys, so `{"a":2,"b":1}` would be another key. The two options
  // come out in a fixed order, whatever order they were given in.
  test.each([
    [{}, '-'],
    [{ filters: { b: 1, a: 2 }, sort: [] }, '{"b":1,"a":2}-[]'],
    [
      { filters: { a: 1 }, options: { sort_values: null, predefined_filter: 'p' } },
      'predefined-{"predefined_filter":"p","sort_values":null}-',
    ],
  ])('the key of %j', (query, inner) => {
    // The key is itself a JSON string: for an empty query it is a hyphen within double quotes.
    expect(convertFilterSortToQuery(query)).toBe(JSON.stringify(inner));
  });
});

describe('messages', () => {
  test('a reply is stored only when it shows in the channel', async () => {
    // The flag serves as the id, so the list below shows directly which reply was kept.
    const messages = [false, true].map((show_in_channel) =>
      message(`${show_in_channel}`, { created_at: at(2), parent_id: 'first', show_in_channel }),
    );
    await db.upsertMessages({ messages });
    expect((await read()).messages.map(({ id }) => id)).toEqual(['first', 'true']);
  });

  test('an upsert keeps what the record lacks, and an update clears it', async () => {
    // An explicit null is written, but the missing `text` leaves 'Hello' in place.
    await db.upsertMessages({ messages: [message('first', { reaction_groups: null })] });
    expect(await readFirst()).toMatchObject({ reaction_groups: null, text: 'Hello' });
    // The same record as an update resets what it leaves out: `text` becomes null and
    // `reaction_groups` an empty object.
    await db.updateMessage({ message: message('first') });
    expect(await readFirst()).toMatchObject({ reaction_groups: {}, text: null });
    // There is no row to update, so no statement is returned either.
    expect(await db.updateMessage({ message: message('unknown') })).toEqual([]);
  });

  test('a poll comes with its message and with the draft that quotes it', async () => {
    const poll = { id: 'poll', is_closed: true, name: 'Where?', options: [{ id: 'sea' }] };
    // Storing the draft also stores the quoted message with its poll, which is how 'first' itself
    // gains one.
    const quoted_message = message('first', { poll, poll_id: 'poll' });
    await db.upsertDraft({ draft: { ...draft('About that'), quoted_message } });
    // The second record knows only the count; name, options and `is_closed` must survive from the
    // first.
    await db.upsertPoll({ poll: { id: 'poll', vote_count: 2 } });

    const { draft: stored, messages } = await read();
    // What neither record gave is filled with defaults, such as one vote per user.
    const expected = {
      ...poll,
      allow_answers: false,
      is_closed: 1,
      max_votes_allowed: 1,
      own_votes: [],
      vote_count: 2,
    };
    expect(messages[0]?.poll).toMatchObject(expected);
    expect(messages[0]?.poll).not.toHaveProperty('name_i18n');
    expect(stored?.quoted_message?.poll).toMatchObject(expected);
  });

  test('deleting softly, for oneself, and up to a time', async () => {
    await db.upsertMessages({ messages: [2, 3].map((step) => message(`${step}`, { created_at: at(step) })) });
    await db.softDeleteMessage({ id: '2' });
    await db.softDeleteMessage({ deleteForMe: true, id: '3' });
    // The bound is inclusive: 'first' was created exactly at at(1) and goes, while at(2) and at(3)
    // stay.
    await db.deleteMessagesForChannel({ cid, truncated_at: at(1) });
    // Deleting for oneself sets a flag but no `deleted_at`; both ways turn the type into
    // 'deleted'.
    expect((await read()).messages).toMatchObject([
      { deleted_at: expect.any(Number), deleted_for_me: 0, type: 'deleted' },
      { deleted_at: undefined, deleted_for_me: 1, type: 'deleted' },
    ]);
    await db.deleteMessagesForChannel({ cid });
    expect((await read()).messages).toEqual([]);
  });

  test('reactions are added, replaced and deleted for one user, and never for a message that is not stored', async () => {
    await db.insertReaction({ message: first, reaction: reaction('wow', ben) });
    await db.deleteReaction({ message: first, reaction: reaction('like', ben) });
    expect(await reactions()).toEqual(['ann like', 'ann love', 'ben wow']);
    // An update removes ann's like and love before 'sad' is stored, and leaves ben's reaction
    // alone. The groups are taken from the message passed along.
    await db.updateReaction({
      message: message('first', { reaction_groups: { sad: {} } }),
      reaction: reaction('sad'),
    });
    expect(await reactions()).toEqual(['ann sad', 'ben wow']);
    expect((await readFirst()).reaction_groups).toEqual({ sad: {} });

    const before = await dump();
    // The reaction's own `message_id` decides. Even the groups of 'first' stay `{ sad: {} }`,
    // although the message passed here carries others.
    await db.insertReaction({ message: first, reaction: { ...reaction('wow'), message_id: 'unknown' } });
    expect(await dump()).toEqual(before);
  });

  // The numbers are the steps of the reactions in `first`: 1 and 3 are likes, 2 is the love.
  // Without filter and sort the store gives null instead of a list.
  test.each([
    [{}, null],
    [{ filters: { type: 'love' } }, [2]],
    [{ filters: { type: { $eq: 'like' } }, sort: [{ direction: 1, field: 'created_at' }] }, [1, 3]],
    [{ limit: 2, sort: [{ direction: -1, field: 'created_at' }] }, [3, 2]],
  ])('the reactions for %j', async (query, steps) => {
    const found = await db.getReactionsForFilterSort({ ...query, messageId: 'first' });
    expect(found?.map(({ created_at }) => created_at)).toEqual(steps?.map(at));
  });

  test('marks come newest first, with the id of a user who is not stored', async () => {
    const mark = { created_at: at(2), message_id: 'first', type: 'played', user_id: 'otto' };
    const own_marks = [mark];
    // The mark is at(2) and so precedes zoe's at(1), which came in with the `mark_groups` of
    // `first`.
    await db.insertMessageMark({
      mark,
      message: message('first', { own_marks }),
      user: { id: 'otto', name: 'Otto' },
    });

    expect(await db.getMessageMarks({ messageId: 'first' })).toMatchObject([
      { ...mark, user: { name: 'Otto' } },
      { user: { id: 'zoe' } },
    ]);
    expect(await db.getMessageMarks({ filter: { type: 'seen' }, limit: 1, messageId: 'first' })).toEqual([]);
    // The message passed above had no `mark_groups`, so the stored ones are kept.
    expect(await readFirst()).toMatchObject({ mark_groups: first.mark_groups, own_marks });
  });

  test("a channel's draft and those of its threads leave each other alone", async () => {
    // A null parent asks for the channel's own draft, an id for that of a thread.
    const texts = () =>
      Promise.all(
        [null, 'a', 'b'].map(
          async (parent_id) => (await db.getDraft({ cid, parent_id, userId }))?.message.text,
        ),
      );
    // 'Newer' has no parent and must replace only the 'Unsent' stored before the test.
    for (const each of [draft('In a', 'a'), draft('In b', 'b'), draft('Newer')])
      await db.upsertDraft({ draft: each });
    expect(await texts()).toEqual(['Newer', 'In a', 'In b']);

    await db.deleteDraft({ cid, parent_id: 'a' });
    expect(await texts()).toEqual(['Newer', undefined, 'In b']);
    // Without a parent only the channel's own draft goes; it must not be read as every draft of
    // the channel.
    await db.deleteDraft({ cid });
    expect(await texts()).toEqual([undefined, undefined, 'In b']);
    // The draft of thread 'b' is still stored, yet must not show up as the channel's.
    expect((await read()).draft).toBeUndefined();
  });
});

test('the settings and the sync status of a user share a row without harm', async () => {
  const both = (id: string) =>
    Promise.all([db.getAppSettings({ userId: id }), db.getLastSyncedAt({ userId: id })]);
  // The settings are written between two sync times, so either write would reveal itself if it
  // cleared the other's column.
  await db.upsertUserSyncStatus({ lastSyncedAt: 'then', userId });
  await db.upsertAppSettings({ appSettings: { a: 1 }, userId });
  await db.upsertUserSyncStatus({ lastSyncedAt: 'now', userId });
  // For a user without a row the settings are null, but the sync time is undefined.
  expect([await both(userId), await both('ben')]).toEqual([
    [{ a: 1 }, 'now'],
    [null, undefined],
  ]);
});

describe('pending tasks', () => {
  const types = async () => (await db.getPendingTasks()).map(({ threadId = '', type }) => threadId + type);

  test('of the drafts of one place only the latest waits', async () => {
    const tasks = [
      task('create-draft'),
      task('create-draft', { threadId: 't:' }),
      task('x'),
      task('delete-draft'),
    ];
    // Added one after another, because the order of adding decides which task is the latest.
    // Deleting the channel's draft replaces creating it; the thread's task is for another place.
    for (const each of tasks) await db.addPendingTask(each);
    expect(await types()).toEqual(['t:create-draft', 'x', 'delete-draft']);
  });

  test('a rewritten one keeps its place; they go by id, by message or by content', async () => {
    const removers = [];
    // The ids run from 1 to 5, and the two 'b' tasks have the same content.
    for (const type of ['a', 'b', 'b', 'c', 'd'])
      removers.push(await db.addPendingTask(task(type, { messageId: type })));
    // The id in the new task is ignored: the row stays 1, and keeps `messageId` 'a' since the new
    // task names none.
    await db.updatePendingTask({ id: 1, task: task('z', { id: 9 }) });
    // The function returned by adding removes by content, so this one call takes both ids 2 and 3.
    await removers[1]!();
    await db.dropPendingTasks({ messageId: 'c' });
    expect(await db.getPendingTasks()).toEqual([
      task('z', { id: 1, messageId: 'a' }),
      task('d', { id: 5, messageId: 'd' }),
    ]);
    await db.deletePendingTask({ id: 1 });
    expect(await types()).toEqual(['d']);
  });

  test('a key that is no column does not reach the statement', async () => {
    // Column names cannot be bound as parameters, so keys have to be matched with the known
    // columns. The odd one is dropped and the task is stored without it.
    await db.addPendingTask({ ...task('a'), 'id) SELECT 1; --': 1 } as PendingTask);
    expect(await db.getPendingTasks({ type: ['a', 'b'] })).toEqual(await db.getPendingTasks());
    // Were the odd key used, task 'a' would match; with it dropped, `type` 'b' finds nothing.
    expect(await db.getPendingTasks({ type: 'b', '1 OR type': 'a' } as object)).toEqual([]);
    expect(await types()).toEqual(['a']);
  });
});

/**
 * Typed as `never`, it fits wherever a key is required.
 */
const absent = undefined as never;

// Several cases give one part of a composite key and leave out the other, such as a reaction with
// its user but no type. Half a key must count as none.
test.each([
  ['deleteChannel', () => db.deleteChannel({ cid: absent })],
  ['deleteMember', () => db.deleteMember({ cid, member: {} })],
  ['deleteMessage', () => db.deleteMessage({ id: absent })],
  ['deleteMessagesForChannel', () => db.deleteMessagesForChannel({ cid: absent })],
  ['softDeleteMessage', () => db.softDeleteMessage({ id: absent })],
  ['updateMessage', () => db.updateMessage({ message: message(absent) })],
  ['deleteDraft', () => db.deleteDraft({ cid: absent })],
  ['insertReaction', () => db.insertReaction({ message: message('x'), reaction: { message_id: absent } })],
  [
    'updateReaction',
    () => db.updateReaction({ message: first, reaction: { message_id: 'first', type: 'sad' } }),
  ],
  [
    'deleteReaction',
    () => db.deleteReaction({ message: first, reaction: { message_id: 'first', user_id: userId } }),
  ],
  [
    'insertMessageMark',
    () => db.insertMessageMark({ mark: {} as never, message: message('x', { own_marks: [] }) }),
  ],
  ['updatePendingTask', () => db.updatePendingTask({ id: absent, task: task('b') })],
  ['deletePendingTask', () => db.deletePendingTask({ id: absent })],
  ['dropPendingTasks', () => db.dropPendingTasks({ messageId: absent })],
])('%s without its key runs nothing', async (_, run) => {
  // Gives the pending task cases a row that they could change or delete.
  await db.addPendingTask(task('a'));
  const before = await dump();
  expect(await run()).toEqual([]);
  expect(await dump()).toEqual(before);
});

test('a task without a channel or a payload goes, and takes no other with it', async () => {
  await db.addPendingTask(task('create-draft'));
  // With neither channel nor payload it must not count as a draft of the same place as the task
  // before.
  const remove = await db.addPendingTask({ payload: undefined, type: 'create-draft' });
  await remove();
  expect(await db.getPendingTasks()).toMatchObject([{ channelId: 'family' }]);
});

test('without `execute` nothing changes until the statements are run together', async () => {
  const before = await dump();
  const execute = false;
  // With `execute` false each call only returns its statements, which can then be joined into one
  // batch.
  const lists = await Promise.all([
    db.deleteMessage({ execute, id: 'first' }),
    db.deleteMember({ cid, execute, member: { user_id: 'ben' } }),
    db.upsertChannels({
      channels: [{ channel: { cid }, draft: draft('New'), messages: [message('second')] }],
      execute,
    }),
    db.upsertMessages({ execute, messages: [message('third')] }),
  ]);
  expect(await dump()).toEqual(before);

  await SqliteClient.executeSqlBatch(lists.flat());
  // 'second' is missing because its channel was stored without the flag for latest messages, while
  // 'third' came through `upsertMessages`.
  expect(await read()).toMatchObject({
    draft: { message: { text: 'New' } },
    members: [{ user_id: userId }],
    messages: [{ id: 'third' }],
  });
});
