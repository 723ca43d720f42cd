/*
 * Converts a message between its record and its row in `messages`. Writing flattens nested values
 * to JSON and gathers fields without a column in `extraData`. Reading joins the row with the rows
 * of its user, reactions, poll and reminder, which the caller has to fetch beforehand. A field
 * given a column in one direction needs its counterpart in the other.
 */
import type { StoredMessage } from '../../../clients/chat';
import type { Row, Storable } from '../sql/schema';
import { mapStorableToReaction, mapStorableToReminder } from './messageParts';
import { mapStorableToUser, type RowWithUser } from './people';
import { mapStorableToPoll } from './polls';
import {
  fromJson,
  mapStorableToRequiredTimestamp,
  mapStorableToTimestamp,
  mapTimestampToStorable,
  toJson,
} from './values';

/** Its reactions, poll and reminder have tables of their own. */
export function mapMessageToStorable({
  attachments,
  cid,
  created_at,
  deleted_at,
  deleted_for_me,
  id,
  latest_reactions,
  mark_groups,
  message_text_updated_at,
  own_marks,
  own_reactions,
  poll,
  poll_id,
  reaction_groups,
  reminder,
  shared_location,
  text,
  type,
  updated_at,
  user,
  ...rest
}: StoredMessage): Storable<'messages'> {
  // Reactions, poll, reminder and user are picked out above partly to keep them out of `rest`;
  // otherwise they would be copied into `extraData` and grow stale there. Only the id of the user
  // remains. A new message field lands in `extraData` until it is picked out and given a column.
  return {
    attachments: toJson(attachments),
    cid: cid || '',
    createdAt: mapTimestampToStorable(created_at),
    deletedAt: mapTimestampToStorable(deleted_at),
    deletedForMe: deleted_for_me,
    extraData: toJson(rest),
    id,
    markGroups: toJson(mark_groups),
    messageTextUpdatedAt: mapTimestampToStorable(message_text_updated_at),
    ownMarks: toJson(own_marks),
    poll_id: poll_id || '',
    reactionGroups: toJson(reaction_groups),
    shared_location: toJson(shared_location),
    text,
    type,
    updatedAt: mapTimestampToStorable(updated_at),
    userId: user?.id,
  };
}

/**
 * Only the message row and the user id are required; an absent poll or reminder row leaves its key
 * out of the record.
 */
interface MessageRows {
  messageRow: RowWithUser<'messages'>;
  pollRow?: Row<'poll'>;
  reactionRows?: RowWithUser<'reactions'>[];
  reminderRow?: Row<'reminders'>;
  /** The current user, whose reactions are the own ones. */
  userId: string;
}

export function mapStorableToMessage(rows: MessageRows): StoredMessage {
  const { messageRow: row, pollRow, reactionRows = [], reminderRow, userId } = rows;
  // Every given row counts as a latest reaction, and the own ones are a subset. With reactions by
  // 'a' and 'b' and `userId` 'a', `latest_reactions` holds both and `own_reactions` only the
  // first.
  const reactions = reactionRows.map(mapStorableToReaction);
  // The order of the spreads matters: `extraData` overrides the columns and the poll above it,
  // while the reminder comes after it, so its own row wins.
  return {
    attachments: fromJson(row.attachments, []),
    cid: row.cid,
    id: row.id,
    text: row.text,
    type: row.type,
    userId: row.userId,
    created_at: mapStorableToRequiredTimestamp(row.createdAt),
    deleted_at: mapStorableToTimestamp(row.deletedAt),
    deleted_for_me: row.deletedForMe,
    message_text_updated_at: mapStorableToTimestamp(row.messageTextUpdatedAt),
    poll_id: row.poll_id,
    reaction_groups: fromJson(row.reactionGroups, {}),
    shared_location: fromJson(row.shared_location, null),
    updated_at: mapStorableToRequiredTimestamp(row.updatedAt),
    user: mapStorableToUser(row.user),
    latest_reactions: reactions,
    own_reactions: reactions.filter(({ user }) => user?.id === userId),
    ...(row.markGroups && { mark_groups: JSON.parse(row.markGroups) }),
    ...(row.ownMarks && { own_marks: JSON.parse(row.ownMarks) }),
    ...(pollRow && { poll: mapStorableToPoll(pollRow) }),
    ...fromJson(row.extraData, undefined),
    ...(reminderRow && { reminder: mapStorableToReminder(reminderRow) }),
  };
}
