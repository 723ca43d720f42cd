import { secureStorage } from './secureStorage';

const NAME = 'test.secret';

const settled = <T,>(request: IDBRequest<T>) =>
  new Promise<T>((resolve) => request.addEventListener('success', () => resolve(request.result)));

async function onDisk<T>(operation: (entries: IDBObjectStore) => IDBRequest<T>) {
  const database = await settled(indexedDB.open('vinto-secure'));
  const entries = database.transaction('entries', 'readwrite').objectStore('entries');
  return settled(operation(entries)).finally(() => database.close());
}

const clearAway = () => onDisk((entries) => entries.delete(NAME));

afterEach(async () => {
  await secureStorage.delete(NAME);
  await clearAway();
});

test('an entry is stored encrypted, under a key that cannot be read out', async () => {
  await secureStorage.set(NAME, 'sécret session');
  expect(await secureStorage.get(NAME)).toBe('sécret session');
  const entry = await onDisk((entries) => entries.get(NAME));
  expect(JSON.stringify(entry) + new TextDecoder().decode(entry.data)).not.toContain('session');
  await expect(crypto.subtle.exportKey('raw', entry.key)).rejects.toThrow();
});

test('a delete does not overtake the write before it', async () => {
  await Promise.all([secureStorage.set(NAME, 'text'), secureStorage.delete(NAME)]);
  expect(await secureStorage.get(NAME)).toBeUndefined();
});

test('a damaged entry counts as absent, and can be written anew', async () => {
  await secureStorage.set(NAME, 'text');
  const entry = await onDisk((entries) => entries.get(NAME));
  await onDisk((entries) => entries.put({ ...entry, data: entry.data.slice(1) }, NAME));
  expect(await secureStorage.get(NAME)).toBeUndefined();
  await secureStorage.set(NAME, 'again');
  expect(await secureStorage.get(NAME)).toBe('again');
});

test('an entry is deleted also where there is no room to write anything', async () => {
  await secureStorage.set(NAME, 'text');
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('Full.', 'QuotaExceededError');
  });
  await secureStorage.delete(NAME);
  expect(await onDisk((entries) => entries.get(NAME))).toBeUndefined();
});

test('what the browser refuses to store lasts as long as the page, and is stored once it can be', async () => {
  const refusal = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new DOMException('Blocked.', 'SecurityError');
  });
  await secureStorage.set(NAME, 'text');
  expect(await secureStorage.get(NAME)).toBe('text');
  refusal.mockRestore();
  expect(await onDisk((entries) => entries.get(NAME))).toBeUndefined();
  expect(await secureStorage.get(NAME)).toBe('text');
  expect(await onDisk((entries) => entries.get(NAME))).toBeDefined();
});

test('an open page brings back what the browser has cleared away, unless it was deleted or is newer than the page knows', async () => {
  // Apart, since the bundler takes a text within `new URL` for the name of a file.
  const anew = `./secureStorage.web.ts?${crypto.randomUUID()}`;
  const other: typeof import('./secureStorage') = await import(
    /* @vite-ignore */ new URL(anew, import.meta.url).href
  );
  await other.secureStorage.set(NAME, 'text');
  expect(await secureStorage.get(NAME)).toBe('text');
  await clearAway();
  expect(await secureStorage.get(NAME)).toBe('text');
  expect(await onDisk((entries) => entries.get(NAME))).toBeDefined();

  await other.secureStorage.set(NAME, 'newer');
  await clearAway();
  await expect(secureStorage.get(NAME)).rejects.toThrow();
  expect(secureStorage.mayBeGone).toBe(true);
  expect(await other.secureStorage.get(NAME)).toBe('newer');

  const marks = Object.entries(localStorage);
  await other.secureStorage.delete(NAME);
  expect(await secureStorage.get(NAME)).toBeUndefined();
  // A browser that is killed right then has not written this down.
  for (const [place, mark] of marks) localStorage.setItem(place, mark);
  expect(await other.secureStorage.get(NAME)).toBeUndefined();
  await clearAway();
  expect(await other.secureStorage.get(NAME)).toBeUndefined();

  await secureStorage.set(NAME, 'text');
  // As a former version of the page has left it.
  localStorage.clear();
  expect(await secureStorage.get(NAME)).toBe('text');
  await clearAway();
  expect(await secureStorage.get(NAME)).toBe('text');
  await clearAway();
  // As whoever clears the site's data themselves.
  localStorage.clear();
  expect(await secureStorage.get(NAME)).toBeUndefined();
});

test.each([
  ['Google Inc.', 'is asked with each entry', 2],
  // Firefox, which would ask its user.
  ['', 'is not asked', 0],
])('a browser of the vendor "%s" %s to keep them also when room is short', async (vendor, _, times) => {
  vi.spyOn(navigator, 'vendor', 'get').mockReturnValue(vendor);
  const asked = vi.spyOn(navigator.storage, 'persist');
  await secureStorage.set(NAME, 'text');
  await secureStorage.set(NAME, 'another');
  expect(asked).toHaveBeenCalledTimes(times);
});
