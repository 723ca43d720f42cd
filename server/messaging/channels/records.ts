/*
 * Reads chats and memberships from the database, decides who may see or write in them, and turns
 * rows into the records that clients get. The require functions throw a refusal or return the row,
 * so callers can go on with it at once. The pair stored with a direct chat, not its present
 * members, decides the questions of blocks and of people gone from the circle, and so these have
 * an answer even after one of the two has left.
 */
import type { ChannelRecord, MemberRecord, MembershipRecord, Seq, Whole } from '../../../clients/protocol';
import { Refused } from '../../core/errors';
import type { Service } from '../service';
import { hasBlocked, isInCircle } from '../users/store';

/**
 * The pair is a JSON array of two user ids in a direct chat and null in a group. Position is set
 * at creation and stays; version moves on with each published change.
 */
export interface ChannelRow {
  cid: string;
  name: string | null;
  image: string | null;
  pair: string | null;
  created_by_id: string;
  created_at: number;
  frozen: number;
  cooldown: number;
  position: Seq;
  version: Seq;
}

/**
 * For pinned, archived and muted, null means off and a time means on since then. Position keeps
 * the order of joining, while version changes with the membership.
 */
export interface MemberRow {
  cid: string;
  user_id: string;
  created_at: number;
  pinned_at: number | null;
  archived_at: number | null;
  muted_at: number | null;
  last_sent_at: number | null;
  position: Seq;
  version: Seq;
}

/**
 * toChannel cuts this off again by its length: 'messaging:abc' has the id 'abc'.
 */
const CID_PREFIX = 'messaging:';

/**
 * All that remains in a direct chat once one of the two is outside the circle: reading and tidying
 * up, but no new content.
 */
const READER_CAPABILITIES = ['delete-own-message', 'query-poll-votes', 'read-events'];
const DIRECT_CAPABILITIES = [
  ...READER_CAPABILITIES,
  'cast-poll-vote',
  'pin-message',
  'quote-message',
  'send-links',
  'send-message',
  'send-poll',
  'send-reaction',
  'send-reply',
  'send-typing-events',
  'update-own-message',
  'upload-file',
];
const GROUP_CAPABILITIES = [...DIRECT_CAPABILITIES, 'update-channel', 'update-channel-members'];

export const cidOf = (id: string) => CID_PREFIX + id;

/**
 * A deleted chat keeps its row until its messages are erased, so it has to be left out here.
 */
export const findChannel = ({ db }: Service, cid: string) =>
  db.get<ChannelRow>('SELECT * FROM channels WHERE cid = ? AND NOT is_deleted', cid);

/** A chat of others and one that does not exist are refused alike. */
export function requireChannel({ db }: Service, cid: string, userId: string): ChannelRow {
  // Needs no test for deletion: deleteChannel removes all members before it marks the row, so the
  // join finds nothing.
  const sql = 'SELECT c.* FROM channels c JOIN members m USING (cid) WHERE cid = ? AND m.user_id = ?';
  const row = db.get<ChannelRow>(sql, cid, userId);
  if (!row) throw new Refused(404, 'You are not in this chat.');
  return row;
}

export const memberIds = ({ db }: Service, cid: string) =>
  db.column<string>('SELECT user_id FROM members WHERE cid = ?', cid);

export const membershipsOf = ({ db }: Service, userId: string) =>
  db.all<MemberRow>('SELECT * FROM members WHERE user_id = ?', userId);

/**
 * The cast hides a missing row. Call it only once membership is certain, for instance after
 * requireChannel.
 */
export const membershipIn = ({ db }: Service, cid: string, userId: string) =>
  db.get('SELECT * FROM members WHERE cid = ? AND user_id = ?', cid, userId) as MemberRow;

/** The two people of a direct chat; nobody for a group. */
export const pairOf = ({ pair }: ChannelRow): string[] => (pair ? JSON.parse(pair) : []);

/** Also those that this person has left. */
export const directChatsOf = ({ db }: Service, userId: string) =>
  db.column<string>(
    'SELECT cid FROM channels, json_each(pair) WHERE pair NOT NULL AND json_each.value = ?',
    userId,
  );

export const blocked = () => new Refused(403, 'You cannot send messages to this person.');

/** A block binds only in a direct chat. */
export const isBlockedIn = (service: Service, channel: ChannelRow, userId: string) =>
  pairOf(channel).some((other) => hasBlocked(service, other, userId));

/** What is written to someone who was removed from Vinto would reach nobody. A group goes on without them. */
const isDeserted = (service: Service, channel: ChannelRow) =>
  pairOf(channel).some((userId) => !isInCircle(service, userId));

/**
 * Neither a frozen chat nor a block shows in the capabilities; requireMayWrite refuses those when
 * something is written.
 */
function capabilitiesIn(service: Service, channel: ChannelRow) {
  if (!channel.pair) return GROUP_CAPABILITIES;
  return isDeserted(service, channel) ? READER_CAPABILITIES : DIRECT_CAPABILITIES;
}

/** For everything that puts something before the others' eyes. */
export function requireMayWrite(service: Service, cid: string, userId: string): ChannelRow {
  // Membership comes first, so that an outsider learns nothing of the chat's state. The row is
  // returned to spare callers a second query.
  const channel = requireChannel(service, cid, userId);
  if (channel.frozen) throw new Refused(403, 'This chat is closed for new messages.');
  if (isDeserted(service, channel)) throw new Refused(403, 'That person is no longer in Vinto.');
  if (isBlockedIn(service, channel, userId)) throw blocked();
  return channel;
}

const toMember = ({ user_id, created_at }: MemberRow): Whole<MemberRecord> => ({ user_id, created_at });

/**
 * Members come in the order in which they joined. departed_id is the first of the pair who is no
 * longer a member: with the pair A and B and only A present, it is B. A group has no pair and so
 * never has one.
 */
export const toChannel = (service: Service, row: ChannelRow): Whole<ChannelRecord> => ({
  cid: row.cid,
  type: 'messaging',
  id: row.cid.slice(CID_PREFIX.length),
  name: row.name ?? undefined,
  image: row.image ?? undefined,
  created_by_id: row.created_by_id,
  created_at: row.created_at,
  frozen: row.frozen === 1,
  cooldown: row.cooldown,
  members: service.db
    .all<MemberRow>('SELECT * FROM members WHERE cid = ? ORDER BY position', row.cid)
    .map(toMember),
  departed_id: pairOf(row).find((id) => !memberIds(service, row.cid).includes(id)),
  own_capabilities: capabilitiesIn(service, row),
  version: row.version,
});

/**
 * Nulls become undefined, which JSON leaves out, so a client sees an absent field for whatever is
 * off.
 */
export const toMembership = (row: MemberRow): Whole<MembershipRecord> => ({
  cid: row.cid,
  pinned_at: row.pinned_at ?? undefined,
  archived_at: row.archived_at ?? undefined,
  muted_at: row.muted_at ?? undefined,
  version: row.version,
});
