import { browserTable } from './browserTable';
import { outgoing } from './outgoing';

const claimAll = (owner: string) => outgoing.claim(owner, []);

beforeEach(() => outgoing.clear());
afterEach(() => outgoing.clear());

test('a text comes back with its files, under the addresses that they have then', async () => {
  await claimAll('ann');
  expect(await outgoing.isEmpty()).toBe(true);
  const file = URL.createObjectURL(new Blob(['a photo'], { type: 'image/png' }));
  const id = await outgoing.put(JSON.stringify({ uri: file }), [file]);
  const later = await outgoing.put('later', []);
  expect(await outgoing.isEmpty()).toBe(false);
  URL.revokeObjectURL(file);
  expect(await outgoing.claim('ann', [id, later])).toEqual([]);

  const [first, second] = await claimAll('ann');
  expect(second).toEqual({ id: later, text: 'later' });
  const { uri } = JSON.parse(first!.text);
  expect(await (await fetch(uri)).text()).toBe('a photo');
  // An address in use would leave the file on the disk.
  await outgoing.clear();
  await expect(fetch(uri)).rejects.toThrow();
});

test('a page that has lost its databases and its files goes on with what is on the disk', async () => {
  await claimAll('ann');
  const file = URL.createObjectURL(new Blob(['spoken words']));
  const id = await outgoing.put(JSON.stringify([file]), [file]);
  const deleted = await outgoing.put('Deleted', []);
  URL.revokeObjectURL(file);
  const lost = new DOMException('Connection lost.', 'UnknownError');
  const opening = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    const request = { error: lost } as IDBOpenDBRequest;
    queueMicrotask(() => request.onerror?.(new Event('error')));
    return request;
  });
  await Promise.all([outgoing.put(JSON.stringify(['Reworded', file]), [file], id), outgoing.remove(deleted)]);
  expect(opening).toHaveBeenCalled();
  opening.mockRestore();

  const [left, ...others] = await claimAll('ann');
  expect(others).toEqual([]);
  const [, here] = JSON.parse(left!.text);
  expect(await (await outgoing.read!(here)).text()).toBe('spoken words');
  URL.revokeObjectURL(here);
  expect(await (await outgoing.read!(here)).text()).toBe('spoken words');
});

test('nothing is left of one person for the next, nor after a sign-out', async () => {
  await claimAll('ann');
  await outgoing.put('From Ann', []);
  expect(await claimAll('ben')).toEqual([]);
  expect(await claimAll('ann')).toEqual([]);

  await outgoing.put('From Ann', []);
  const late = outgoing.put('Late', []);
  await Promise.all([outgoing.clear(), expect(late).rejects.toThrow()]);
  expect(await claimAll('ann')).toEqual([]);

  const slow = outgoing.put('Late', []);
  await Promise.all([claimAll('ben'), expect(slow).rejects.toThrow()]);
  expect(await claimAll('ben')).toEqual([]);
});

test('what was still to be written as the page ended is there at the next start, for the same person', async () => {
  const endPage = () => {
    window.dispatchEvent(new Event('pagehide'));
    return outgoing.claim('ann', []);
  };
  await outgoing.claim('ann', [], () => ['Last words: ä']);
  expect(await endPage()).toEqual([{ id: expect.any(Number), text: 'Last words: ä' }]);

  await outgoing.claim('ben', [], () => ['A secret']);
  expect(await endPage()).toEqual([]);

  await outgoing.claim('ann', [], () => ['Signed out']);
  await outgoing.clear();
  expect(await endPage()).toEqual([]);
});

/** The same storage, as another window of this browser has it. */
function openWindow(): Promise<typeof import('./outgoing')> {
  // Apart, since the bundler takes a text within `new URL` for the name of a file.
  const anew = `./outgoing.web.ts?${crypto.randomUUID()}`;
  return import(/* @vite-ignore */ new URL(anew, import.meta.url).href);
}

