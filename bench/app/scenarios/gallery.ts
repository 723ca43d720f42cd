/*
 * Sends one message with a large album, opens it in the gallery and measures the delay until it
 * rises, the frames while it is pulled shut, pinched and paged, and what it weighs early and late
 * in the album. The steps share one page and build on each other: `open` leaves the gallery up,
 * and the next step closes it or goes on from the photo it shows. Frames are taken under a slowed
 * processor and set beside those of a bare page slowed as much. Paging runs to photo 30 slowed and
 * from there to the last at full speed, with a weighing after each part.
 */
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import Database from 'better-sqlite3';
import type { Page } from 'playwright';
import sharp from 'sharp';
import { albumOf } from '../../../e2e/harness/album';
import { DATABASE_FILE } from '../../../server/core/dataFolder';
import type { Stage } from '../families';
import { fingerOn } from '../finger';
import { CID, openLongChat, PAUSE_MS, rowOf } from '../longChat';
import { ask, byTestId, onBarePage, repeat, SLOWDOWN, slowed, watch } from '../page';
import { framesOfFade, watchRestyling, watchTapUntilRising } from '../probes';
import { type Figure, spread, tries } from '../table';
import { weigh } from './scrolling';

const PHOTOS = 200;
const TRIES = 7;
const SLOWED_PAGES = 30;
const GALLERY = byTestId('image-gallery');
const SLIDES = byTestId('image-gallery-slides');
const [X, Y] = [195, 422];

type Finger = Awaited<ReturnType<typeof fingerOn>>;

/** The service takes ten photos in a message, so the others are written into it behind its back. */
async function sendAlbum({ people, vinto: { server } }: Stage) {
  // Flat gray would compress to almost nothing. The noise, enlarged from 400 by 300 to 2000 by
  // 1500, gives the JPEG detail to carry and decode.
  const noise = { mean: 128, sigma: 60, type: 'gaussian' } as const;
  const grain = sharp({ create: { background: 'gray', channels: 3, height: 300, noise, width: 400 } });
  const jpeg = await sharp(await grain.png().toBuffer())
    .resize(2000, 1500)
    .jpeg()
    .toBuffer();
  const album = albumOf(server, people[1]!, CID);
  const photos = await repeat(PHOTOS, () => album.photo(jpeg));
  // An ordinary message with one photo comes first, so that there is a row with an id whose
  // attachments the statement below can replace by the whole list.
  const id = await album.send(photos[0]!);
  const db = new Database(path.join(server.dataFolder, DATABASE_FILE));
  db.prepare("UPDATE messages SET body = json_set(body, '$.attachments', json(?)) WHERE id = ?").run(
    JSON.stringify(photos),
    id,
  );
  db.close();
  return id;
}

async function open(page: Page, id: string, tile: number) {
  // Chromium takes a tap right after a fling as the finger that stops it, and makes no click of it.
  await sleep(2 * PAUSE_MS);
  // The last tile also says how many more there are.
  const pressed = page
    .locator(rowOf(id))
    .getByRole('button', { name: /^Picture( \+|$)/ })
    .nth(tile);
  // Only the path is compared, so the gallery's picture is found even if its address differs from
  // the tile's in host or query. A tile without `src` makes `new URL` throw, which ends the run.
  const file = new URL((await pressed.locator('img').getAttribute('src')) ?? '').pathname;
  // Has to listen before the tap, as the delay counts from its `touchend`.
  const end = await watch(page, watchTapUntilRising, SLIDES, `img[src*="${file}"]`);
  await pressed.tap();
  await page.locator(GALLERY).waitFor();
  const delay = await end();
  await sleep(PAUSE_MS);
  return delay;
}

/**
 * The watch encloses the slowed action, and counts only frames in which a style inside the gallery
 * changed, so pauses within the action add nothing.
 */
async function framesOf(page: Page, action: () => Promise<unknown>) {
  const end = await watch(page, watchRestyling, GALLERY);
  await slowed(page, action);
  return end();
}

async function pageTo(page: Page, finger: Finger, from: number, to: number) {
  // Either 1 or -1. Towards later photos the finger goes left, from x = 325 to x = 65; towards
  // earlier ones it goes the other way.
  const step = Math.sign(to - from);
  for (let shown = from; shown !== to; shown += step) {
    await finger.move(160, (share) => [{ x: X + step * (130 - 260 * share), y: Y }]);
    await sleep(300);
  }
  // Fails here if a swipe was lost, rather than letting later figures stand for the wrong photo.
  await page.getByText(`${to} of ${PHOTOS}`, { exact: true }).waitFor();
}

async function pinchOutAndIn(finger: Finger) {
  // Half the distance between the fingers: 40 at the start, 240 halfway and 40 again at the end,
  // so that one move spreads and closes them.
  const apart = (share: number) => 40 + 200 * Math.sin(share * Math.PI);
  await finger.move(1200, (share) => [-1, 1].map((side) => ({ x: X, y: Y + side * apart(share) })));
  await sleep(PAUSE_MS / 2);
}

async function pullDown(page: Page, finger: Finger) {
  await finger.move(480, (share) => [{ x: X, y: 250 + 350 * share }]);
  // `framesOf` ends its watch when this settles, so the wait keeps the whole closing movement
  // within it.
  await page.locator(GALLERY).waitFor({ state: 'detached' });
}

export async function gallery(stage: Stage): Promise<Figure[]> {
  const { page } = stage.reader;
  const id = await sendAlbum(stage);
  await openLongChat(stage.reader);
  const finger = await fingerOn(page);

  // The seven rounds tap tiles 0, 1, 2, 3, 0, 1 and 2. The frames are taken after the delay, since
  // `open` must have finished before there is a gallery to pull down.
  const visits = await repeat(TRIES, async (round) => ({
    delay: await open(page, id, round % 4),
    frames: await framesOf(page, () => pullDown(page, finger)),
  }));
  await open(page, id, 0);
  const pinching = await framesOf(page, () => repeat(3, () => pinchOutAndIn(finger)));
  // Paging counts from photo 1, so the gallery is closed and opened afresh on the first tile.
  await page.keyboard.press('Escape');
  await open(page, id, 0);
  const paging = await framesOf(page, () => pageTo(page, finger, 1, SLOWED_PAGES));
  const near = await weigh(page);
  await pageTo(page, finger, SLOWED_PAGES, PHOTOS);
  const far = await weigh(page);
  const bare = await onBarePage(page, '<main style="height: 100vh; background: gray"></main>', (barePage) =>
    slowed(barePage, () => ask(barePage, framesOfFade, 'main', 2 * PAUSE_MS)),
  );

  const frames = { closing: visits.flatMap((visit) => visit.frames), paging, pinching };
  // The heap's growth is relative: 40 MB at photo 30 and 43 MB at the last one give 7.5 %. The
  // elements at photo 30 are themselves the aim for the last photo.
  return [
    ...tries(
      'until it rises with the tapped picture',
      visits.map(({ delay }) => delay),
      100,
    ),
    ...Object.entries(frames).flatMap(([name, lengths]) =>
      spread(`slowed ${SLOWDOWN} times: frame when ${name}`, lengths, [undefined, 34], bare),
    ),
    { name: `elements after ${SLOWED_PAGES} photos`, value: near.elements },
    { name: `elements after ${PHOTOS} photos`, value: far.elements, aim: near.elements },
    { name: `heap after ${SLOWED_PAGES} photos`, value: near.megabytes, unit: 'MB' },
    {
      name: 'growth of the heap up to the last photo',
      value: 100 * (far.megabytes / near.megabytes - 1),
      unit: '%',
      aim: 10,
    },
  ];
}
