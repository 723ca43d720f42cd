import type { Database } from '../core/Database';

/** The messages that lately went from the person's chats. */
export const removedMessageIds = (db: Database, userId: string) =>
  db.column<string>(
    'SELECT r.id FROM members m JOIN removed_messages r USING (cid) WHERE m.user_id = ?',
    userId,
  );