test("a page's last words do not lie open, and nobody reads them after a sign-out in another window", async () => {
  const other = await openWindow();
  await other.outgoing.claim('ann', []);
  await outgoing.claim('ann', [], () => ['A secret']);
  window.dispatchEvent(new Event('pagehide'));
  expect(await other.outgoing.isEmpty()).toBe(false);
  const [left, ...others] = Object.entries(localStorage).filter(([name]) =>
    name.startsWith('vinto-outgoing'),
  );
  expect(others).toEqual([]);
  expect(left?.[1]).toHaveLength(JSON.stringify(['A secret']).length);
  expect(left?.[1]).not.toContain('secret');

  await other.outgoing.clear();
  expect(await other.outgoing.isEmpty()).toBe(true);
  await expect(outgoing.put('Typed on', [])).rejects.toThrow();
  expect(await claimAll('ann')).toEqual([]);
});

test('many videos that wait do not fill the memory at the start', async () => {
  const { outgoing: anew } = await openWindow();
  await anew.claim('ann', []);
  const videos = [12, 13, 14].map((size) => URL.createObjectURL(new Blob([new Uint8Array(size * 2 ** 20)])));
  for (const video of videos) await anew.put(JSON.stringify(video), [video]);
  const reading = vi.spyOn(Blob.prototype, 'arrayBuffer');
  const left = await anew.claim('ann', []);
  expect(reading.mock.contexts.map((file) => (file as Blob).size / 2 ** 20)).toEqual([12, 13]);
  reading.mockRestore();
  const sizes = left.map(async ({ text }) => (await anew.read!(JSON.parse(text))).size / 2 ** 20);
  expect(await Promise.all(sizes)).toEqual([12, 13, 14]);
});

test('a window learns of what another one leaves once that has ended, and not before', async () => {
  await claimAll('ann');
  const frame = document.body.appendChild(document.createElement('iframe'));
  const module = new URL(`./outgoing.web.ts?${crypto.randomUUID()}`, import.meta.url).href;
  const { outgoing: other } = await (frame.contentWindow as Window & typeof globalThis).eval(
    `import(${JSON.stringify(module)})`,
  );
  await other.claim('ann', []);
  await other.put('From there', []);
  expect(await outgoing.hasHeritage!()).toBe(false);
  frame.remove();
  await expect.poll(() => outgoing.hasHeritage!()).toBe(true);
  expect(await claimAll('ann')).toMatchObject([{ text: 'From there' }]);
  expect(await outgoing.hasHeritage!()).toBe(false);
});

test('a damaged entry keeps no other from coming back', async () => {
  await claimAll('ann');
  const damaged = await outgoing.put('Damaged', []);
  const whole = await outgoing.put('Whole', []);
  await browserTable('vinto-outgoing')('readwrite', (table) => {
    const request = table.get(damaged);
    request.onsuccess = () =>
      table.put({ ...request.result, text: { ...request.result.text, iv: undefined } });
    return request;
  });
  expect(await claimAll('ann')).toEqual([{ id: whole, text: 'Whole' }]);
});

test('the last words of a page go to the window that has its files', async () => {
  const other = await openWindow();
  await other.outgoing.claim('ann', [], () => ['Said there']);
  const photo = await other.outgoing.put('A photo', []);
  window.dispatchEvent(new Event('pagehide'));
  // It has not ended yet, or a third window is faster.
  expect(await claimAll('ann')).toEqual([]);
  const left = await other.outgoing.claim('ann', []);
  expect(left.map(({ text }) => text)).toEqual(['A photo', 'Said there']);
  expect(left[0]?.id).toBe(photo);
});

test('a window that hears late of a sign-out leaves what the next member has waiting', async () => {
  const other = await openWindow();
  await claimAll('ann');
  await other.outgoing.claim('ben', []);
  await other.outgoing.put('From Ben', []);
  await outgoing.clear();
  await other.outgoing.put('From Ben, too', []);
  const left = await other.outgoing.claim('ben', []);
  expect(left.map(({ text }) => text)).toEqual(['From Ben', 'From Ben, too']);
  await other.outgoing.clear();
});

test('where site data is blocked the app starts all the same, and nothing is kept', async () => {
  function refuse(): never {
    throw new DOMException('The operation is insecure.', 'SecurityError');
  }
  vi.spyOn(window, 'localStorage', 'get').mockImplementation(refuse);
  vi.stubGlobal('BroadcastChannel', refuse);
  onTestFinished(() => void vi.unstubAllGlobals());
  const { outgoing: blocked } = await openWindow();
  expect(await blocked.claim('ann', [])).toEqual([]);
  await expect(blocked.put('Hello', [])).rejects.toThrow();
});
