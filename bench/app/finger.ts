import { setTimeout as sleep } from 'node:timers/promises';
import type { Page } from 'playwright';
import { devToolsOf } from './page';

export interface Point {
  x: number;
  y: number;
}

/** A touch screen reports about twice in a frame. */
const REPORT_MS = 8;
/** Without this rest Chromium would add each swipe's speed to that of the fling before it. */
const LANDING_MS = 80;
const SWIPE = { x: 195, top: 200, length: 400 };

/** Touch events that enter the browser as a screen's do. */
export async function fingerOn(page: Page) {
  const devTools = await devToolsOf(page);
  const report = (type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints: Point[], at = Date.now()) =>
    devTools.send('Input.dispatchTouchEvent', { timestamp: at / 1000, touchPoints, type });

  return {
    down: (point: Point) => report('touchStart', [point]),
    up: () => report('touchEnd', []),

    /** Moves one finger or two for that long, to where `pointsAt` says for each share of the time. */
    async move(ms: number, pointsAt: (share: number) => Point[]) {
      const start = Date.now();
      const reports = [report('touchStart', pointsAt(0))];
      for (let elapsed = REPORT_MS; elapsed <= ms; elapsed += REPORT_MS) {
        await sleep(Math.max(0, start + elapsed - Date.now()));
        reports.push(report('touchMove', pointsAt(elapsed / ms), start + elapsed));
      }
      await Promise.all([...reports, report('touchEnd', [], start + ms)]);
    },

    /** Lets go at `speed` px a second, downwards if positive. Like a real finger it doesn't wait for the page. */
    async swipe(speed: number) {
      const { length, top, x } = SWIPE;
      const step = (speed * REPORT_MS) / 1000;
      const steps = Math.floor(length / Math.abs(step));
      const from = speed > 0 ? top : top + length;
      const start = Date.now() + LANDING_MS;
      const reports = [report('touchStart', [{ x, y: from }])];
      for (let done = 1; done <= steps; done++) {
        const at = start + done * REPORT_MS;
        await sleep(Math.max(0, at - Date.now()));
        reports.push(report('touchMove', [{ x, y: from + done * step }], at));
      }
      await Promise.all([...reports, report('touchEnd', [], start + steps * REPORT_MS)]);
    },
  };
}
