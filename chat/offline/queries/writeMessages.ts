/*
 * Turns changes to messages, reactions, marks, polls and locations into parameterised SQL and
 * hands it to the runner. A writer first reports its input, then maps the records to rows with the
 * mappers under `rows`, builds statements from those rows and passes them on together with
 * `execute`. Writers that find rows by key return an empty list when `lacksKey` finds a key
 * missing. Order inside a batch matters: parents and users go before the rows that refer to them,
 * and a delete goes before the upsert that replaces its row.
 */
import {
  nowNs,
  type OfflineStorage,
  type StoredLocation,
  type StoredMessage,
  type StoredReaction,
  type StoredUser,
  type Write,
} from '../../../clients/chat';
import {
  mapMarkGroupsToStorable,
  mapMessageMarkToStorable,
  mapReactionToStorable,
  mapReminderToStorable,
  mapSharedLocationToStorable,
} from '../rows/messageParts';
import { mapMessageToStorable } from '../rows/messages';
import { mapUserToStorable } from '../rows/people';
import { mapPollToStorable } from '../rows/polls';
import { toJson } from '../rows/values';
import {
  createDeleteQuery,
  createUpdateQuery,
  createUpsertQuery,
  createUpsertQueryIfParentExists,
} from '../sql/builders';
import { lacksKey, report, runBatch, runSingle, selectRows } from './run';

/**
 * Gives a list of one statement or none, so callers can spread it into a batch and a missing user
 * simply adds nothing.
 */
export const userUpserts = (user?: StoredUser | null) =>
  user ? [createUpsertQuery('users', mapUserToStorable(user))] : [];

/**
 * Own reactions come last, so a reaction that stands in both lists is upserted twice and its own
 * copy is written second.
 */
const reactionsOf = ({ latest_reactions, own_reactions }: StoredMessage) => [
  ...(latest_reactions ?? []),
  ...(own_reactions ?? []),
];

const reactionUpsert = (reaction: StoredReaction) =>
  createUpsertQuery('reactions', mapReactionToStorable(reaction));

/**
 * One statement for each entry in the `latest_by` lists; a message without mark groups adds none.
 */
const markUpserts = (message: StoredMessage) =>
  mapMarkGroupsToStorable(message).map((row) => createUpsertQuery('messageMarks', row));

const storedMessage = (id: string) => ({ column: 'id', table: 'messages', value: id }) as const;

/**
 * For writers that get a reaction on its own and can't assume its message is stored.
 * `upsertMessages` and `updateMessage` don't need the guard, because they write or look up the
 * message first.
 */
const guardedReactionUpsert = (reaction: StoredReaction) =>
  createUpsertQueryIfParentExists(
    'reactions',
    mapReactionToStorable(reaction),
    storedMessage(reaction.message_id),
  );

/**
 * Null groups are turned into an absent value, since `toJson(null)` would store the text "null".
 * The update keeps absent values, so a message without groups clears the column.
 */
const groupsUpdate = (id: string, { reaction_groups }: StoredMessage) =>
  createUpdateQuery('messages', { reactionGroups: toJson(reaction_groups ?? undefined) }, { id });

export const upsertMessages: OfflineStorage['upsertMessages'] = async ({ execute, messages = [] }) => {
  // Thread replies are left out unless they are also shown in the channel: a reply with
  // `parent_id` 'p' is dropped when `show_in_channel` is false and kept when it is true. Nothing
  // that belongs to a dropped reply is written either.
  const shown = messages.filter(({ parent_id, show_in_channel }) => !parent_id || show_in_channel);
  report('upsertMessages', { messages: shown });
  // Collects one field over the kept messages and skips those where it is null or absent, so the
  // mappers below get real records.
  const present = <Key extends keyof StoredMessage>(key: Key) =>
    shown
      .map((message) => message[key])
      .filter((value): value is NonNullable<typeof value> => Boolean(value));
  // The messages come first, so that the rows which refer to them find them.
  const queries = [
    ...shown.map((message) => createUpsertQuery('messages', mapMessageToStorable(message))),
    ...shown
      .flatMap((message) => [message, ...reactionsOf(message)])
      .flatMap(({ user }) => userUpserts(user)),
    ...shown.flatMap(reactionsOf).map(reactionUpsert),
    ...present('poll').map((poll) => createUpsertQuery('poll', mapPollToStorable(poll))),
    ...present('reminder').map((reminder) => createUpsertQuery('reminders', mapReminderToStorable(reminder))),
    ...present('shared_location').map((place) =>
      createUpsertQuery('locations', mapSharedLocationToStorable(place)),
    ),
    ...shown.flatMap(markUpserts),
  ];
  return runBatch(queries, execute);
};

/** Reactions and marks that the record no longer holds stay stored. */
export const updateMessage: OfflineStorage['updateMessage'] = async ({ execute, message }) => {
  report('updateMessage', { message });
  const { id } = message;
  // Updating a row that isn't there changes nothing, but the reaction and mark upserts below carry
  // no guard of their own. The whole batch is therefore dropped when the message is not stored.
  if (lacksKey(id) || (await selectRows('messages', { id })).length === 0) return [];
  // The update covers every mapped column, so a field missing from `message` clears its column.
  // Pass the full record, not a partial one.
  const queries = [
    createUpdateQuery('messages', mapMessageToStorable(message), { id }),
    ...userUpserts(message.user),
    ...reactionsOf(message).flatMap((reaction) => [...userUpserts(reaction.user), reactionUpsert(reaction)]),
    ...markUpserts(message),
  ];
  return runBatch(queries, execute);
};

