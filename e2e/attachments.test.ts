/*
 * Sends files and photos from Ann to Ben and checks what reaches him: the name and bytes of a
 * download, the size and turn of a picture, and what an iPhone's share sheet is given. The tests
 * share both people and one chat and must run in this order, since the last one opens the
 * `page.html` and the photo that the earlier ones sent.
 */
import { readFile } from 'node:fs/promises';
import { setTimeout as sleep } from 'node:timers/promises';
import sharp from 'sharp';
import { attach } from './harness/files';
import { openOnHomeScreen } from './harness/iphone/placeOfPage';
import { addShareSheet } from './harness/iphone/shareSheet';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();
let ann: Member;
let ben: Member;

beforeAll(async () => {
  [ann, ben] = await vinto.family(['Ann', 'Ben']);
  await ann.press('New chat');
  await ann.page.getByRole('checkbox', { name: 'Ben' }).click();
  await ann.press('Start chat');
  await ann.say('Look');
  await ben.openChat('Ann');
});

// Space, "%" and "#" have a meaning in addresses and must survive in the name. The page must be
// saved, not shown, and the last file claims to be a picture but cannot be read as one.
test.each([
  ['Rooms 50% #1.pdf', 'application/pdf', '%PDF-1.4'],
  ['page.html', 'text/html', '<script>alert(1)</script>'],
  ['unreadable.heic', 'image/heic', 'no picture'],
])('the card of %s downloads it, and the chat stays open', async (name, mimeType, content) => {
  await attach(ann, 'File', [{ buffer: Buffer.from(content), mimeType, name }]);
  await ann.press('Send');

  const card = ben.page.getByTestId('file-attachment').getByText(name);
  await ben.sees(card);
  // The wait for the download starts before the click, so that a quick one is not missed.
  const [download] = await Promise.all([ben.page.waitForEvent('download'), card.click()]);
  expect(download.suggestedFilename()).toBe(name);
  expect(await readFile(await download.path(), 'utf8')).toBe(content);
  await ben.sees(ben.textBox);
});

test('a photo that the camera stored on its side stands upright for both', async () => {
  // Orientation 6 asks for a quarter turn: stored as 2000 by 1500, the photo is to be seen as 1500
  // by 2000. Scaled to a height of 192 that gives a width of 144.
  const buffer = await sharp({ create: { background: 'teal', channels: 3, height: 1500, width: 2000 } })
    .withMetadata({ orientation: 6 })
    .jpeg()
    .toBuffer();
  await attach(ann, 'Photo or video', [{ buffer, mimeType: 'image/jpeg', name: 'tower.jpg' }]);
  await ann.press('Send');

  for (const { page } of [ann, ben]) {
    const block = page.getByTestId('gallery-container');
    const picture = block.locator('img[src*="/files/"]');
    await picture.waitFor({ state: 'attached' });
    const pixels = () =>
      picture.evaluate((shown: HTMLImageElement) => [shown.naturalWidth, shown.naturalHeight]);
    await expect.poll(pixels).toEqual([144, 192]);
    expect(await block.boundingBox()).toMatchObject({ height: 192, width: 144 });
  }
});

test("on an iPhone's home screen files and photos go to the share sheet, however long they load", async () => {
  const { page } = ben;
  // Empties the list as it reads it, so a later check cannot be met by an earlier share.
  const shared = () => page.evaluate(() => window.shared.splice(0));
  await page.evaluate(openOnHomeScreen);
  await page.evaluate(addShareSheet);
  const card = page.getByTestId('file-attachment').getByText('page.html');
  await card.click();
  await expect.poll(shared).toEqual(['page.html']);

  // With 5.5 seconds for a file, the loading notice comes up, and a second tap, on Open, leads to
  // the sheet.
  await page.route('**/files/**', async (route) => {
    await sleep(5500);
    await route.continue();
  });
  await card.click();
  await ben.sees('Loading…');
  await ben.answer('Open');
  await expect.poll(shared).toEqual(['page.html']);

  await page.getByTestId('gallery-container').last().click();
  await ben.press('Share');
  await ben.answer('Open');
  await expect.poll(shared).toEqual([expect.stringMatching(/jpeg$/)]);
  await page.unrouteAll();
});
