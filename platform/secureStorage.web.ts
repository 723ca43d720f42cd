import pLimit from 'p-limit';
import type { SecureStorage } from './secureStorage';
import { browserTable, mayStore } from './storage/browserTable';
import { type Sealed, seal, unseal } from './storage/seal';

const transact = browserTable('vinto-secure');

/**
 * With little room on the device, Chromium clears sites away, also open ones. It spares whoever asks to stay and may notify, is
 * installed or often visited. That may come later, so each entry asks anew. Firefox, which names no vendor, would bother its
 * user with the question.
 */
function askToStay() {
  if (navigator.vendor) navigator.storage?.persist?.().catch(() => {});
}

/**
 * Each entry has a mark in `localStorage`, which Chromium leaves alone when it clears databases away. A sign-out takes the mark
 * along, in whichever window, and so does whoever clears the site's data themselves.
 */
const placeOf = (name: string) => `vinto-secure-${name}`;
const markOf = (name: string) => (mayStore() ? localStorage.getItem(placeOf(name)) : null);
const unmark = (name: string) => mayStore() && localStorage.removeItem(placeOf(name));

/** Gives nothing where there is no room for a mark. */
function markAnew(name: string) {
  try {
    const mark = crypto.randomUUID();
    localStorage.setItem(placeOf(name), mark);
    return mark;
  } catch {
    return undefined;
  }
}

function encryptedStorage(): SecureStorage {
  // Encrypting takes a moment, in which a later delete must not overtake the write.
  const inTurn = pLimit(1);
  // A browser may refuse to store, as with blocked site data. Whoever has just used a one-time code must get in all the
  // same, so the page keeps the entry, and every look at it is another try.
  const unstored = new Map<string, string>();
  /** What this page has last seen on the disk. */
  const seen = new Map<string, { text: string; mark?: string }>();
  let mayBeGone = false;

  async function store(name: string, text: string) {
    askToStay();
    unstored.set(name, text);
    const entry = await seal(text);
    try {
      await transact('readwrite', (entries) => entries.put(entry, name));
      unstored.delete(name);
      seen.set(name, { text, mark: markAnew(name) });
    } catch {}
    return text;
  }

  /** What was not deleted, yet is gone. Another window may have stored a newer one than this page has seen. */
  function bringBack(name: string) {
    const mark = markOf(name);
    if (!mark) return undefined;
    const last = seen.get(name);
    if (last?.mark === mark) return store(name, last.text);
    mayBeGone = true;
    throw new Error('The browser has cleared this entry away.');
  }

  return {
    isLasting: mayStore(),
    get mayBeGone() {
      return mayBeGone;
    },
    get: (name) =>
      inTurn(async () => {
        const own = unstored.get(name);
        if (own !== undefined) return store(name, own);
        const mark = markOf(name);
        // What is blocked holds nothing. Anything else may be over soon, such as a full disk.
        const entry = await transact<Sealed | null | undefined>('readonly', (entries) =>
          entries.get(name),
        ).catch((error) => (mayStore() ? Promise.reject(error) : undefined));
        if (entry === null) {
          unmark(name);
          return undefined;
        }
        if (!entry) return bringBack(name);
        const text = await unseal(entry).catch(() => undefined);
        // Former versions of the page have left theirs without a mark.
        if (text !== undefined) seen.set(name, { text, mark: mark ?? markAnew(name) });
        return text;
      }),
    set: (name, text) => inTurn(async () => void (await store(name, text))),
    delete: (name) =>
      inTurn(async () => {
        unstored.delete(name);
        unmark(name);
        // A browser that is killed may still have the mark, so the entry's place must not look as if it had been cleared away.
        await transact('readwrite', (entries) => entries.put(null, name)).catch(() =>
          // Without room even for that.
          transact('readwrite', (entries) => entries.delete(name)),
        );
      }),
  };
}

function memoryStorage(): SecureStorage {
  const entries = new Map<string, string>();
  return {
    isLasting: false,
    get: async (name) => entries.get(name),
    set: async (name, text) => void entries.set(name, text),
    delete: async (name) => void entries.delete(name),
  };
}

/** A page on plain HTTP is given no encryption, and there nothing is written to the disk at all. */
export const secureStorage = globalThis.crypto?.subtle ? encryptedStorage() : memoryStorage();
