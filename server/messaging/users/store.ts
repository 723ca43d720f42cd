/*
 * Stores people and their relations, and tells clients what changed. A change is written first;
 * then a publish function stamps the row with the journal's next sequence number, reads it back
 * and sends it. Clients that were away catch up by that version. Removed members keep their row
 * with deactivated_at set, so lookups differ in whether they accept them.
 */
import type { RelationsRecord, Seq, UserRecord, Whole } from '../../../clients/protocol';
import type { Context } from '../../context';
import { Refused } from '../../core/errors';
import type { Service } from '../service';

interface UserRow {
  id: string;
  name: string;
  /** A JSON list. */
  former_names: string;
  image: string | null;
  online: number;
  last_active: number | null;
  deactivated_at: number | null;
  version: Seq;
  /**
   * Counted apart from `version`, so that a block or mute does not make everybody else fetch this
   * person again.
   */
  relations_version: Seq;
}

type Relation = 'block' | 'mute';

/**
 * Ends without a condition so that callers can append their own WHERE. Somebody without former
 * names gets '[]', the result of json_group_array over no rows, which toUser turns into undefined.
 */
const USERS = `
  SELECT u.*, p.name, (SELECT json_group_array(name) FROM former_names WHERE person_id = u.id) AS former_names
  FROM users u JOIN people p USING (id)`;

const toUser = (row: UserRow): Whole<UserRecord> => ({
  id: row.id,
  name: row.name,
  former_names: row.former_names === '[]' ? undefined : JSON.parse(row.former_names),
  image: row.image ?? undefined,
  role: 'user',
  online: row.online === 1,
  last_active: row.last_active ?? undefined,
  deactivated_at: row.deactivated_at ?? undefined,
  version: row.version,
});

/**
 * Strictly later than `since`: 7 finds versions from 8 on. Former members are included, so that
 * clients catching up learn of a removal.
 */
export const usersSince = ({ db }: Service, since: Seq) =>
  db.all<UserRow>(`${USERS} WHERE version > ?`, since).map(toUser);

export const activeUsers = (service: Service) =>
  usersSince(service, 0).filter((user) => !user.deactivated_at);

/** Someone who is or was a member of the circle. */
function requireUser({ db }: Context, userId: string) {
  const row = db.get<UserRow>(`${USERS} WHERE id = ?`, userId);
  if (!row) throw new Refused(404, 'That person is not in Vinto.');
  return row;
}

/**
 * False for a stranger as well as for a former member, whereas wasRemoved throws for the stranger.
 */
export const isInCircle = ({ db }: Context, userId: string) =>
  Boolean(db.get('SELECT 1 FROM users WHERE id = ? AND deactivated_at IS NULL', userId));

/** Whether a former member. Someone who was never let in is refused. */
export const wasRemoved = (service: Context, userId: string) =>
  Boolean(requireUser(service, userId).deactivated_at);

export function requireInCircle(service: Context, userId: string) {
  if (wasRemoved(service, userId)) throw new Refused(404, 'That person is no longer in Vinto.');
}

function publishUser(service: Service, userId: string, type: 'user.updated' | 'user.presence.changed') {
  const { db, journal } = service;
  // The new version has to be in the row before requireUser reads it back, or the record would go
  // out with the old one.
  db.run('UPDATE users SET version = ? WHERE id = ?', journal.next().seq, userId);
  // Asked after the change, so somebody just deactivated is no longer among the receivers.
  const everybody = db.column<string>('SELECT id FROM users WHERE deactivated_at IS NULL');
  journal.publish(everybody, { type, user: toUser(requireUser(service, userId)) });
}

/** Takes up a member who was admitted or renamed. */
export function syncUser(service: Service, userId: string) {
  // An existing row is left alone, so a rename only publishes. The 0 lasts until publishUser sets
  // a real version.
  service.db.run('INSERT OR IGNORE INTO users (id, version) VALUES (?, 0)', userId);
  publishUser(service, userId, 'user.updated');
}

