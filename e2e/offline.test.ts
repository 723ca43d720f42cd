/*
 * Follows one message through a store that outlives the page. The SQLite file is open in the test,
 * and the page reaches it through two exposed functions, so the test can read what the kit wrote.
 * The store is filled online, then used without a server, and last its waiting task is sent.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { nodeSqlite } from '../testing/nodeSqlite';
import { familyChat } from './harness/familyChat';
import { setUpJourney } from './harness/journey';

const vinto = setUpJourney();

test('started without a server the kit shows its chats, takes a message, and sends it when the server is back', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-store-'));
  const file = nodeSqlite(folder).open({ location: 'databases', name: 'store.db' });
  onTestFinished(() => {
    file.close();
    rmSync(folder, { recursive: true });
  });
  const stored = async (sql: string) => (await file.execute(sql, [])).rows;
  const { ann, benSays, newest } = await familyChat(vinto.server);
  await benSays('Dinner is at seven');
  const phone = await vinto.host(ann, 'Offline');
  // Exposed functions outlast a reload, so the second start finds the same store.
  await phone.page.exposeFunction('execute', file.execute);
  await phone.page.exposeFunction('executeBatch', file.executeBatch);

  await phone.press('Start');
  await phone.sees('Family');
  // The message must be stored before the server stops, as the next start has to show it from
  // there.
  await expect.poll(() => stored('SELECT text FROM messages')).toEqual([{ text: 'Dinner is at seven' }]);

  await phone.page.reload();
  await phone.sees('Start');
  await vinto.server.stop();
  await phone.press('Start');
  await phone.sees(/Dinner is at seven/);
  await phone.screenshot('offline-list');
  await phone.openChat('Family');
  await phone.sees('Dinner is at seven');
  await phone.say('I will be late');
  await phone.sees('I will be late');
  await phone.screenshot('offline-chat');
  await expect.poll(() => stored("SELECT 1 FROM pendingTasks WHERE type = 'send-message'")).toHaveLength(1);

  await vinto.server.start();
  // Asks the server and not the phone, which showed the message before it was sent.
  await expect.poll(async () => (await newest())?.text, { timeout: 30_000 }).toBe('I will be late');
  await benSays('We will wait');
  await phone.sees('We will wait');
  await expect.poll(() => stored('SELECT type FROM pendingTasks')).toEqual([]);
});
