import { onPress } from './presses';

/** As the service worker does. */
async function leave(action: string, cid: string, minutesAgo: number) {
  const press = { cid, title: 'Family', at: Date.now() - minutesAgo * 60_000 };
  await (await caches.open('vinto-presses')).put(`/${action}`, new Response(JSON.stringify(press)));
}

test('a press is taken by one window, unless it has lain there for long', async () => {
  await leave('new', 'messaging:a', 0);
  await leave('old', 'messaging:b', 30);
  const taken: string[] = [];
  for (const action of ['old', 'new', 'new']) onPress(action, ({ cid }) => taken.push(cid));
  const presses = await caches.open('vinto-presses');
  await expect.poll(() => presses.keys()).toEqual([]);
  await expect.poll(() => taken).toEqual(['messaging:a']);
});

test('a press that the worker tells of is taken at once, and not again when the app comes back', async () => {
  const taken: string[] = [];
  // So that it does not look by itself.
  const timers = vi.spyOn(window, 'setTimeout').mockReturnValue(0 as never);
  onPress('told', ({ cid }) => taken.push(cid));
  timers.mockRestore();
  await leave('told', 'messaging:c', 0);
  const data = { action: 'told', cid: 'messaging:c', title: 'Family' };
  navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data }));
  expect(taken).toEqual(['messaging:c']);
  const presses = await caches.open('vinto-presses');
  await expect.poll(() => presses.keys()).toEqual([]);
});
