import { readFile } from 'node:fs/promises';
import sharp from 'sharp';
import type { TestPerson } from '../server/testing';
import { expectAccessible } from './harness/accessibility';
import { albumOf, VIDEO_FILE } from './harness/album';
import { familyChat } from './harness/familyChat';
import { attach, photo } from './harness/files';
import { drawFramesLate } from './harness/iphone/drawFramesLate';
import { setUpJourney } from './harness/journey';
import type { Member } from './harness/Vinto';

const vinto = setUpJourney();
let ann: Member;
let ben: TestPerson;
let album: ReturnType<typeof albumOf>;
let photosId: string;

const gallery = () => ann.page.getByTestId('image-gallery');
const tile = (name: 'Picture' | 'Video') => ann.page.getByRole('button', { name, exact: true });

/** The strongest channel of what is painted in the middle of the window. */
async function colourShown() {
  const shot = await ann.page.screenshot({ clip: { height: 1, width: 1, x: 195, y: 422 } });
  const [red = 0, green = 0, blue = 0] = await sharp(shot).raw().toBuffer();
  const channels = { blue, green, red };
  return Object.entries(channels).find(([, value]) => 2 * value > red + green + blue + 50)?.[0];
}

/** In the page: the mean of the picture's channels. */
function brightnessOf(picture: HTMLElement | SVGElement) {
  const context = Object.assign(document.createElement('canvas'), { height: 8, width: 8 }).getContext('2d')!;
  context.drawImage(picture as HTMLImageElement, 0, 0, 8, 8);
  const { data } = context.getImageData(0, 0, 8, 8);
  return data.reduce((sum, value, index) => sum + (index % 4 < 3 ? value : 0), 0) / (3 * 64);
}

beforeAll(async () => {
  const family = await familyChat(vinto.server);
  ben = family.ben;
  album = albumOf(vinto.server, ben, family.cid);
  photosId = await album.send(
    await album.photo('red'),
    await album.photo('green'),
    await album.photo('blue'),
  );
  ann = await vinto.signIn(family.ann);
  await ann.openChat('Family');
});

test('a photo opens full screen, and the others follow by dragging, by key and from the grid', async () => {
  await tile('Picture').nth(1).click();
  await ann.sees('2 of 3');
  await ann.sees(gallery().getByText('Ben'));
  await expect.poll(colourShown).toBe('green');

  const { keyboard, mouse } = ann.page;
  await gallery()
    .getByTestId('image-gallery-slides')
    .hover({ position: { x: 340, y: 422 } });
  await mouse.down();
  await mouse.move(40, 422, { steps: 10 });
  await mouse.up();
  await ann.sees('3 of 3');
  await expect.poll(colourShown).toBe('blue');

  await keyboard.press('ArrowLeft');
  await ann.sees('2 of 3');
  await expectAccessible(ann, gallery());
  await ann.press('Show all');
  await expectAccessible(ann, ann.page.getByLabel('Grid Image'));
  await ann.page.getByRole('button', { name: 'Grid Image' }).first().click();
  await ann.sees('1 of 3');
  await expect.poll(colourShown).toBe('red');
  await ann.press('Close', gallery());
  await ann.seesNo(gallery());
});

test.each([
  ['Escape', () => ann.page.keyboard.press('Escape')],
  ['Back', () => ann.page.evaluate(() => history.back())],
])('%s closes the grid, then the gallery, and leaves the chat open', async (_, goBack) => {
  await tile('Picture').first().click();
  await ann.press('Show all');
  await ann.page.getByRole('button', { name: 'Grid Image' }).first().hover();
  await goBack();
  await ann.seesNo(ann.page.getByTestId('bottom-sheet'));
  await ann.page.waitForFunction(() => history.state?.backEntry === 'guard');
  await ann.sees('1 of 3');
  await goBack();
  await ann.seesNo(gallery());
  await ann.page.waitForFunction(() => history.state?.backEntry === 'guard');
  await ann.sees(ann.textBox);
});

test('a browser that cannot share saves the whole photo', async () => {
  await tile('Picture').nth(2).click();
  const [download] = await Promise.all([ann.page.waitForEvent('download'), ann.press('Share')]);
  expect(download.suggestedFilename()).toBe(`${ben.id}-${photosId}-2.jpeg`);
  expect((await readFile(await download.path())).equals((await photo('blue')).buffer)).toBe(true);
});

test('photos that their sender deletes go from the screen', async () => {
  await ann.sees(gallery());
  await vinto.server.call(ben, 'deleteMessage', { message_id: photosId, mode: 'soft' });
  await ann.seesNo(gallery());
});

test('a video that was sent shows its start, plays in the app, and stops with the gallery', async () => {
  await ann.page.evaluate(drawFramesLate);
  await attach(ann, 'Photo or video', VIDEO_FILE);
  await ann.press('Send');
  const preview = ann.page.locator('img[src*="/thumbnail.jpg"]');
  await expect.poll(() => preview.evaluate(brightnessOf)).toBeGreaterThan(20);
  await tile('Video').click();
  await expectAccessible(ann, gallery().getByLabel('Progress Duration').getByText('00:08'));
  const video = await gallery().locator('video').elementHandle();
  await ann.press('Play or pause');
  await ann.page.waitForFunction((shown) => (shown as HTMLVideoElement).currentTime > 0.5, video);

  await ann.press('Close', gallery());
  await expect
    .poll(() => video?.evaluate(({ paused, src }: HTMLVideoElement) => [paused, src]))
    .toEqual([true, '']);
});

test('a video that cannot be shown says so, and can be saved', async () => {
  await album.send(await album.video(Buffer.from('no film')));
  await tile('Video').nth(1).click();
  await ann.sees("This video can't be shown here.");
  const [download] = await Promise.all([ann.page.waitForEvent('download'), ann.press('Save video')]);
  expect(await readFile(await download.path(), 'utf8')).toBe('no film');
});
