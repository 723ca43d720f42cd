/*
 * Loads the app again and again, for newcomers with an empty profile and for the signed-in reader,
 * and measures when the first screen shows, how far the layout shifts and how much is fetched. The
 * watch is installed as an init script, so it starts anew with every load, before the app's own
 * code runs. `load` then reads it from outside. A poor line is set on a page before the loads that
 * it should slow.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { Stage } from '../families';
import { ask, byTestId, callOf, devToolsOf, installProbes, repeat } from '../page';
import { fetchedBytes, watchLoading } from '../probes';
import { type Figure, tries } from '../table';

const LOADS = 7;
const LATE_SHIFTS_MS = 500;
const CHAT = byTestId('channel-preview-button');

/** A phone at the edge of its network. */
const POOR_LINE = { latency: 300, downloadThroughput: 50_000, uploadThroughput: 50_000, offline: false };
const POOR_LOADS = 3;

type Loading = Awaited<ReturnType<ReturnType<typeof watchLoading>>>;

/**
 * Starting this early matters: `watchLoading` replaces `WebSocket`, which is of use only if the
 * app has not connected yet.
 */
const watchEveryLoad = (page: Page, selector: string) =>
  page.addInitScript(`window.endWatch = ${callOf(watchLoading, selector)}`);

async function load(page: Page, address: string) {
  await page.goto(address);
  // The first call waits until the selector shows. The second gives the same times at once, but
  // with the shifts of the 500 ms in between added.
  await page.evaluate('endWatch()');
  await sleep(LATE_SHIFTS_MS);
  return page.evaluate<Loading>('endWatch()');
}

/** Somebody new on the welcome screen, with an empty cache. */
async function loadAnew({ reader, vinto }: Stage, prepare?: (page: Page) => Promise<unknown>) {
  const browser = reader.page.context().browser()!;
  // A new context shares neither cache nor storage with the reader's, and is closed after the load
  // even if that fails.
  const profile = await browser.newContext({ isMobile: true, viewport: reader.page.viewportSize() });
  await installProbes(profile);
  const page = await profile.newPage();
  await prepare?.(page);
  await watchEveryLoad(page, 'input');
  return load(page, vinto.server.url).finally(() => profile.close());
}

/**
 * The worst load counts, so that one shift in seven loads is not averaged away.
 */
const worstShift = (loads: Loading[]): Figure => ({
  name: 'layout shift',
  value: Math.max(...loads.map(({ shift }) => shift)),
  aim: 0,
});

const timesOf = (loads: Loading[]) => loads.map(({ shownAt }) => shownAt);

export async function firstPage(stage: Stage): Promise<Figure[]> {
  const loads = await repeat(LOADS, () => loadAnew(stage));
  return [...tries('from the address to the welcome screen', timesOf(loads), 1000), worstShift(loads)];
}

const worsenLine = async (page: Page) =>
  (await devToolsOf(page)).send('Network.emulateNetworkConditions', POOR_LINE);

export async function poorLine(stage: Stage): Promise<Figure[]> {
  const { page } = stage.reader;
  // Every first load gets a new profile. The later ones use the reader's own page, which keeps its
  // session and whatever it has cached.
  const first = await repeat(POOR_LOADS, () => loadAnew(stage, worsenLine));
  await worsenLine(page);
  await watchEveryLoad(page, CHAT);
  const later = await repeat(POOR_LOADS, () => load(page, page.url()));
  return [
    ...tries(
      'from the address to the sign',
      first.map(({ paintedAt }) => paintedAt),
      1000,
    ),
    ...tries('from the address to the welcome screen', timesOf(first), 6000),
    ...tries('from the address to the chats, the next time', timesOf(later), 3000),
    worstShift([...first, ...later]),
  ];
}

export async function firstChats({ reader: { page } }: Stage): Promise<Figure[]> {
  await watchEveryLoad(page, CHAT);
  const loads = await repeat(LOADS, () => load(page, page.url()));
  // Both times are on the clock of the same load: connected at 220 ms and shown at 410 ms make
  // 190. Without an open socket the result is NaN.
  const delays = loads.map(({ connectedAt, shownAt }) => shownAt - connectedAt);
  return tries('from the connection to the first screen', delays, 300);
}

export async function firstLoad({ reader }: Stage): Promise<Figure[]> {
  // The sum covers what was fetched up to the moment it is asked for, so the list has to be
  // visible first.
  await reader.sees(reader.page.locator(CHAT));
  const value = (await ask(reader.page, fetchedBytes)) / 1000;
  return [{ name: 'fetched until the chat list shows, compressed', value, unit: 'KB', aim: 500 }];
}
