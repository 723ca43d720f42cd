import puppeteer, { type LaunchOptions } from 'puppeteer-core';
import type { LastingDriver } from './Driver';
import { killGroup } from './killGroup';

/** Chromium or Firefox. Their data lasts in `userDataDir`, if that is given. */
export async function openPuppet(options: LaunchOptions): Promise<LastingDriver & { pid: number }> {
  const browser = await puppeteer.launch({
    defaultViewport: { width: 390, height: 844 },
    timeout: 60_000,
    ...options,
  });
  const page = await browser.newPage();
  const program = browser.process()!;
  return {
    pid: program.pid!,
    goTo: (url) => page.goto(url),
    evaluate: (expression) => page.evaluate(expression),
    async mouseDown({ x, y }) {
      await page.mouse.move(x, y);
      await page.mouse.down();
    },
    mouseUp: () => page.mouse.up(),
    type: (text) => page.keyboard.type(text),
    chooseFile: async (file) => (await page.$('input[type=file]'))!.uploadFile(file),
    screenshot: () => page.screenshot(),
    async close() {
      // By itself the browser would end without telling the page.
      await page.close();
      await browser.close();
    },
    kill: () => killGroup(program),
  };
}
