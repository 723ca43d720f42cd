const ENTRIES = 'entries';

/** Where site data is blocked the very look at it throws. Firefox then refuses a `BroadcastChannel` as well. */
export function mayStore(): boolean {
  try {
    return Boolean(localStorage);
  } catch {
    return false;
  }
}

/** A browser's database of one table. Gives what runs an operation on it, as a transaction of its own. */
export function browserTable(database: string, options?: IDBObjectStoreParameters) {
  const open = () =>
    new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(database, 1);
      request.onupgradeneeded = () => request.result.createObjectStore(ENTRIES, options);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });

  /** Opens the database for each use: a phone's browser drops connections that are held in the background. */
  return async <T>(mode: IDBTransactionMode, operation: (entries: IDBObjectStore) => IDBRequest<T>) => {
    const connection = await open();
    return new Promise<T>((resolve, reject) => {
      const transaction = connection.transaction(ENTRIES, mode);
      const request = operation(transaction.objectStore(ENTRIES));
      transaction.oncomplete = () => resolve(request.result);
      transaction.onabort = () => reject(transaction.error);
    }).finally(() => connection.close());
  };
}
