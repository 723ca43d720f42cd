import { Refused } from '../core/errors';
import type { Service } from './service';

/** Far more than anybody writes in a month, after which it goes. */
export const MAX_STORED_BYTES = 32 * 1024 * 1024;

/**
 * Before all that takes room. One person could otherwise fill the disk, and everybody would wait for the hourly rewriting
 * of the database.
 */
export function requireRoomFor({ db, disk }: Service, userId: string) {
  disk.requireRoomForWords();
  const [bytes = 0] = db.column<number>('SELECT bytes FROM stored_bytes WHERE user_id = ?', userId);
  // A client tries a 429 again for minutes before it says why.
  if (bytes >= MAX_STORED_BYTES)
    throw new Refused(403, 'You have sent more than the server can keep. Delete some of it first.');
}
