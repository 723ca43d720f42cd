/*
 * Changes chats and their members in the database and tells the people concerned through the
 * journal. Creating and reopening both lead to addMembers, while removing and deleting both lead
 * to dismiss, so joining and leaving each have one path. Permissions are mostly the callers'
 * concern. A deleted chat is first emptied of members and marked, then erased bit by bit in later
 * writes, its row last.
 */
import { eraseMessagesOf } from '../messages/store';
import { startCountdowns } from '../reads/countdown';
import { openRead, publishRead, rememberRead } from '../reads/store';
import { dropRemindersIn } from '../reminders';
import type { Service } from '../service';
import { hasBlocked, isInCircle, publishRelations, requireInCircle } from '../users/store';
import { noteDeparture } from './departures';
import { type ChannelRow, memberIds, membershipIn, pairOf, toChannel, toMembership } from './records';

/**
 * Goes to the members at the time of the call. Add or remove rows first: newcomers then get the
 * chat with this event, and those dismissed do not.
 */
export function publishChannel(service: Service, cid: string) {
  const { db, journal } = service;
  const sql = 'UPDATE channels SET version = ? WHERE cid = ? RETURNING *';
  const row = db.get(sql, journal.next().seq, cid) as ChannelRow;
  journal.publish(memberIds(service, cid), { type: 'channel.updated', channel: toChannel(service, row) });
}

export function publishMembership(service: Service, cid: string, userId: string) {
  const { db, journal } = service;
  // The version is raised before the row is read back, so that the published record carries the
  // new one.
  db.run('UPDATE members SET version = ? WHERE cid = ? AND user_id = ?', journal.next().seq, cid, userId);
  const membership = toMembership(membershipIn(service, cid, userId));
  journal.publish([userId], { type: 'membership.updated', membership });
}

export function addMembers(service: Service, cid: string, userIds: string[]) {
  const present = memberIds(service, cid);
  // Repeated ids and present members are passed over, so adding somebody twice does no harm.
  const added = [...new Set(userIds)].filter((userId) => !present.includes(userId));
  for (const userId of added) {
    requireInCircle(service, userId);
    // Each newcomer takes a step of the journal of their own, and position, which orders the
    // members for clients, comes from it.
    service.db.run(
      'INSERT INTO members (cid, user_id, created_at, position, version) VALUES (@cid, @userId, @time, @seq, @seq)',
      { cid, userId, ...service.journal.next() },
    );
  }
  // Once for all newcomers, after the last insert, so that one event lists everybody. It goes out
  // even if nobody was added.
  publishChannel(service, cid);
  for (const userId of added) publishRead(service, openRead(service, { cid }, userId));
}

export function createChannel(
  service: Service,
  channel: { cid: string; name?: string; isDirect: boolean; creatorId: string; userIds: string[] },
) {
  const { cid, name, isDirect, creatorId, userIds } = channel;
  // The pair is written here and outlives the membership rows, which is how returningTo knows who
  // belonged to a direct chat.
  service.db.run(
    `INSERT INTO channels (cid, name, pair, created_by_id, created_at, position, version)
     VALUES (@cid, @name, @pair, @creatorId, @time, @seq, @seq)`,
    {
      cid,
      name: name || null,
      pair: isDirect ? JSON.stringify(userIds) : null,
      creatorId,
      ...service.journal.next(),
    },
  );
  // Also publishes the new chat. The creator gets no membership of their own accord, so userIds
  // must include them.
  addMembers(service, cid, userIds);
}

/** Who is back in a direct chat when this one of the two opens it. A blocked person brings nobody back. */
export function returningTo(service: Service, channel: ChannelRow, userId: string): string[] {
  // With the pair A and B and only A present, A's opening gives [B], unless B is outside the
  // circle or has blocked A. A group has no pair, so nobody returns to it this way.
  const pair = pairOf(channel);
  if (!pair.includes(userId)) return [];
  const present = memberIds(service, channel.cid);
  return pair.filter(
    (id) => !present.includes(id) && isInCircle(service, id) && !hasBlocked(service, id, userId),
  );
}

/**
 * Works out anew who returns, as this may have changed since the caller looked. With nobody to
 * add, nothing is published.
 */
export function reopen(service: Service, channel: ChannelRow, userId: string) {
  const returning = returningTo(service, channel, userId);
  if (returning.length > 0) addMembers(service, channel.cid, returning);
}

/** The person's read states and drafts go with the row. */
function dismiss(service: Service, cid: string, userId: string) {
  const { db, journal } = service;
  // Must be read before the row is deleted, as must whatever rememberRead keeps of the read state.
  const wasMuted = membershipIn(service, cid, userId).muted_at !== null;
  dropRemindersIn(service, cid, userId);
  rememberRead(service, cid, userId);
  db.run('DELETE FROM members WHERE cid = ? AND user_id = ?', cid, userId);
  // Copies the creator from the channel's row, so that row must still exist.
  noteDeparture(service, cid, userId);
  journal.publish([userId], { type: 'channel.removed', cid });
  if (wasMuted) publishRelations(service, userId);
}

/** Erases the next messages of a deleted channel, any or this one, and it with the last. False when there is none. */
export function eraseDeletedChannels(service: Service, only: string | null = null): boolean {
  // Without a cid, ifnull compares each cid with itself, so any deleted chat will do.
  const sql = 'SELECT cid FROM channels WHERE is_deleted AND cid = ifnull(?, cid) LIMIT 1';
  const [cid] = service.db.column<string>(sql, only);
  if (!cid) return false;
  // True is returned even when the row itself has just gone, so callers repeat until a call finds
  // nothing.
  if (!eraseMessagesOf(service, cid)) service.db.run('DELETE FROM channels WHERE cid = ?', cid);
  return true;
}

export function deleteChannel(service: Service, cid: string) {
  const { db, files } = service;
  // Everybody is dismissed before the row is marked, since requireChannel goes by membership alone
  // and would otherwise still find the chat.
  for (const userId of memberIds(service, cid)) dismiss(service, cid, userId);
  files.hold(`channel:${cid}`, []);
  db.run('UPDATE channels SET is_deleted = 1 WHERE cid = ?', cid);
  // A first portion goes in this write. The rest waits for the commit and takes one write per
  // portion, so that others get their turns between. It may be another deleted chat's turn first.
  eraseDeletedChannels(service);
  const eraseRest = async () => {
    while (db.isOpen && (await db.write(() => eraseDeletedChannels(service))));
  };
  // Nobody awaits this work, so a failure is logged here instead of becoming an unhandled
  // rejection.
  db.afterCommit(() => void eraseRest().catch(console.error));
}

export function removeMembers(service: Service, { cid, pair }: ChannelRow, userIds: string[]) {
  const present = memberIds(service, cid);
  // Ids of people who are not members are ignored: removing C and X from A, B and C dismisses just
  // C. A direct chat may end up with no members at all, and keeps its row for reopening.
  const leaving = present.filter((userId) => userIds.includes(userId));
  // Nobody could ever get into an empty group again.
  if (!pair && leaving.length === present.length) return deleteChannel(service, cid);
  for (const userId of leaving) dismiss(service, cid, userId);
  publishChannel(service, cid);
  startCountdowns(service, cid);
}
