import { onPageClose } from '../calls/onPageClose';
import { browserTable, mayStore } from './browserTable';
import { prepareLastSeal, type Sealed, seal, unseal, unsealLast } from './seal';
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

/** To what a page could only leave in `localStorage`, under the same name. Gone with a sign-out, also in another window. */
interface LastKey {
  id: string;
  owner: string;
  page: string;
  key: CryptoKey;
}

const isLastKey = (entry: Entry | LastKey): entry is LastKey => 'key' in entry;

/** In all. More than that would fill a phone's memory, and the app could not start. */
const MOST_BYTES = 32 * 2 ** 20;
let copiedBytes = 0;

/** Firefox reads a blob from the database only for as long as an entry there holds that very blob. */
async function copyOf(file: Blob) {
  if (copiedBytes + file.size > MOST_BYTES) return file;
  copiedBytes += file.size;
  return file.arrayBuffer().then(
    (bytes) => new Blob([bytes], { type: file.type }),
    // One that cannot be read must not keep the rest from coming back.
    () => file,
  );
}

/** What each storage holds of a file, by the address that it has or had on this page. */
const holdings: ((address: string) => Promise<Blob | undefined>)[] = [];

/**
 * Gives a copy. Safari takes its files from a page together with its databases (`browserTable`), and lets nobody read what
 * is written anew. What was kept on the disk lasts.
 */
async function read(address: string): Promise<Blob> {
  try {
    return await (await fetch(address)).blob();
  } catch (error) {
    const found = await Promise.all(holdings.map((find) => find(address)));
    const kept = found.find(Boolean);
    if (!kept) throw error;
    return new Response(kept).blob();
  }
}

