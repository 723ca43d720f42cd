import { setUpJourney } from '../harness/journey';
import { beginOutage } from '../harness/outage';
import { CHROMIUM_ON_SMALL_DISK, LASTING_WEBKIT } from './harness/journey';
import { LARGE_BYTES, LONG, openLastingChat, PATIENTLY, photoFile } from './harness/lastingChat';

const comeToFront = () => document.dispatchEvent(new Event('visibilitychange'));

describe('WebKit', () => {
  const vinto = setUpJourney();

  test.skipIf(LASTING_WEBKIT.isMissing)(
    'a page without its databases sends and keeps all the same',
    async () => {
      const [before, large] = [await photoFile('teal'), await photoFile('gold', LARGE_BYTES)];
      const [waiting, after] = [await photoFile('navy'), await photoFile('plum')];
      const { cleo, ...chat } = await openLastingChat(LASTING_WEBKIT, vinto.server);
      const endOutage = await beginOutage(vinto.server);
      await chat.writes('First');
      await chat.sendsPhoto(before.file);
      await chat.sendsPhoto(large.file);
      await chat.speaks();
      await chat.writes('Wrong');
      await chat.choosesPhoto(waiting.file);
      await expect.poll(chat.keptFiles, PATIENTLY).toBe(1);

      await cleo.driver.loseDatabases!();
      await cleo.inPage(comeToFront);
      await chat.deletes('Wrong');
      await cleo.press('Send');
      await chat.sendsPhoto(after.file);
      await chat.speaks();
      await chat.halfTypes('Then');
      await endOutage();
      const expected = [
        'First',
        before.digest,
        large.digest,
        'voiceRecording',
        waiting.digest,
        after.digest,
        'voiceRecording',
      ];
      await expect.poll(chat.arrived, PATIENTLY).toEqual(expected);

      await cleo.leave('kill');
      await cleo.comeBack();
      await cleo.press('Family');
      await expect.poll(chat.inBox, PATIENTLY).toBe('Then');
      await chat.writes('');
      await expect.poll(chat.arrived, PATIENTLY).toEqual([...expected, 'Then']);
    },
    LONG,
  );
});

describe('Chromium', () => {
  const vinto = setUpJourney();

  test.skipIf(CHROMIUM_ON_SMALL_DISK.isMissing)('a full disk signs nobody out', async () => {
    const { cleo, ...chat } = await openLastingChat(CHROMIUM_ON_SMALL_DISK, vinto.server);
    const canStore = () =>
      new Promise((resolve) => {
        const opening = indexedDB.open(crypto.randomUUID());
        opening.onsuccess = () => resolve(true);
        opening.onerror = () => resolve(false);
      });
    const freeDisk = cleo.driver.fillDisk!();
    // Once it has failed to write, Chromium does not even read any more.
    await expect.poll(() => cleo.inPage(canStore)).toBe(false);

    const refreshed = vi.fn();
    vinto.server.server!.app.server.prependListener('request', ({ url }) => url === '/api/me' && refreshed());
    await cleo.inPage(comeToFront);
    await expect.poll(() => refreshed.mock.calls.length).toBeGreaterThan(0);
    await chat.writes('Still here');
    await expect.poll(chat.arrived, PATIENTLY).toEqual(['Still here']);
    expect(await cleo.inPage(canStore)).toBe(false);

    freeDisk();
    await expect.poll(() => cleo.inPage(canStore)).toBe(true);
    await cleo.load();
    await cleo.sees('Family');
  });
});
