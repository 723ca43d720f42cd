/*
 * Converts users, channel members and read states between records and rows. Members and reads
 * store only the id of their user, so the user has to be written separately and joined again
 * before reading. Neither takes the channel from its record, which is why the caller passes `cid`
 * beside it. Flags wrapped in `Boolean` on reading may be stored as 0, 1 or NULL.
 */
import type { StoredMember, StoredRead, StoredUser } from '../../../clients/chat';
import type { Row, Storable, TableName } from '../sql/schema';
import {
  fromJson,
  mapStorableToRequiredTimestamp,
  mapStorableToTimestamp,
  mapTimestampToStorable,
  toJson,
} from './values';

/** Every column of `user` is null when that user is not stored. */
export type RowWithUser<Name extends TableName> = Row<Name> & { user: Row<'users'> };

/**
 * Fields without a column are kept as JSON in `extraData` and spread back by `mapStorableToUser`.
 */
export function mapUserToStorable(user: StoredUser): Storable<'users'> {
  const { banned, created_at, id, last_active, online, role, updated_at, ...rest } = user;
  return {
    banned,
    createdAt: mapTimestampToStorable(created_at),
    extraData: toJson(rest),
    id,
    lastActive: mapTimestampToStorable(last_active),
    online,
    role,
    updatedAt: mapTimestampToStorable(updated_at),
  };
}

/**
 * For a user who is not stored, where every joined column is null, this still gives a record: a
 * null id, the role 'user', both flags false, and 0 for the creation and update times.
 */
export const mapStorableToUser = (row: Row<'users'>): StoredUser => ({
  banned: Boolean(row.banned),
  created_at: mapStorableToRequiredTimestamp(row.createdAt),
  id: row.id,
  last_active: mapStorableToTimestamp(row.lastActive),
  online: Boolean(row.online),
  role: row.role ?? 'user',
  updated_at: mapStorableToRequiredTimestamp(row.updatedAt),
  ...fromJson(row.extraData, undefined),
});

/**
 * The nested user and the custom data of the member are not part of the row.
 */
export function mapMemberToStorable({
  cid,
  member,
}: {
  cid: string;
  member: StoredMember;
}): Storable<'members'> {
  return {
    archivedAt: mapTimestampToStorable(member.archived_at),
    banned: member.banned,
    channelRole: member.channel_role,
    cid,
    createdAt: mapTimestampToStorable(member.created_at),
    inviteAcceptedAt: mapTimestampToStorable(member.invite_accepted_at),
    invited: member.invited,
    inviteRejectedAt: mapTimestampToStorable(member.invite_rejected_at),
    isModerator: member.is_moderator,
    pinnedAt: mapTimestampToStorable(member.pinned_at),
    role: member.role,
    shadowBanned: member.shadow_banned,
    updatedAt: mapTimestampToStorable(member.updated_at),
    userId: member.user_id,
  };
}

/**
 * `custom` and `notifications_muted` have no column and come back as fixed values. `user_id`
 * prefers the member's own column and falls back to the joined user.
 */
export const mapStorableToMember = (row: RowWithUser<'members'>): StoredMember => ({
  archived_at: mapStorableToTimestamp(row.archivedAt),
  banned: Boolean(row.banned),
  channel_role: row.channelRole ?? '',
  created_at: mapStorableToRequiredTimestamp(row.createdAt),
  custom: {},
  invite_accepted_at: mapStorableToTimestamp(row.inviteAcceptedAt),
  invited: row.invited,
  invite_rejected_at: mapStorableToTimestamp(row.inviteRejectedAt),
  is_moderator: row.isModerator,
  notifications_muted: false,
  pinned_at: mapStorableToTimestamp(row.pinnedAt),
  role: row.role,
  shadow_banned: Boolean(row.shadowBanned),
  updated_at: mapStorableToRequiredTimestamp(row.updatedAt),
  user: mapStorableToUser(row.user),
  user_id: row.userId ?? row.user.id,
});

/**
 * A missing `last_read` is stored as 0, so it sorts and compares as earlier than any real read.
 * The delivery time stays NULL when it is missing.
 */
export const mapReadToStorable = ({ cid, read }: { cid: string; read: StoredRead }): Storable<'reads'> => ({
  cid,
  lastDeliveredAt: mapTimestampToStorable(read.last_delivered_at),
  lastDeliveredMessageId: read.last_delivered_message_id,
  lastRead: read.last_read ?? 0,
  lastReadMessageId: read.last_read_message_id,
  unreadMessages: read.unread_messages,
  userId: read.user?.id,
});

/**
 * A NULL unread count is read as 0. A missing delivery time stays undefined, unlike `last_read`,
 * which becomes 0.
 */
export const mapStorableToRead = (row: RowWithUser<'reads'>): StoredRead => ({
  last_delivered_at: mapStorableToTimestamp(row.lastDeliveredAt),
  last_delivered_message_id: row.lastDeliveredMessageId,
  last_read: mapStorableToRequiredTimestamp(row.lastRead),
  last_read_message_id: row.lastReadMessageId,
  unread_messages: row.unreadMessages ?? 0,
  user: mapStorableToUser(row.user),
});
