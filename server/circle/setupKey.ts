import { scrypt } from 'node:crypto';
import { promisify } from 'node:util';
import type { Context } from '../context';
import { randomText } from '../core/secrets';

const MIN_LENGTH = 12;

/** A chosen key may be somebody's password. */
const slowHashOf = async (key: string, salt: string) =>
  ((await promisify(scrypt)(key, salt, 32)) as Buffer).toString('base64url');

/** Changing the key is the one way to sign out an admin's lost phone. */
export async function takeUpSetupKey({ db, circle }: Context, key: string) {
  if ([...key].length < MIN_LENGTH) throw new Error(`The setup key needs ${MIN_LENGTH} characters or more.`);
  const known = db.get<{ salt: string; hash: string }>('SELECT * FROM setup_key');
  const salt = known?.salt ?? randomText(16);
  const hash = await slowHashOf(key, salt);
  if (hash === known?.hash) return;
  await db.write(() => {
    if (known) circle.signOutAdmin();
    db.run('DELETE FROM setup_key');
    db.run('INSERT INTO setup_key VALUES (?, ?)', salt, hash);
  });
}
