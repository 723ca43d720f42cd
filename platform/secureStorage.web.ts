import type { SecureStorage } from './secureStorage';

const DATABASE = 'vinto-secure';
const ENTRIES = 'entries';

/** Every entry has a key of its own, so two tabs never race to make a shared one. */
interface SealedEntry {
  key: CryptoKey;
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

async function seal(text: string): Promise<SealedEntry> {
  const extractable = false;
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, extractable, [
    'encrypt',
    'decrypt',
  ]);
  const iv = crypto.getRandomValues(new Uint8Array(12));
  return {
    key,
    iv,
    data: await crypto.subtle.encrypt({ name: 'AES-GCM', iv }, key, new TextEncoder().encode(text)),
  };
}

const unseal = async ({ key, iv, data }: SealedEntry) =>
  new TextDecoder().decode(await crypto.subtle.decrypt({ name: 'AES-GCM', iv }, key, data));

const openDatabase = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open(DATABASE, 1);
    request.onupgradeneeded = () => request.result.createObjectStore(ENTRIES);
    request.onsuccess = () => resolve(request.result);
    request.onerror = () => reject(request.error);
  });

/** Opens the database for each use: a phone's browser drops connections that are held in the background. */
async function transact<T>(mode: IDBTransactionMode, operation: (entries: IDBObjectStore) => IDBRequest<T>) {
  const database = await openDatabase();
  return new Promise<T>((resolve, reject) => {
    const transaction = database.transaction(ENTRIES, mode);
    const request = operation(transaction.objectStore(ENTRIES));
    transaction.oncomplete = () => resolve(request.result);
    transaction.onabort = () => reject(transaction.error);
  }).finally(() => database.close());
}

function encryptedStorage(): SecureStorage {
  // Encrypting takes a moment, in which a later delete must not overtake the write.
  let last: Promise<unknown> = Promise.resolve();
  const inTurn = <T>(work: () => Promise<T>) => {
    const result = last.then(work, work);
    last = result;
    return result;
  };
  // A browser may refuse to store, as with blocked site data. Whoever has just used a one-time code must get in all the
  // same, so the page keeps the entry, and every look at it is another try.
  const unstored = new Map<string, string>();
  async function store(name: string, text: string) {
    unstored.set(name, text);
    const entry = await seal(text);
    await transact('readwrite', (entries) => entries.put(entry, name)).then(
      () => unstored.delete(name),
      () => {},
    );
    return text;
  }
  return {
    isLasting: true,
    get: (name) =>
      inTurn(async () => {
        const own = unstored.get(name);
        if (own !== undefined) return store(name, own);
        const entry = await transact<SealedEntry | undefined>('readonly', (entries) => entries.get(name));
        return entry && unseal(entry);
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
