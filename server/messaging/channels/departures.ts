import type { Service } from '../service';

/**
 * For clients that are away: this chat is no longer the person's, or if it is, they must load it anew. The row outlasts
 * the chat, and counts as its creator's.
 */
export function noteDeparture({ db, journal }: Service, cid: string, userId: string) {
  db.run(
    `INSERT INTO departures (user_id, cid, version, creator_id, left_at)
     SELECT @userId, cid, @seq, created_by_id, @time FROM channels WHERE cid = @cid
     ON CONFLICT DO UPDATE SET version = @seq, left_at = @time`,
    { userId, cid, ...journal.next() },
  );
}