function lastingStorage(name: string): Outgoing {
  const lockOf = (each: string) => `vinto-${name}-${each}`;
  const transact = browserTable(`vinto-${name}`, { autoIncrement: true, keyPath: 'id' });
  const page = crypto.randomUUID();
  let owner: string | undefined;
  /** This page, and those that have ended, whose place it has taken. */
  const own = new Set<string>();
  /** Files by the address that they have on this page, with the one that they had on the former. */
  const restored = new Map<string, string>();
  let lastWords = () => [] as string[];
  let lastSeal: Awaited<ReturnType<typeof prepareLastSeal>> | undefined;

  /** Keeps nothing more of a member who has signed out, in whichever window. */
  const signOuts = new BroadcastChannel(`vinto-${name}`);
  const forget = (leaver?: string) => {
    if (owner === leaver) owner = undefined;
  };
  signOuts.onmessage = ({ data }) => forget(data);

  // By now the database finishes nothing.
  onPageClose(() => {
    const texts = owner ? lastWords() : [];
    const sealed = texts.length > 0 && lastSeal?.sealAtOnce(JSON.stringify(texts));
    if (!sealed) return;
    localStorage.setItem(lockOf(page), sealed);
    lastSeal = undefined;
  }, true);
  // The browser kept the page after all.
  addEventListener('pageshow', () => localStorage.removeItem(lockOf(page)));

  async function takeLastWords(claimant: string) {
    for (const name of Object.keys(localStorage).filter((each) => each.startsWith(lockOf('')))) {
      const left = await transact<LastKey | undefined>('readonly', (table) => table.get(name));
      // They name files that lie in the entries of that page, which another window takes over.
      if (left && !own.has(left.page)) continue;
      const sealed = localStorage.getItem(name);
      const texts = sealed && left?.owner === claimant ? await unsealLast(left.key, sealed) : '[]';
      for (const text of JSON.parse(texts)) await put(text, []);
      localStorage.removeItem(name);
    }
  }

  async function prepareLastWords(claimant: string) {
    const next = lastSeal ?? (await prepareLastSeal());
    const lastKey: LastKey = { id: lockOf(page), owner: claimant, page, key: next.key };
    await transact('readwrite', (table) => table.put(lastKey));
    lastSeal = next;
  }

  /** A page leaves its words before its lock. */
  const isOfNoUse = ({ id, page: of }: LastKey) =>
    of !== page && own.has(of) && localStorage.getItem(id) === null;

  /** Unless another page has it. The browser gives the lock back when this page ends, however it ends. */
  const takePlaceOf = (each: string) =>
    new Promise<void>((resolve, reject) => {
      const hold = (lock: Lock | null) => {
        if (lock) own.add(each);
        resolve();
        return lock && new Promise<never>(() => {});
      };
      navigator.locks.request(lockOf(each), { ifAvailable: true }, hold).catch(reject);
    });

  /** What ended pages left stays as it is: Safari could not read the files of an entry that is written anew. */
  async function followEnded() {
    await takePlaceOf(page);
    const entries = await transact<(Entry | LastKey)[]>('readonly', (table) => table.getAll());
    await Promise.all([...new Set(entries.map((entry) => entry.page))].map(takePlaceOf));
  }

  async function restore({ id, text, files }: Entry) {
    let whole = await unseal(text);
    for (const [address, file] of files) {
      const copy = await copyOf(file);
      const here = URL.createObjectURL(copy);
      restored.set(here, address);
      whole = whole.replaceAll(JSON.stringify(address), JSON.stringify(here));
    }
    return { id, text: whole };
  }

  holdings.push(async (address) => {
    const entries = await transact<(Entry | LastKey)[]>('readonly', (table) => table.getAll());
    const files = new Map(entries.flatMap((entry) => (isLastKey(entry) ? [] : [...entry.files])));
    return files.get(address) ?? files.get(restored.get(address) ?? '');
  });

  async function put(text: string, files: string[], id?: number) {
    const writer = owner;
    const kept = files.map(async (file) => [file, await read(file)] as const);
    const entry = { page, text: await seal(text), files: new Map(await Promise.all(kept)) };
    // A large file takes its time, and the next member may have signed in.
    if (!writer || writer !== owner) throw notKept();
    const whole = { ...entry, owner, ...(id && { id }) };
    return Number(await transact('readwrite', (table) => table.put(whole)));
  }

  return {
    async claim(claimant, inHand, unwritten) {
      owner = claimant;
      lastWords = unwritten ?? (() => []);
      await followEnded();
      // Without room for them they stay where they are, and keep nothing else from coming back.
      await takeLastWords(claimant).catch(() => {});
      const taken: Entry[] = [];
      await transact('readwrite', (table) => {
        const request: IDBRequest<(Entry | LastKey)[]> = table.getAll();
        request.onsuccess = () => {
          for (const entry of request.result) {
            const isKey = isLastKey(entry);
            if (entry.owner !== claimant || (isKey && isOfNoUse(entry))) table.delete(entry.id);
            else if (!isKey && own.has(entry.page) && !inHand.includes(entry.id)) taken.push(entry);
          }
        };
        return request;
      });
      if (unwritten) await prepareLastWords(claimant).catch(() => {});
      // One that is damaged must not keep the rest from coming back.
      const left = await Promise.all(taken.map((entry) => restore(entry).catch(() => [])));
      return left.flat();
    },
    async hasHeritage() {
      const entries = await transact<(Entry | LastKey)[]>('readonly', (table) => table.getAll());
      const { held = [] } = await navigator.locks.query();
      const open = new Set(held.map(({ name }) => name));
      return entries.some(
        (entry) => entry.owner === owner && !own.has(entry.page) && !open.has(lockOf(entry.page)),
      );
    },
    put,
    read,
    remove: (id) => transact('readwrite', (table) => table.delete(id)),
    async isEmpty() {
      const entries = await transact<(Entry | LastKey)[]>('readonly', (table) => table.getAll());
      return entries.every((entry) => isLastKey(entry) && localStorage.getItem(entry.id) === null);
    },
    async clear() {
      const leaver = owner;
      forget(leaver);
      signOuts.postMessage(leaver);
      // An address in use may keep its file on the disk.
      for (const address of restored.keys()) URL.revokeObjectURL(address);
      restored.clear();
      await transact('readwrite', (table) => {
        const request: IDBRequest<(Entry | LastKey)[]> = table.getAll();
        request.onsuccess = () => {
          // This window may hear of it late, when the next member has signed in elsewhere.
          for (const entry of request.result.filter((each) => !leaver || each.owner === leaver)) {
            if (isLastKey(entry)) localStorage.removeItem(entry.id);
            table.delete(entry.id);
          }
        };
        return request;
      });
    },
  };
}

/** On plain HTTP the session ends with the page, and nothing is written to the disk. */
const passingStorage: Outgoing = {
  claim: async () => [],
  put: () => Promise.reject(notKept()),
  remove: async () => {},
  isEmpty: async () => true,
  clear: async () => {},
};

const storageOf = (name: string) =>
  globalThis.crypto?.subtle && navigator.locks && mayStore() ? lastingStorage(name) : passingStorage;

export const outgoing = storageOf('outgoing');
/** What was recorded or chosen for a message, and is neither uploaded nor sent yet. At first only recordings lay there. */
export const unsentFiles = storageOf('recordings');
/** A page that ends behind a picker never learns what was picked. */
export const picking = passingStorage;