export const deleteMessage: OfflineStorage['hardDeleteMessage'] = async ({ execute, id }) => {
  report('deleteMessage', { id });
  // The key check has to come before the delete: an undefined `id` would be left out of the WHERE
  // clause, and the statement would then empty the table.
  return lacksKey(id) ? [] : runBatch([createDeleteQuery('messages', { id })], execute);
};

/** The row keeps its text, attachments, reactions and marks. */
export const softDeleteMessage: OfflineStorage['softDeleteMessage'] = async (input) => {
  const { deleteForMe = false, execute, id } = input;
  report('softDeleteMessage', { deleteForMe, id });
  // The type becomes 'deleted' either way. Deleting only for the current user writes null to
  // `deletedAt`, which also clears an earlier time, while deleting for everyone stamps the present
  // time in nanoseconds.
  const changes = { type: 'deleted', deletedForMe: deleteForMe, deletedAt: deleteForMe ? null : nowNs() };
  return lacksKey(id) ? [] : runSingle(createUpdateQuery('messages', changes, { id }), execute);
};

export const deleteMessagesForChannel: OfflineStorage['deleteMessagesForChannel'] = async (input) => {
  const { cid, execute, truncated_at } = input;
  report('deleteMessagesForChannel', { cid, truncated_at });
  if (lacksKey(cid)) return [];
  // Written by hand because the builders only compare with `=` and `in`. The bound is inclusive:
  // with `truncated_at` 100, a message created at 100 goes and one created at 101 stays. Without a
  // truncation time, everything created up to now goes.
  return runSingle(
    ['DELETE FROM messages WHERE cid = ? AND createdAt <= ?', [cid, truncated_at ?? nowNs()]],
    execute,
  );
};

export const upsertPoll: OfflineStorage['upsertPoll'] = async ({ execute, poll }) => {
  report('upsertPoll', { poll });
  return runBatch([createUpsertQuery('poll', mapPollToStorable(poll))], execute);
};

export const upsertLocation: Write<{ location: StoredLocation }> = async ({ execute, location }) => {
  report('upsertLocation', { location });
  return runBatch([createUpsertQuery('locations', mapSharedLocationToStorable(location))], execute);
};

export const insertReaction: OfflineStorage['insertReaction'] = async ({ execute, message, reaction }) => {
  report('insertReaction', { message, reaction });
  if (lacksKey(reaction.message_id)) return [];
  // When the message is not stored, the guard skips the reaction and the update matches no row, so
  // the batch has no effect.
  return runBatch([guardedReactionUpsert(reaction), groupsUpdate(reaction.message_id, message)], execute);
};

export const updateReaction: OfflineStorage['updateReaction'] = async ({ execute, message, reaction }) => {
  report('updateReaction', { message, reaction });
  const { message_id: messageId, user_id: userId } = reaction;
  if (lacksKey(messageId, userId, message.id)) return [];
  // The delete names no type, so a user's 'like' is replaced by a new 'love' instead of staying
  // beside it. It must run before the upsert, or it would remove the new row. Groups are written
  // only when the message carries them; otherwise the stored ones stay.
  const queries = [
    ...userUpserts(reaction.user),
    createDeleteQuery('reactions', { messageId, userId }),
    guardedReactionUpsert(reaction),
    ...(message.reaction_groups ? [groupsUpdate(message.id, message)] : []),
  ];
  return runBatch(queries, execute);
};

export const deleteReaction: OfflineStorage['deleteReaction'] = async ({ execute, message, reaction }) => {
  report('deleteReaction', { message, reaction });
  const { message_id: messageId, type, user_id: userId } = reaction;
  if (!message || lacksKey(messageId, type, userId, message.id)) return [];
  // Here the type is part of the condition, so other reactions of the same user on the message
  // stay. The groups are always written, and are cleared when the message has none.
  const queries = [
    createDeleteQuery('reactions', { messageId, type, userId }),
    groupsUpdate(message.id, message),
  ];
  return runBatch(queries, execute);
};

export const insertMessageMark: OfflineStorage['insertMessageMark'] = async ({
  execute,
  mark,
  message,
  user,
}) => {
  report('insertMessageMark', { mark, message, user });
  const { message_id: id } = mark;
  if (lacksKey(id)) return [];
  // The message is mapped only to get these two JSON texts; no other field of it is written.
  const { markGroups, ownMarks } = mapMessageToStorable(message);
  // An update clears columns whose value is absent, so only those that have a value may become
  // keys here.
  const changes = { ...(markGroups ? { markGroups } : {}), ...(ownMarks ? { ownMarks } : {}) };
  // Without any change the update is left out, since its SET list would be empty and the SQL
  // invalid. The user is written even when the guard skips the mark.
  const queries = [
    ...userUpserts(user),
    createUpsertQueryIfParentExists('messageMarks', mapMessageMarkToStorable(mark), storedMessage(id)),
    ...(markGroups || ownMarks ? [createUpdateQuery('messages', changes, { id })] : []),
  ];
  return runBatch(queries, execute);
};