/** Only the name stays, for the messages that still show it. */
export function deactivateUser(service: Service, userId: string) {
  const { clock, db } = service;
  db.run('UPDATE users SET deactivated_at = ?, online = 0 WHERE id = ?', clock.now(), userId);
  db.run('DELETE FROM drafts WHERE user_id = ?', userId);
  // Comes last because it also publishes: the one event then already shows the person as
  // deactivated and offline.
  setUserImage(service, userId, '');
}

export function setUserImage(service: Service, userId: string, image: string) {
  service.db.run('UPDATE users SET image = ? WHERE id = ?', image || null, userId);
  service.files.hold(`user:${userId}`, [image]);
  publishUser(service, userId, 'user.updated');
}

/** Stores whether the person has a connection now. It is stored so that catching up finds it by its version. */
export function followPresence(service: Service, userId: string) {
  // The condition on `online` matches only when the state flips. A second connection of somebody
  // already online changes no row, keeps last_active and publishes nothing.
  const changed = service.db.run(
    'UPDATE users SET online = @online, last_active = @now WHERE id = @userId AND online != @online',
    { userId, online: Number(service.hub.isConnected(userId)), now: service.clock.now() },
  );
  if (changed) publishUser(service, userId, 'user.presence.changed');
}

/** A server that was killed left people online. */
export function resetPresence({ db, journal }: Service) {
  // Whoever was still online shares one new version: three people left online all get the same
  // number. No event is sent; catching up by version finds them.
  db.run('UPDATE users SET online = 0, version = ? WHERE online = 1', journal.next().seq);
}

export function relationsOf(service: Service, userId: string): RelationsRecord {
  const { db } = service;
  const targets = (kind: Relation) =>
    db.column<string>(
      'SELECT target_id FROM relations WHERE user_id = ? AND kind = ? ORDER BY rowid',
      userId,
      kind,
    );
  // Muted channels come from `members`, muted people from `relations`, yet one version covers
  // both. Code that changes muted_at must call publishRelations for clients to notice.
  return {
    blocked_ids: targets('block'),
    muted_ids: targets('mute'),
    muted_cids: db.column(
      'SELECT cid FROM members WHERE user_id = ? AND muted_at NOT NULL ORDER BY muted_at',
      userId,
    ),
    version: requireUser(service, userId).relations_version,
  };
}

export function publishRelations(service: Service, userId: string) {
  // Stamped before relationsOf reads the row. Only the owner is told, so this event does not
  // reveal a block to its target.
  service.db.run('UPDATE users SET relations_version = ? WHERE id = ?', service.journal.next().seq, userId);
  service.journal.publish([userId], { type: 'relations.updated', relations: relationsOf(service, userId) });
}

export function setRelation(service: Service, userId: string, kind: Relation, targetId: string, on: boolean) {
  if (targetId === userId) throw new Refused(400, `You cannot ${kind} yourself.`);
  // Accepts former members too, so a block or mute on somebody who has left can still be lifted.
  requireUser(service, targetId);
  // Both statements take user, kind and target in that order, so one call serves either. Repeating
  // a request still publishes a new version.
  const sql = on
    ? 'INSERT OR IGNORE INTO relations VALUES (?, ?, ?)'
    : 'DELETE FROM relations WHERE user_id = ? AND kind = ? AND target_id = ?';
  service.db.run(sql, userId, kind, targetId);
  if (kind === 'block' && on) service.circle.emit('memberBlocked', userId, targetId);
  publishRelations(service, userId);
}

/**
 * Looks one way only: that A has blocked B says nothing about B having blocked A.
 */
export const hasBlocked = ({ db }: Context, userId: string, targetId: string) =>
  Boolean(
    db.get(
      "SELECT 1 FROM relations WHERE user_id = ? AND kind = 'block' AND target_id = ?",
      userId,
      targetId,
    ),
  );
