import { createHash, randomBytes, timingSafeEqual } from 'node:crypto';
import { existsSync, readFileSync, renameSync, writeFileSync } from 'node:fs';

export const randomText = (bytes: number) => randomBytes(bytes).toString('base64url');

/** Fit for random secrets only: it is not slow enough for a password. */
export const hashOf = (secret: string) => createHash('sha256').update(secret).digest('base64url');

export const sameSecret = (a: string, b: string) =>
  timingSafeEqual(Buffer.from(hashOf(a)), Buffer.from(hashOf(b)));

/** Reads a key from its file, or makes it there, readable by the owner only. */
export function keptKey(file: string, bytes: number): { key: string; isNew: boolean } {
  const kept = existsSync(file) ? readFileSync(file, 'utf8').trim() : '';
  if (kept) return { key: kept, isNew: false };
  const key = randomText(bytes);
  writeFileSync(`${file}.new`, `${key}\n`, { mode: 0o600, flush: true });
  renameSync(`${file}.new`, file);
  return { key, isNew: true };
}
