import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import type { Stage } from '../families';
import { ask, byTestId, callOf, installProbes, repeat } from '../page';
import { fetchedBytes, watchLoading } from '../probes';
import { type Figure, tries } from '../table';

const LOADS = 7;
const LATE_SHIFTS_MS = 500;

type Loading = Awaited<ReturnType<ReturnType<typeof watchLoading>>>;

const watchEveryLoad = (page: Page, selector: string) =>
  page.addInitScript(`window.endWatch = ${callOf(watchLoading, selector)}`);

async function load(page: Page, address: string) {
  await page.goto(address);
  await page.evaluate('endWatch()');
  await sleep(LATE_SHIFTS_MS);
  return page.evaluate<Loading>('endWatch()');
}

export async function firstPage({ reader, vinto }: Stage): Promise<Figure[]> {
  const browser = reader.page.context().browser()!;
  const loads = await repeat(LOADS, async () => {
    const profile = await browser.newContext({ isMobile: true, viewport: reader.page.viewportSize() });
    await installProbes(profile);
    const page = await profile.newPage();
    await watchEveryLoad(page, 'input');
    return load(page, vinto.server.url).finally(() => profile.close());
  });
  return [
    ...tries(
      'from the address to the welcome screen',
      loads.map(({ shownAt }) => shownAt),
      1000,
    ),
    { name: 'layout shift', value: Math.max(...loads.map(({ shift }) => shift)), aim: 0 },
  ];
}

export async function firstChats({ reader: { page } }: Stage): Promise<Figure[]> {
  await watchEveryLoad(page, byTestId('channel-preview-button'));
  const loads = await repeat(LOADS, () => load(page, page.url()));
  const delays = loads.map(({ connectedAt, shownAt }) => shownAt - connectedAt);
  return tries('from the connection to the first screen', delays, 300);
}

export async function firstLoad({ reader }: Stage): Promise<Figure[]> {
  await reader.sees(reader.page.getByTestId('channel-preview-button'));
  const value = (await ask(reader.page, fetchedBytes)) / 1000;
  return [{ name: 'fetched until the chat list shows, compressed', value, unit: 'KB', aim: 750 }];
}
