import type { Change, Cursor, Seq, Welcome } from '../../../clients/protocol';
import {
  type MemberRow,
  memberIds,
  membershipsOf,
  requireChannel,
  toChannel,
  toMembership,
} from '../channels/records';
import { draftsSince } from '../drafts';
import { type MessageRow, toMessageFor } from '../messages/records';
import { firstOf, Room } from '../paging';
import { pollsSince } from '../polls/records';
import { readsOf, toRead } from '../reads/records';
import { remindersOf } from '../reminders';
import type { Service } from '../service';
import { SETTINGS } from '../settings';
import { relationsOf, usersSince } from '../users/store';

/** With more changes than this in one chat, loading its newest page anew is less work for both sides. */
export const MAX_MISSED_MESSAGES = 200;
const MAX_MISSED_REMOVALS = 5000;

/** What a client has not seen of its chats. All that it missed of messages shares the room. */
interface Gap {
  since: Seq;
  room: Room;
}

function missedMessages(service: Service, { cid, user_id }: MemberRow, { since, room }: Gap) {
  const { db } = service;
  const values = { cid, user_id, since };
  const positions = db.column<Seq>(
    `SELECT * FROM (SELECT position FROM messages WHERE cid = @cid AND version > @since LIMIT ${MAX_MISSED_MESSAGES + 1})
     UNION SELECT m.position FROM deleted_for_me d CROSS JOIN messages m ON m.id = d.message_id
       WHERE d.user_id = @user_id AND d.version > @since AND m.cid = @cid
     ORDER BY position`,
    values,
  );
  const byPosition = 'SELECT * FROM messages WHERE position = ?';
  const toChange = (position: Seq): Change => ({
    type: position > since ? 'message.new' : 'message.updated',
    message: toMessageFor(service, db.get(byPosition, position) as MessageRow, user_id),
  });
  const { items, hasMore } = firstOf(positions, toChange, { limit: MAX_MISSED_MESSAGES, room });
  const removed = firstOf(
    db.each<{ id: string }>('SELECT id FROM removed_messages WHERE cid = @cid AND version > @since', values),
    ({ id }) => id,
    { limit: MAX_MISSED_REMOVALS, room },
  );
  return hasMore || removed.hasMore ? undefined : { messages: items, removedIds: removed.items };
}

function missedInChannel(service: Service, member: MemberRow, gap: Gap, isStale: boolean) {
  const { since } = gap;
  const { cid, user_id: userId } = member;
  const channel = requireChannel(service, cid, userId);
  const missed = isStale ? undefined : missedMessages(service, member, gap);

  const channels: Change[] = [];
  if (channel.version > since)
    channels.push({ type: 'channel.updated', channel: toChannel(service, channel) });
  if (!missed) channels.push({ type: 'channel.reset', cid });
  if (member.version > since) channels.push({ type: 'membership.updated', membership: toMembership(member) });

  const messages = missed?.messages ?? [];
  if (missed?.removedIds.length)
    messages.push({ type: 'message.removed', cid, message_ids: missed.removedIds });

  // A new or deleted message moves the own unread count without giving the row a new version.
  const countsMoved = !missed || messages.length > 0;
  const reads = readsOf(service, cid, userId)
    .filter(
      (row) => row.version > since || member.position > since || (countsMoved && row.user_id === userId),
    )
    .map((row): Change => ({ type: 'read.updated', read: toRead(service, row, userId) }));
  return { channels, messages, reads };
}

function missedSince(service: Service, userId: string, since: Seq): Change[] | undefined {
  const all = { limit: Number.POSITIVE_INFINITY };
  const sql = 'SELECT cid FROM departures WHERE user_id = ? AND version > ?';
  const departures = firstOf(service.db.each<{ cid: string }>(sql, userId, since), ({ cid }) => cid, all);
  const left = departures.items;
  const memberships = membershipsOf(service, userId);
  const gap = { since, room: new Room() };
  const missed = memberships.map((member) =>
    missedInChannel(service, member, gap, left.includes(member.cid)),
  );
  const polls = firstOf(
    pollsSince(service, userId, since),
    (poll): Change => ({ type: 'poll.updated', poll }),
    all,
  );
  const drafts = firstOf(
    draftsSince(service, userId, since),
    (draft): Change => ({ type: 'draft.updated', draft }),
    all,
  );
  // Nothing tells a client to load only these anew.
  if (departures.hasMore || polls.hasMore || drafts.hasMore) return undefined;
  return [
    ...left
      .filter((cid) => !memberships.some((member) => member.cid === cid))
      .map((cid): Change => ({ type: 'channel.removed', cid })),
    ...missed.flatMap(({ channels }) => channels),
    ...missed.flatMap(({ messages }) => messages),
    ...missed.flatMap(({ reads }) => reads),
    ...polls.items,
    ...drafts.items,
  ];
}

export function welcome(service: Service, userId: string, since?: Cursor): Welcome {
  const { epoch, seq } = service.journal.state;
  const missed = since && service.journal.leadsOnFrom(since) && missedSince(service, userId, since.seq);
  return {
    type: 'welcome',
    user_id: userId,
    cursor: { epoch, seq },
    resumed: Boolean(missed),
    users: usersSince(service, missed ? since.seq : 0),
    relations: relationsOf(service, userId),
    reminders: remindersOf(service, userId),
    settings: SETTINGS,
    ai: service.aiAnswers.all().filter(({ cid }) => memberIds(service, cid).includes(userId)),
    missed: missed || [],
  };
}
