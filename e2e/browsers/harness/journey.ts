import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { onTestFinished } from 'vitest';
import type { TestServer } from '../../../server/testing';
import { findFirefox, findMiniBrowser, findWebKit } from '../../../testing/otherBrowsers.mjs';
import { canMakeDisk } from '../../../testing/smallDisk.mjs';
import { openChromium, openChromiumOnSmallDisk } from './chromium';
import type { Driver, LastingDriver } from './Driver';
import { openFirefox } from './firefox';
import { openLastingWebKit } from './lastingWebKit';
import { Resident } from './Resident';
import { Visitor } from './Visitor';
import { openWebKit } from './webKit';

export interface Engine {
  name: string;
  isMissing: boolean;
  open(): Promise<Driver>;
}

export const FIREFOX: Engine = { name: 'Firefox', isMissing: !findFirefox(), open: openFirefox };
export const WEBKIT: Engine = { name: 'WebKit', isMissing: !findWebKit(), open: openWebKit };

/** With a profile on the disk, as people's own browsers have it. */
export interface LastingEngine {
  name: string;
  isMissing: boolean;
  open(profile: string): Promise<LastingDriver>;
}

export const LASTING_CHROMIUM: LastingEngine = { name: 'Chromium', isMissing: false, open: openChromium };
export const LASTING_FIREFOX: LastingEngine = {
  name: 'Firefox',
  isMissing: !findFirefox(),
  open: openFirefox,
};
export const LASTING_WEBKIT: LastingEngine = {
  name: 'WebKit',
  isMissing: !findMiniBrowser(),
  open: openLastingWebKit,
};
export const CHROMIUM_ON_SMALL_DISK: LastingEngine = {
  name: 'Chromium',
  isMissing: !canMakeDisk(),
  open: openChromiumOnSmallDisk,
};

/** Ends the browser with the calling test. An error on the page fails that test, and a failed test leaves a screenshot. */
async function welcome<Guest extends Visitor>(
  { name }: { name: string },
  guest: Guest,
  end: () => Promise<unknown>,
) {
  onTestFinished(async ({ task }) => {
    try {
      if (task.result?.state === 'fail') {
        mkdirSync('out/shots/failed', { recursive: true });
        writeFileSync(`out/shots/failed/${name}.png`, await guest.driver.screenshot());
      }
      await guest.checkFaults();
    } finally {
      await end();
    }
  });
  await guest.load();
  return guest;
}

/** Someone on the welcome screen, for the calling test. */
export async function visit(engine: Engine, server: TestServer) {
  const driver = await engine.open();
  return welcome(engine, new Visitor(driver, server), () => driver.close());
}

/** The same with a browser that keeps its data. */
export async function settle(engine: LastingEngine, server: TestServer) {
  const profile = mkdtempSync(path.join(tmpdir(), 'vinto-profile-'));
  onTestFinished(() => rmSync(profile, { recursive: true, force: true, maxRetries: 5 }));
  const open = () => engine.open(profile);
  const resident = new Resident(await open(), server, open);
  return welcome(engine, resident, () => resident.moveOut());
}
