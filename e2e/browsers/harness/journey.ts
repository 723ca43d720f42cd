import { mkdirSync, writeFileSync } from 'node:fs';
import { onTestFinished } from 'vitest';
import type { TestServer } from '../../../server/testing';
import { findFirefox, findWebKit } from '../../../testing/otherBrowsers.mjs';
import type { Driver } from './Driver';
import { openFirefox } from './firefox';
import { Visitor } from './Visitor';
import { openWebKit } from './webKit';

export interface Engine {
  name: string;
  isMissing: boolean;
  open(): Promise<Driver>;
}

export const FIREFOX: Engine = { name: 'Firefox', isMissing: !findFirefox(), open: openFirefox };
export const WEBKIT: Engine = { name: 'WebKit', isMissing: !findWebKit(), open: openWebKit };

/**
 * Someone on the welcome screen, for the calling test. An error on the page fails that test, and a failed test
 * leaves a screenshot.
 */
export async function visit(engine: Engine, server: TestServer) {
  const driver = await engine.open();
  const visitor = new Visitor(driver, server);
  onTestFinished(async ({ task }) => {
    try {
      if (task.result?.state === 'fail') {
        mkdirSync('out/shots/failed', { recursive: true });
        writeFileSync(`out/shots/failed/${engine.name}.png`, await driver.screenshot());
      }
      await visitor.checkFaults();
    } finally {
      await driver.close();
    }
  });
  await visitor.load();
  return visitor;
}
