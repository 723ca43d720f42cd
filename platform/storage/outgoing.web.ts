import { browserTable } from './browserTable';
import { type Sealed, seal, unseal } from './seal';
import { notKept, type Outgoing } from './types';

interface Entry {
  id: number;
  owner: string;
  /** The page that sends it. */
  page: string;
  text: Sealed;
  /** By the addresses that they had on that page. */
  files: Map<string, Blob>;
}

const LOCK = 'vinto-outgoing-';

function lastingOutgoing(): Outgoing {
  const transact = browserTable('vinto-outgoing', { autoIncrement: true, keyPath: 'id' });
  const page = crypto.randomUUID();
  let owner: string | undefined;
  let lock: Promise<void> | undefined;

  /** The browser gives it back when the page ends, however it ends. */
  const holdLock = () =>
    new Promise<void>((resolve, reject) => {
      const hold = () => {
        resolve();
        return new Promise<never>(() => {});
      };
      navigator.locks.request(LOCK + page, hold).catch(reject);
    });

  /** The pages that send nothing any more. This one does not either, but for what is in hand. */
  async function findEnded() {
    const entries = await transact<Entry[]>('readonly', (table) => table.getAll());
    // Asked after the look, or a page that has just taken something over would count as gone.
    const { held = [] } = await navigator.locks.query();
    const open = new Set(held.map(({ name }) => name));
    return new Set(
      entries.map((entry) => entry.page).filter((each) => each === page || !open.has(LOCK + each)),
    );
  }

  async function restore({ id, text, files }: Entry) {
    let restored = await unseal(text);
    for (const [address, file] of files)
      restored = restored.replaceAll(JSON.stringify(address), JSON.stringify(URL.createObjectURL(file)));
    return { id, text: restored };
  }

  return {
    async claim(claimant, inHand) {
      owner = claimant;
      lock ??= holdLock();
      await lock;
      const ended = await findEnded();
      const taken: Entry[] = [];
      await transact('readwrite', (table) => {
        const request: IDBRequest<Entry[]> = table.getAll();
        request.onsuccess = () => {
          for (const entry of request.result) {
            if (entry.owner !== claimant) table.delete(entry.id);
            else if (ended.has(entry.page) && !inHand.includes(entry.id)) {
              table.put({ ...entry, page });
              taken.push(entry);
            }
          }
        };
        return request;
      });
      return Promise.all(taken.map(restore));
    },
    async put(text, files, id) {
      const kept = files.map(async (file) => [file, await (await fetch(file)).blob()] as const);
      const entry = { page, text: await seal(text), files: new Map(await Promise.all(kept)) };
      if (!owner) throw notKept();
      const whole = { ...entry, owner, ...(id && { id }) };
      return Number(await transact('readwrite', (table) => table.put(whole)));
    },
    remove: (id) => transact('readwrite', (table) => table.delete(id)),
    async clear() {
      owner = undefined;
      await transact('readwrite', (table) => table.clear());
    },
  };
}

/** On plain HTTP the session ends with the page, and nothing is written to the disk. */
const passingOutgoing: Outgoing = {
  claim: async () => [],
  put: () => Promise.reject(notKept()),
  remove: async () => {},
  clear: async () => {},
};

export const outgoing = globalThis.crypto?.subtle && navigator.locks ? lastingOutgoing() : passingOutgoing;
