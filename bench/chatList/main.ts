/*
 * Measures the chat list of a seeded family of 500 chats in a browser page: how soon the first
 * rows appear after the connection, and how smoothly the list scrolls. The family is seeded into a
 * temporary folder before the app opens on it. Starts are timed first, at the machine's full
 * speed; only then is the processor slowed for the scrolling. The scripts run in the page as texts
 * and hand their numbers back, and percentile sums them up for the console.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { loadavg, tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from 'playwright';
import { withVinto } from '../../e2e/harness/Vinto';
import { seedFamily } from '../../scripts/seed/seedFamily';
import { percentile } from '../service/measure';

const CHATS = 500;
const STARTS = 7;
const SLOWDOWN = 4;
const POINTS_PER_SECOND = [1500, 4000];

// Scripts for the page are texts: the loader of this file adds helpers to functions, which a page lacks.
const WATCH_START = `
  window.WebSocket = class extends WebSocket {
    constructor(...args) {
      super(...args);
      this.addEventListener('message', () => (window.connectedAt ??= performance.now()));
    }
  };
  window.firstScreenMs = new Promise(function look(resolve) {
    if (!document.querySelector('[data-testid=channel-preview-button]')) requestAnimationFrame(() => look(resolve));
    else setTimeout(() => resolve(performance.now() - window.connectedAt));
  });`;

/**
 * Moves the list by the time since the last frame, so a late frame makes a longer step: at 1500
 * points a second, 16 ms give 24 points. The first frame has none before it and moves nothing.
 * Each frame adds 1 to blank and takes off the share of the height that rows with a button cover:
 * 600 of 800 points leave 0.25. A negative speed scrolls up and ends early at the top.
 */
const scroll = (speed: number, seconds: number) => `new Promise((resolve) => {
  const list = document.querySelector('[data-testid=channel-list-view]');
  const frames = [];
  let blank = 0, start, last;
  requestAnimationFrame(function step(now) {
    start ??= now;
    if (last) frames.push(now - last);
    list.scrollTop += (${speed} * (now - (last ?? now))) / 1000;
    last = now;
    const { top, bottom, height } = list.getBoundingClientRect();
    blank += 1;
    for (const cell of list.firstChild.children) {
      const box = cell.getBoundingClientRect();
      const shown = Math.min(box.bottom, bottom) - Math.max(box.top, top);
      if (shown > 0 && cell.querySelector('button')) blank -= shown / height;
    }
    if (now - start < ${seconds} * 1000 && (${speed} > 0 || list.scrollTop > 0)) requestAnimationFrame(step);
    else resolve({ blank: blank / frames.length, frames });
  });
})`;

async function timeFirstScreen(page: Page) {
  // An init script runs only in documents loaded after this, ahead of their own scripts, so each
  // reload below starts with the watched WebSocket in place.
  await page.addInitScript(WATCH_START);
  const times: number[] = [];
  while (times.length < STARTS) {
    await page.reload();
    times.push(await page.evaluate<number>('window.firstScreenMs'));
  }
  console.log(`First screen after the connection: ${percentile(times, 0.5).toFixed(0)} ms (goal: 300)`);
}

async function timeScrolling(page: Page, speed: number) {
  const { blank, frames } = await page.evaluate<{ blank: number; frames: number[] }>(scroll(speed, 6));
  // A share of 1 picks the largest sample, which is the slowest frame.
  const [half, most, all] = [0.5, 0.95, 1].map((share) => percentile(frames, share).toFixed(0));
  console.log(
    `${speed} points a second: half of the frames within ${half} ms, 95 of 100 within ${most}, all within ${all};`,
    `${(Math.max(0, blank) * 100).toFixed(0)} % of the screen blank`,
  );
}

async function main(dataFolder: string) {
  await seedFamily({ dataFolder, people: 12, chats: CHATS, messages: 10 * CHATS });
  await withVinto(
    async (vinto) => {
      const [{ page }] = await vinto.family(['Admin'], { touch: true });
      // As on a phone, no pointer rests over the rows.
      await page.mouse.move(0, 0);
      console.log(`${CHATS} chats, load of the machine ${loadavg()[0]?.toFixed(1)}`);
      await timeFirstScreen(page);
      const devTools = await page.context().newCDPSession(page);
      await devTools.send('Emulation.setCPUThrottlingRate', { rate: SLOWDOWN });
      console.log(`Scrolling down while pages load, then up, slowed ${SLOWDOWN} times (goals: 17 and 50 ms)`);
      for (const speed of POINTS_PER_SECOND) await timeScrolling(page, speed);
      // Starts where the way down ended, so it passes rows that have been on the screen before.
      for (const speed of POINTS_PER_SECOND) await timeScrolling(page, -speed);
    },
    { dataFolder },
  );
}

const dataFolder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
void main(dataFolder).finally(() => rmSync(dataFolder, { recursive: true, force: true }));
