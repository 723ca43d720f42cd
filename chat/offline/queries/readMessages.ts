/*
 * Reads messages with what belongs to them, as well as reactions, marks and live locations by
 * themselves. For a channel list the messages are selected first; their ids and poll ids then
 * drive one select each for reactions, polls and reminders, and the mapper joins the pieces in
 * memory. That avoids a round of queries per message.
 */
import {
  DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT,
  nowNs,
  type OfflineStorage,
  type StoredReactionQuery,
} from '../../../clients/chat';
import { mapStorableToReaction, mapStorableToSharedLocation } from '../rows/messageParts';
import { mapStorableToMessage } from '../rows/messages';
import { mapStorableToUser, type RowWithUser } from '../rows/people';
import { mapStorableToRequiredTimestamp } from '../rows/values';
import { SqliteClient } from '../SqliteClient';
import { questionMarksFor } from '../sql/builders';
import type { Row } from '../sql/schema';
import { groupRows, report, selectJoined, selectRows } from './run';

/**
 * Applies only when the limit is undefined; an explicit null passes through as no limit.
 */
const DEFAULT_REACTION_LIMIT = 25;

type MessageRow = RowWithUser<'messages'>;

/** The newest of each channel, all oldest first. */
export function selectMessagesForChannels(cids: string[], limit = DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT) {
  report('selectMessagesForChannels', { cids, limit });
  // Numbers restart at 1 in each channel with its newest message. With 30 messages and a limit of
  // 25, the numbers 1 to 25 are kept, and the outer query turns them to oldest first.
  const numbered = 'ROW_NUMBER() OVER (PARTITION BY cid ORDER BY createdAt DESC) RowNum';
  const from = `(SELECT *, ${numbered} FROM messages WHERE cid in (${questionMarksFor(cids)}))`;
  // The cids are bound before the limit, since the subquery's question marks come first in the
  // text. `RowNum` is no column of the table, so it does not reach the result.
  return selectJoined<MessageRow>({ from, table: 'messages' }, 'WHERE RowNum <= ? ORDER BY a.createdAt ASC', [
    ...cids,
    limit,
  ]);
}

export async function selectMessageForId(id?: string | null) {
  report('selectMessagesForId', { id });
  if (!id) return undefined;
  return (await selectJoined<MessageRow>({ table: 'messages' }, 'WHERE a.id = ?', [id]))[0];
}

/** The limit counts the rows of all the messages together; null or 0 reads every one. */
export function selectReactionsForMessages(
  messageIds: string[],
  limit: number | null = DEFAULT_REACTION_LIMIT,
  filters?: StoredReactionQuery['filters'],
  sort?: StoredReactionQuery['sort'],
) {
  report('selectReactionsForMessages', { filters, limit, messageIds, sort });
  // The type may be given plainly or as `{ $eq: 'like' }`; both come down to one string.
  const type = typeof filters?.type === 'string' ? filters.type : filters?.type?.$eq;
  // Only a sort by `created_at` has an effect; other fields are ignored.
  const direction = sort?.find(({ field }) => field === 'created_at')?.direction;
  const clauses = [
    `WHERE a.messageId in (${questionMarksFor(messageIds)})`,
    type && 'AND a.type = ?',
    direction && `ORDER BY a.createdAt ${direction === 1 ? 'ASC' : 'DESC'}`,
    limit && 'LIMIT ?',
  ];
  // The same test for a value drops a clause above and its parameter here, so the question marks
  // and values keep matching.
  return selectJoined<RowWithUser<'reactions'>>({ table: 'reactions' }, clauses.filter(Boolean).join(' '), [
    ...messageIds,
    ...[type, limit].filter(Boolean),
  ]);
}

/** By cid, oldest first. */
export async function getChannelMessages(input: {
  channelIds: string[];
  messageLimit?: number;
  userId: string;
}) {
  report('getChannelMessages', input);
  const { channelIds, messageLimit, userId } = input;
  // An undefined limit falls back to the default, while 0 is kept and selects no messages.
  const rows = await selectMessagesForChannels(channelIds, messageLimit);
  const ids = rows.map(({ id }) => id);
  // Null lifts the limit, as the default of 25 would be shared: 25 messages with two reactions
  // each already need 50 rows.
  const reactions = groupRows(
    await selectReactionsForMessages(ids, null),
    ({ messageId }) => messageId,
    (row) => row,
  );
  // Messages without a poll add nothing to the list of ids.
  const pollRows = await selectRows('poll', { id: rows.flatMap(({ poll_id }) => poll_id || []) });
  const polls = new Map<string | null, Row<'poll'>>(pollRows.map((row) => [row.id, row]));
  const reminderRows = await selectRows('reminders', { messageId: ids });
  const reminders = new Map(reminderRows.map((row) => [row.messageId, row]));
  return groupRows(
    rows,
    ({ cid }) => cid,
    (messageRow) =>
      mapStorableToMessage({
        messageRow,
        pollRow: polls.get(messageRow.poll_id),
        reactionRows: reactions[messageRow.id],
        reminderRow: reminders.get(messageRow.id),
        userId,
      }),
  );
}

export const getReactionsForFilterSort: OfflineStorage['getReactions'] = async (input) => {
  report('getReactionsForFilterSort', input);
  const { filters, limit, messageId, sort } = input;
  // Null tells the caller that this was no query, as opposed to an empty list, where nothing
  // matched.
  if (!filters && !sort) return null;
  return (await selectReactionsForMessages([messageId], limit, filters, sort)).map(mapStorableToReaction);
};

export const getMessageMarks: OfflineStorage['getMessageMarks'] = async (input) => {
  report('getMessageMarks', input);
  const { filter, limit, messageId } = input;
  // User and type settle ties between equal times, so a limit cuts at the same place on each call.
  const clauses = [
    'WHERE a.messageId = ?',
    filter?.type && 'AND a.type = ?',
    'ORDER BY a.createdAt DESC, a.userId ASC, a.type ASC',
    limit && 'LIMIT ?',
  ];
  const rows = await selectJoined<RowWithUser<'messageMarks'>>(
    { table: 'messageMarks' },
    clauses.filter(Boolean).join(' '),
    [messageId, ...[filter?.type, limit].filter(Boolean)],
  );
  // For a user who is not stored the join yields nulls, even for the id, so the mark's own
  // `userId` is put over it.
  return rows.map(({ createdAt, type, user, userId }) => ({
    created_at: mapStorableToRequiredTimestamp(createdAt),
    message_id: messageId,
    type,
    user: mapStorableToUser({ ...user, id: userId }),
    user_id: userId,
  }));
};

export function selectActiveLocationsForChannels(cids: string[]) {
  report('selectActiveLocationsForChannels', { cids });
  // The end is compared with the time of the call, so a location drops out by itself without its
  // row being changed.
  return SqliteClient.executeSql<Row<'locations'>>(
    `SELECT * FROM locations WHERE channelCid in (${questionMarksFor(cids)}) AND endAt IS NOT NULL AND endAt > ?`,
    [...cids, nowNs()],
  );
}

/** Live locations that have not ended, by cid. */
export async function getChannelActiveLocations({ channelIds }: { channelIds: string[] }) {
  const rows = await selectActiveLocationsForChannels(channelIds);
  return groupRows(rows, ({ channelCid }) => channelCid, mapStorableToSharedLocation);
}
