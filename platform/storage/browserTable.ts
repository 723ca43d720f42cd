const ENTRIES = 'entries';

/** Where site data is blocked the very look at it throws. Firefox then refuses a `BroadcastChannel` as well. */
export function mayStore(): boolean {
  try {
    return Boolean(localStorage);
  } catch {
    return false;
  }
}

/** Has databases once the page's own are lost. */
let spare: Promise<Window> = Promise.resolve(window);
const frames: HTMLIFrameElement[] = [];

async function findSpare(open: (from: Window) => Promise<IDBDatabase>) {
  const frame = document.createElement('iframe');
  frame.hidden = true;
  document.body.append(frame);
  const found = frame.contentWindow as Window;
  try {
    (await open(found)).close();
  } catch (error) {
    frame.remove();
    throw error;
  }
  frames.push(frame);
  // What was just asked of the last one would stay unanswered, were it to go as well.
  if (frames.length > 2) frames.shift()?.remove();
  return found;
}

/** A browser's database of one table. Gives what runs an operation on it, as a transaction of its own. */
export function browserTable(database: string, options?: IDBObjectStoreParameters) {
  const openFrom = ({ indexedDB }: Window) =>
    new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open(database, 1);
      request.onupgradeneeded = () => request.result.createObjectStore(ENTRIES, options);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });

  /**
   * Safari takes the databases from a page for good when it ends the process behind them, as it does while apps rest. A
   * new frame has them again, until the next time.
   */
  const open = () =>
    openFrom(window).catch((error: DOMException) => {
      if (error.name !== 'UnknownError') throw error;
      const known = spare;
      return known.then(openFrom).catch(() => {
        if (spare === known) spare = findSpare(openFrom);
        return spare.then(openFrom);
      });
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
