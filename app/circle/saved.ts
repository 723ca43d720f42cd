import pLimit from 'p-limit';
import type { MeRecord } from '../../clients/protocol';
import type { SecureStorage } from '../../platform';
import { isMeRecord, parseRecord } from './answers';

const SESSION = 'vinto.session';
const ME = 'vinto.me';
const DRAVEL_KEY = 'vinto.dravelKey';

export type Saved = ReturnType<typeof createSaved>;

/** What outlives the app. What a device cannot read for a while, as with a full disk, is as it was when last seen. */
export function createSaved(storage: SecureStorage) {
  // Operations take turns, so that no new session slips in between looking at the stored one and acting on it.
  const inTurn = pLimit(1);
  const seen = new Map<string, string | undefined>();

  /** Rejects only while an entry has not been seen since the app started. */
  async function read(name: string) {
    try {
      // A phone that comes back to the app may refuse the first read.
      seen.set(name, await storage.get(name).catch(() => storage.get(name)));
    } catch (error) {
      if (!seen.has(name)) throw error;
    }
    return seen.get(name) || undefined;
  }

  async function write(name: string, text: string) {
    await storage.set(name, text);
    seen.set(name, text);
  }

  function remove(name: string) {
    seen.set(name, undefined);
    return storage.delete(name);
  }

  /** The session that was forgotten last. The device may still hold it, and so may the server. */
  let left: string | undefined;

  async function readSession() {
    const session = await read(SESSION);
    if (!session || session !== left) return session;
    await remove(SESSION).catch(() => {});
    return undefined;
  }

  const readOrNothing = (name: string) => inTurn(() => read(name)).catch(() => undefined);

  const changeFor = (session: string | undefined, change: () => Promise<void>) =>
    inTurn(async () => {
      if (session !== undefined && (await readSession()) !== session) return false;
      await change();
      return true;
    });

  return {
    /** Rejects when the device cannot tell: a member who is taken for signed out would ask to join anew. */
    session: () => inTurn(readSession),
    setSession: (session: string) =>
      inTurn(() => {
        left = undefined;
        return write(SESSION, session);
      }),
    /** Takes a session that cannot be read for none, for as long as it cannot. */
    passOverUnread: () => inTurn(async () => void seen.set(SESSION, undefined)),

    async me(): Promise<MeRecord | undefined> {
      const record = parseRecord(await readOrNothing(ME));
      return record && isMeRecord(record) ? record : undefined;
    },
    /** With `onlyFor`, does nothing and answers false unless that is still the stored session. */
    setMe: (me: MeRecord, onlyFor?: string) =>
      changeFor(onlyFor, () => write(ME, JSON.stringify({ ...me, chatToken: undefined }))),

    dravelKey: () => readOrNothing(DRAVEL_KEY),
    setDravelKey: (key: string) => inTurn(() => write(DRAVEL_KEY, key)),

    /** Forgets session and user; the message service's key stays. `onlyFor` as in `setMe`. */
    clear: (onlyFor?: string) =>
      changeFor(onlyFor, async () => {
        left = seen.get(SESSION) ?? left;
        await remove(SESSION);
        await remove(ME);
      }),
  };
}
