import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import sharp from 'sharp';
import { fingerOn } from './finger';
import { ask, devToolsOf, onBarePage, slowed, watch } from './page';
import { offsetOf, watchScrolling } from './probes';
import { type Figure, spread } from './table';

/** In px a second as the finger lets go. Beyond the second, Chromium flings no faster. */
export const FLING_SPEEDS = [4000, 8000];

const SWIPE_EVERY_MS = 800;
const MOST_SWIPES = 200;
const BARE_SWIPES = 6;
const BARE_ROW = '<p style="height: 40px">On my way, ten minutes. Start without me and keep me a plate.</p>';
const BARE_LIST = `<main style="height: 100vh; overflow: auto">${BARE_ROW.repeat(2000)}</main>`;

export interface Fling {
  /** Selects the scrolling element. */
  list: string;
  /** Positive leads towards the top. */
  speed: number;
  /** Asked after each swipe. */
  isFarEnough: (swipes: number) => boolean | Promise<boolean>;
}

export async function keepSwiping(page: Page, { isFarEnough, speed }: Fling) {
  const finger = await fingerOn(page);
  for (let swipes = 0; !(await isFarEnough(swipes)); swipes++) {
    if (swipes === MOST_SWIPES) throw new Error('The list does not get there.');
    await Promise.all([finger.swipe(speed), sleep(SWIPE_EVERY_MS)]);
  }
}

function timeFling(page: Page, fling: Fling) {
  return slowed(page, async () => {
    const [from, start] = [await ask(page, offsetOf, fling.list), performance.now()];
    const end = await watch(page, watchScrolling, fling.list);
    await keepSwiping(page, fling);
    const frames = await end();
    const distance = Math.abs((await ask(page, offsetOf, fling.list)) - from);
    return { frames, pace: (distance / (performance.now() - start)) * 1000 };
  });
}

/** The pace shows a list that has smooth frames only because it keeps the reader waiting at its end. */
export async function flingFigures(page: Page, fling: Fling): Promise<Figure[]> {
  const { frames, pace } = await timeFling(page, fling);
  const bare = await onBarePage(page, BARE_LIST, (barePage) =>
    timeFling(barePage, {
      isFarEnough: (swipes) => swipes === BARE_SWIPES,
      list: 'main',
      speed: -Math.abs(fling.speed),
    }),
  );
  return [
    {
      name: `swipes of ${Math.abs(fling.speed)} px/s: mean pace`,
      value: pace,
      unit: 'px/s',
      bare: bare.pace,
    },
    ...spread('  frame', frames, [17, 50], bare.frames),
  ];
}

async function magentaShare(picture: string) {
  const pixels = await sharp(Buffer.from(picture, 'base64')).removeAlpha().raw().toBuffer();
  let count = 0;
  for (let at = 0; at < pixels.length; at += 3) {
    if (pixels[at]! > 200 && pixels[at + 1]! < 70 && pixels[at + 2]! > 200) count++;
  }
  return count / (pixels.length / 3);
}

/**
 * The browser scrolls on while the page is busy, so only pictures of the screen show what was blank. Filming
 * costs time of its own and therefore has its own fling.
 */
export async function blankPercent(page: Page, fling: Fling, row: string) {
  await page.addStyleTag({
    content: `${fling.list}, ${fling.list} > * { background: #f0f !important } ${row} { background: #fff !important }`,
  });
  const devTools = await devToolsOf(page);
  const pictures: string[] = [];
  devTools.on('Page.screencastFrame', ({ data, sessionId }) => {
    pictures.push(data);
    devTools.send('Page.screencastFrameAck', { sessionId }).catch(() => {});
  });
  await devTools.send('Page.startScreencast', { format: 'jpeg', maxHeight: 211, maxWidth: 98, quality: 60 });
  await slowed(page, () => keepSwiping(page, fling));
  await devTools.send('Page.stopScreencast');

  const listShare = (await page.locator(fling.list).boundingBox())!.height / page.viewportSize()!.height;
  const shares = await Promise.all(pictures.map(magentaShare));
  return (100 * shares.reduce((sum, share) => sum + share, 0)) / shares.length / listShare;
}
