import type { Caller } from '../circle/ChatTokens';
import type { Database } from '../core/Database';
import { randomText } from '../core/secrets';

/** What a push is about: a chat's message, or without one the ring of a call. */
export interface Subject {
  cid: string;
  messageId?: string;
  /** Of how many unconfirmed pushes it is the last. */
  count?: number;
}

interface Row {
  id: string;
  cid: string;
  message_id: string | null;
  count: number;
}

/** One answer's worth. Android shows no more notifications of one app either. */
const MAX_AT_ONCE = 50;

/** What the phones were sent and have not confirmed: of every chat and call the last push. Written inside a write. */
export class Unconfirmed {
  constructor(private readonly db: Database) {}

  /** Gives the push's id, and how many the phone has left unconfirmed with it. */
  add(phoneId: string, { cid, messageId }: Subject) {
    const id = randomText(12);
    this.db.run(
      `INSERT INTO unconfirmed_pushes VALUES (@phoneId, @cid, @id, @messageId, @callCid, 1)
       ON CONFLICT DO UPDATE SET id = @id, message_id = @messageId, count = count + 1`,
      { phoneId, cid, id, messageId: messageId ?? null, callCid: messageId ? null : cid },
    );
    const sql = 'SELECT sum(count) FROM unconfirmed_pushes WHERE session_id = ?';
    const [unconfirmed = 1] = this.db.column<number>(sql, phoneId);
    return { id, unconfirmed };
  }

  list({ phoneId }: Caller): (Subject & { id: string })[] {
    const sql = `SELECT * FROM unconfirmed_pushes WHERE session_id = ? LIMIT ${MAX_AT_ONCE}`;
    return this.db
      .all<Row>(sql, phoneId)
      .map(({ id, cid, message_id, count }) => ({ id, cid, messageId: message_id ?? undefined, count }));
  }

  remove({ phoneId }: Caller, id: string) {
    this.db.run('DELETE FROM unconfirmed_pushes WHERE session_id = ? AND id = ?', phoneId, id);
  }

  /** An app that is opened shows it all. */
  removeAll({ phoneId }: Caller) {
    this.db.run('DELETE FROM unconfirmed_pushes WHERE session_id = ?', phoneId);
  }
}
