import pLimit from 'p-limit';
import type { MeRecord } from '../../clients/protocol';
import type { SecureStorage } from '../../platform';
import { isMeRecord, parseRecord } from './answers';

const SESSION = 'vinto.session';
const ME = 'vinto.me';
const DRAVEL_KEY = 'vinto.dravelKey';

export type Saved = ReturnType<typeof createSaved>;

/** What outlives the app. An entry that is unreadable or damaged counts as absent. */
export function createSaved(storage: SecureStorage) {
  // Operations take turns, so that no new session slips in between looking at the stored one and acting on it.
  const inTurn = pLimit(1);

  // A phone that comes back to the app may refuse the first read, and a member without a session is signed out.
  const read = async (name: string) =>
    (await storage
      .get(name)
      .catch(() => storage.get(name))
      .catch(() => undefined)) || undefined;

  const changeFor = (session: string | undefined, change: () => Promise<void>) =>
    inTurn(async () => {
      if (session !== undefined && (await read(SESSION)) !== session) return false;
      await change();
      return true;
    });

  return {
    session: () => inTurn(() => read(SESSION)),
    setSession: (session: string) => inTurn(() => storage.set(SESSION, session)),

    async me(): Promise<MeRecord | undefined> {
      const record = parseRecord(await inTurn(() => read(ME)));
      return record && isMeRecord(record) ? record : undefined;
    },
    /** With `onlyFor`, does nothing and answers false unless that is still the stored session. */
    setMe: (me: MeRecord, onlyFor?: string) =>
      changeFor(onlyFor, () => storage.set(ME, JSON.stringify({ ...me, chatToken: undefined }))),

    dravelKey: () => inTurn(() => read(DRAVEL_KEY)),
    setDravelKey: (key: string) => inTurn(() => storage.set(DRAVEL_KEY, key)),

    /** Forgets session and user; the message service's key stays. `onlyFor` as in `setMe`. */
    clear: (onlyFor?: string) =>
      changeFor(onlyFor, async () => {
        await storage.delete(SESSION);
        await storage.delete(ME);
      }),
  };
}
