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

function encryptedStorage(): SecureStorage {
  // Encrypting takes a moment, in which a later delete must not overtake the write.
  const inTurn = pLimit(1);
  // A browser may refuse to store, as with blocked site data. Whoever has just used a one-time code must get in all the
  // same, so the page keeps the entry, and every look at it is another try.
  const unstored = new Map<string, string>();
  async function store(name: string, text: string) {
    askToStay();
    unstored.set(name, text);
    const entry = await seal(text);
    await transact('readwrite', (entries) => entries.put(entry, name)).then(
      () => unstored.delete(name),
      () => {},
    );
    return text;
  }
  return {
    isLasting: mayStore(),
    get: (name) =>
      inTurn(async () => {
        const own = unstored.get(name);
        if (own !== undefined) return store(name, own);
        // What is blocked holds nothing. Anything else may be over soon, such as a full disk.
        const entry = await transact<Sealed | undefined>('readonly', (entries) => entries.get(name)).catch(
          (error) => (mayStore() ? Promise.reject(error) : undefined),
        );
        return entry && unseal(entry).catch(() => undefined);
      }),
    set: (name, text) => inTurn(async () => void (await store(name, text))),
    delete: (name) =>
      inTurn(() => {
        unstored.delete(name);
        return transact('readwrite', (entries) => entries.delete(name));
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
