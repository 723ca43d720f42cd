/*
 * Maps the records that hang on a message (reactions, reminders, shared locations and marks) to
 * rows and, except for marks, back again. Each row carries the message id, which ties it to its
 * parent. Only reactions keep fields without a column of their own, as JSON in `extraData`. Times
 * pass through the helpers in `values`, which decide whether a NULL is read as absent or as 0.
 */
import type {
  MessageMark,
  ReminderRecord,
  StoredLocation,
  StoredMessage,
  StoredReaction,
} from '../../../clients/chat';
import type { Row, Storable } from '../sql/schema';
import { mapStorableToUser, type RowWithUser } from './people';
import {
  fromJson,
  mapStorableToRequiredTimestamp,
  mapStorableToTimestamp,
  mapTimestampToStorable,
  toJson,
} from './values';

/**
 * Only the id of the user is kept, so the user has to be stored separately. Fields not picked out
 * here, `user_id` among them, travel in `extraData` and come back on reading.
 */
export function mapReactionToStorable(reaction: StoredReaction): Storable<'reactions'> {
  const { created_at, message_id, score, type, updated_at, user, ...rest } = reaction;
  return {
    createdAt: mapTimestampToStorable(created_at),
    extraData: toJson(rest),
    messageId: message_id,
    score,
    type: type || '',
    updatedAt: mapTimestampToStorable(updated_at),
    userId: user?.id,
  };
}

/**
 * Needs the user joined to the row. `extraData` is spread last and would win over a column of the
 * same name, but the known fields were taken out before it was written.
 */
export const mapStorableToReaction = (row: RowWithUser<'reactions'>): StoredReaction => ({
  created_at: mapStorableToRequiredTimestamp(row.createdAt),
  message_id: row.messageId,
  score: row.score,
  type: row.type,
  updated_at: mapStorableToRequiredTimestamp(row.updatedAt),
  user: mapStorableToUser(row.user),
  ...fromJson(row.extraData, undefined),
});

export const mapReminderToStorable = (reminder: ReminderRecord): Storable<'reminders'> => ({
  channelCid: reminder.channel_cid,
  createdAt: mapTimestampToStorable(reminder.created_at),
  messageId: reminder.message_id,
  remindAt: mapTimestampToStorable(reminder.remind_at),
  updatedAt: mapTimestampToStorable(reminder.updated_at),
  userId: reminder.user_id,
});

/**
 * A NULL `remindAt` comes back as undefined, a reminder without a time, whereas a NULL creation or
 * update time is read as 0.
 */
export const mapStorableToReminder = (row: Row<'reminders'>): ReminderRecord => ({
  channel_cid: row.channelCid,
  created_at: mapStorableToRequiredTimestamp(row.createdAt),
  message_id: row.messageId,
  remind_at: mapStorableToTimestamp(row.remindAt),
  updated_at: mapStorableToRequiredTimestamp(row.updatedAt),
  user_id: row.userId,
});

export const mapSharedLocationToStorable = (location: StoredLocation): Storable<'locations'> => ({
  channelCid: location.channel_cid,
  createdAt: mapTimestampToStorable(location.created_at),
  createdByDeviceId: location.created_by_device_id,
  endAt: mapTimestampToStorable(location.end_at),
  latitude: location.latitude,
  longitude: location.longitude,
  messageId: location.message_id,
  updatedAt: mapTimestampToStorable(location.updated_at),
  userId: location.user_id,
});

/**
 * A NULL `endAt` becomes undefined, so a location without an end can be told from one that ended
 * at 0.
 */
export const mapStorableToSharedLocation = (row: Row<'locations'>): StoredLocation => ({
  channel_cid: row.channelCid,
  created_at: mapStorableToRequiredTimestamp(row.createdAt),
  created_by_device_id: row.createdByDeviceId,
  end_at: mapStorableToTimestamp(row.endAt),
  latitude: row.latitude,
  longitude: row.longitude,
  message_id: row.messageId,
  updated_at: mapStorableToRequiredTimestamp(row.updatedAt),
  user_id: row.userId,
});

export const mapMessageMarkToStorable = (mark: MessageMark): Storable<'messageMarks'> => ({
  createdAt: mapTimestampToStorable(mark.created_at),
  messageId: mark.message_id,
  type: mark.type,
  userId: mark.user_id,
});

/**
 * Flattens the groups, which are keyed by type, into one row per user and type. For message 'm'
 * with `{ played: { latest_by: [a, b] } }` it gives two rows, both with `messageId` 'm' and type
 * 'played'. Only users listed in `latest_by` get a row; a group without that list gives none.
 */
export const mapMarkGroupsToStorable = ({ id, mark_groups }: StoredMessage) =>
  Object.entries(mark_groups ?? {}).flatMap(([type, { latest_by = [] }]) =>
    latest_by.map(({ created_at, user_id }) =>
      mapMessageMarkToStorable({ created_at, message_id: id, type, user_id }),
    ),
  );
