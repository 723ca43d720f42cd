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
