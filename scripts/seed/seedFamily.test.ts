/*
 * Seeds a temporary folder with small numbers, starts a test server on it and checks that all of
 * it comes back through ordinary queries.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { startTestServer, TestClock } from '../../server/testing';
import { seedFamily } from './seedFamily';

test('a seeded folder serves the asked numbers, also after the first sweep by age', async () => {
  const dataFolder = mkdtempSync(path.join(tmpdir(), 'vinto-seed-'));
  onTestFinished(() => rmSync(dataFolder, { recursive: true }));
  const [admin] = await seedFamily({ dataFolder, people: 3, chats: 7, messages: 203 });
  const clock = new TestClock();
  const server = await startTestServer({ dataFolder, clock });
  onTestFinished(() => server.close());
  await clock.advance(60_000);

  const { users } = await server.call(admin!, 'queryUsers', { limit: 100 });
  // The first chat gets more than half of the messages, about 114 of 203, so a limit of 300 lets
  // one page hold them.
  const { channels } = await server.call(admin!, 'queryChannels', { limit: 30, message_limit: 300 });
  expect([users.length, channels.length]).toEqual([3, 7]);
  expect(channels.flatMap(({ page }) => page.messages)).toHaveLength(203);
});
