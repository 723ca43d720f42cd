import type { Seq } from '../../../clients/protocol';
import { DAY, HOUR } from '../../core/clock';
import { messagesOf, type Timeline } from '../messages/records';
import type { Service } from '../service';

export const UNREAD_LIFETIME = 30 * DAY;
export const READ_LIFETIME = 12 * HOUR;

// People who were removed from the circle stay in their chats, and nobody waits for them. Listed once for all messages,
// and whoever has read least first: mostly a message waits for them.
const READERS = `readers AS MATERIALIZED (
  SELECT b.user_id, ifnull(r.position, 0) AS position
  FROM members b JOIN users u ON u.id = b.user_id AND u.deactivated_at IS NULL
    LEFT JOIN reads r ON r.cid = b.cid AND r.parent_id = '' AND r.user_id = b.user_id
  WHERE b.cid = @cid ORDER BY 2)`;

const READ_BY_ALL = `m.read_by_all = 0 AND EXISTS (SELECT 1 FROM readers b WHERE b.user_id != m.user_id) AND NOT EXISTS (
  SELECT 1 FROM readers b WHERE b.user_id != m.user_id AND (NOT m.in_channel OR b.position < m.position)
    AND NOT EXISTS (SELECT 1 FROM reads r WHERE r.cid = m.cid AND r.parent_id = m.parent_id
      AND r.user_id = b.user_id AND r.position >= m.position))`;

function start({ db, clock }: Service, candidates: string, values: object) {
  db.run(
    `WITH ${READERS}
     UPDATE messages SET read_by_all = 1, expires_at = @expiresAt
     WHERE position IN (SELECT m.position FROM ${candidates} AND ${READ_BY_ALL})`,
    { ...values, expiresAt: clock.now() + READ_LIFETIME },
  );
}

/** Starts the last hours of those among the newly read messages that every other member has read now. */
export function startCountdownsBetween(service: Service, timeline: Timeline, after: Seq, upTo: Seq) {
  const candidates = `${messagesOf(timeline)} AND m.position > @after AND m.position <= @upTo`;
  start(service, candidates, { ...timeline, after, upTo });
}

/** The same for a whole channel, when someone has gone whom its messages may have waited for. */
export function startCountdowns(service: Service, cid: string) {
  start(service, 'messages m WHERE m.cid = @cid', { cid });
}
