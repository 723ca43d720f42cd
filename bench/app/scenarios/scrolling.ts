/*
 * Flings through the list of chats and the long chat at several speeds, for frame figures and the
 * share of blank list, and weighs the page after long ways through the messages. A `Fling` carries
 * the list, a signed speed and a test of whether it has gone far enough; positive speeds go back
 * through messages, negative ones down the chats or back to the newest message. Every measured
 * fling starts from a reloaded list or a reopened chat, whereas `memory` stays in one chat on
 * purpose, to pass the same rows again.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import { FAMILIES, type Stage } from '../families';
import { blankPercent, FLING_SPEEDS, type Fling, flingFigures, keepSwiping } from '../flinging';
import { LIST, messagesOnScreen, NEWEST, openLongChat, PAUSE_MS, ROW } from '../longChat';
import { ask, byTestId, devToolsOf } from '../page';
import { countElements, offsetOf } from '../probes';
import type { Figure } from '../table';

const CHAT_LIST = byTestId('channel-list-view');
const CHAT_ROW = `div:has(> ${byTestId('channel-preview-button')})`;
const ROWS = 2000;
const FILMED_ROWS = 700;
const MEMORY_SPEED = 8000;

/** Seeded messages are numbered in their order. */
async function rowsFromNewest(page: Page) {
  // Goes by the topmost message: if the newest is 10000, `seed-7400` on top means 2600 rows. With
  // no message on screen the result is NaN, which is never far enough, so the swiping goes on.
  const [id] = await messagesOnScreen(page);
  return id === undefined ? Number.NaN : NEWEST - Number(id.replace('seed-', ''));
}

const backThrough = (page: Page, rows: number, speed: number): Fling => ({
  isFarEnough: async () => (await rowsFromNewest(page)) >= rows,
  list: LIST,
  speed,
});

/** Loads the app anew, so that the pages of chats arrive during the fling. */
async function downThrough(page: Page, rows: number, speed: number): Promise<Fling> {
  await page.reload();
  // Measured after the reload, since the first row must be there to have a height.
  const { height } = (await page.locator(CHAT_ROW).first().boundingBox())!;
  await sleep(PAUSE_MS);
  // The offset at which the last wanted row reaches the lower edge: 200 rows of 72 pixels on a
  // screen of 800 end at 14400 - 800 = 13600.
  const end = rows * height - page.viewportSize()!.height;
  return {
    isFarEnough: async () => (await ask(page, offsetOf, CHAT_LIST)) >= end,
    list: CHAT_LIST,
    speed: -speed,
  };
}

export async function flingChats({ reader: { page } }: Stage): Promise<Figure[]> {
  const { chats } = FAMILIES.manyChats;
  const figures: Figure[] = [];
  for (const speed of FLING_SPEEDS) {
    figures.push(...(await flingFigures(page, await downThrough(page, chats, speed))));
    // Builds a second fling instead of using the first again, as only the reload brings the list
    // back to its top.
    const value = await blankPercent(page, await downThrough(page, chats / 2, speed), CHAT_ROW);
    figures.push({ name: `  blank share of the list, over ${chats / 2} rows`, value, unit: '%' });
  }
  return figures;
}

export async function flingMessages({ reader }: Stage): Promise<Figure[]> {
  const { page } = reader;
  const figures: Figure[] = [];
  for (const speed of FLING_SPEEDS) {
    await openLongChat(reader);
    figures.push(...(await flingFigures(page, backThrough(page, ROWS, speed))));
    // The fling before has left the chat far back, and `backThrough` counts from the newest
    // message, so the chat is opened again.
    await openLongChat(reader);
    const value = await blankPercent(page, backThrough(page, FILMED_ROWS, speed), ROW);
    figures.push({ name: `  blank share of the list, over ${FILMED_ROWS} rows`, value, unit: '%', aim: 5 });
  }
  return figures;
}

export async function weigh(page: Page) {
  // Gives loading and drawing time to come to rest. The collection below then clears what nobody
  // holds any more, so that the heap shows what is kept.
  await sleep(3 * PAUSE_MS);
  const devTools = await devToolsOf(page);
  await devTools.send('HeapProfiler.collectGarbage');
  const { usedSize } = await devTools.send('Runtime.getHeapUsage');
  return { elements: await ask(page, countElements), megabytes: usedSize / 1e6 };
}

/** The way there loads messages. The way back and there again loads none, so it must add nothing. */
export async function memory({ reader }: Stage): Promise<Figure[]> {
  const { page } = reader;
  const goBack = async (rows: number) => {
    await keepSwiping(page, backThrough(page, rows, MEMORY_SPEED));
    return weigh(page);
  };
  await openLongChat(reader);
  const near = await goBack(ROWS / 10);
  const far = await goBack(ROWS);
  // `offsetOf` gives a distance without a sign, so zero is the end at which the chat began.
  const isFarEnough = async () => (await ask(page, offsetOf, LIST)) === 0;
  await keepSwiping(page, { isFarEnough, list: LIST, speed: -MEMORY_SPEED });
  const again = await goBack(ROWS);

  const stops = Object.entries({
    [`${ROWS / 10} rows`]: near,
    [`${ROWS} rows`]: far,
    'the same rows twice more': again,
  });
  // The growth compares two weighings at the same 2000 rows, so the messages themselves cancel
  // out: 80 MB and then 84 MB give 5 %. The elements may reach twice the number found after 200
  // rows.
  return [
    ...stops.map(([after, { elements }]) => ({
      name: `elements after ${after}`,
      value: elements,
      aim: 2 * near.elements,
    })),
    ...stops.map(([after, { megabytes }]) => ({ name: `heap after ${after}`, value: megabytes, unit: 'MB' })),
    {
      name: 'growth of the heap over loaded rows',
      value: 100 * (again.megabytes / far.megabytes - 1),
      unit: '%',
      aim: 10,
    },
  ];
}
