import type { BrowserContext, Page } from 'playwright';
import * as probes from './probes';

export const SLOWDOWN = 4;

export const byTestId = (id: string) => `[data-testid="${id}"]`;

/** Every page that loads from now on has the probes. The loader of this file wraps functions in `__name`. */
export async function installProbes(profile: BrowserContext) {
  const script = `const __name = (f) => f; ${Object.values(probes).join('\n')}`;
  await profile.addInitScript(`window.probes = (() => { ${script}; return { ${Object.keys(probes)} }; })()`);
}

export const callOf = <Args extends unknown[]>(probe: (...args: Args) => unknown, ...args: Args) =>
  `probes.${probe.name}(...${JSON.stringify(args)})`;

/** Runs a function of `probes.ts` in the page. */
export const ask = <Args extends unknown[], Result>(
  page: Page,
  probe: (...args: Args) => Result,
  ...args: Args
) => page.evaluate<Awaited<Result>>(callOf(probe, ...args));

let watchesStarted = 0;

/** Starts one of the watching probes, and gives the function that ends it and fetches what it saw. */
export async function watch<Args extends unknown[], Result>(
  page: Page,
  probe: (...args: Args) => () => Result,
  ...args: Args
) {
  const end = `window.endWatch${++watchesStarted}`;
  await page.evaluate(`void (${end} = ${callOf(probe, ...args)})`);
  return () => page.evaluate<Awaited<Result>>(`${end}()`);
}

export const devToolsOf = (page: Page) => page.context().newCDPSession(page);

export async function slowed<Result>(page: Page, action: () => Promise<Result>, rate = SLOWDOWN) {
  const devTools = await devToolsOf(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate });
  try {
    return await action();
  } finally {
    await devTools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  }
}

/** The same measurement on plain elements shows what the machine and the browser allow at this moment. */
export async function onBarePage<Result>(
  beside: Page,
  body: string,
  action: (page: Page) => Promise<Result>,
) {
  const page = await beside.context().newPage();
  try {
    await page.setContent(
      `<!doctype html><meta name="viewport" content="width=device-width"><body style="margin: 0">${body}`,
    );
    return await action(page);
  } finally {
    await page.close();
  }
}

export async function repeat<Result>(times: number, action: (round: number) => Promise<Result>) {
  const results: Result[] = [];
  while (results.length < times) results.push(await action(results.length));
  return results;
}
