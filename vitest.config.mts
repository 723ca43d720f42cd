import { playwright } from '@vitest/browser-playwright';
import { defineConfig } from 'vitest/config';
import { BaseSequencer, type BrowserCommand, type TestSpecification } from 'vitest/node';
import { findWindowless, LEAN_CHROMIUM } from './testing/chromium.mjs';
import type { MouseStep } from './testing/commands';
import { reactNativeWeb } from './testing/reactNativeWeb.mjs';

const SOURCES = '{app,call,chat,clients,common,platform,scripts,server,workbench}/**';

// The page under test is an iframe, so its offset is added.
const mouse: BrowserCommand<MouseStep[]> = async ({ page, iframe }, ...steps) => {
  const frame = await iframe.owner().boundingBox();
  for (const [x, y, action] of steps) {
    await page.mouse.move((frame?.x ?? 0) + x, (frame?.y ?? 0) + y, { steps: action ? 1 : 10 });
    if (action) await page.mouse[action]();
  }
};

// The phone's journeys mostly wait.
const EVER_LONGER = ['/workbench/', '/e2e/', '/e2e/phone/', '/e2e/browsers/lasting'];

/** What takes long comes first, so that at the end no worker goes on alone. */
class LongFirst extends BaseSequencer {
  override async sort(files: TestSpecification[]) {
    const lengthOf = ({ moduleId }: TestSpecification) =>
      EVER_LONGER.findLastIndex((folder) => moduleId.includes(folder));
    return (await super.sort(files)).toSorted((one, other) => lengthOf(other) - lengthOf(one));
  }
}

export default defineConfig({
  test: {
    globals: true,
    isolate: false,
    pool: 'threads',
    sequence: { sequencer: LongFirst },
    testTimeout: 30_000,
    hookTimeout: 30_000,
    expect: { poll: { timeout: 10_000 } },
    projects: [
      {
        extends: true,
        test: { name: 'logic', include: [`${SOURCES}/*.test.ts`], exclude: ['**/*.mocked.test.ts'] },
      },
      // The only files that may call `vi.mock`: without isolation a mock leaks into the files that follow.
      { extends: true, test: { name: 'mocked', include: [`${SOURCES}/*.mocked.test.ts`], isolate: true } },
      {
        extends: true,
        plugins: [reactNativeWeb()],
        test: {
          name: 'ui',
          include: [`${SOURCES}/*.test.tsx`],
          // After the others. It has a pool of its own, and two pools at once starve gestures and calls of their frames.
          sequence: { groupOrder: 1 },
          setupFiles: ['testing/browserSetup.ts'],
          // Ten clicks in a real browser take seven times as long on a machine that is busy with something else.
          testTimeout: 60_000,
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            provider: playwright({
              // In a lower window the runner scales the page down, and real pointers miss their points.
              contextOptions: { locale: 'en-US', viewport: { width: 1280, height: 900 } },
              launchOptions: { executablePath: findWindowless(), args: [LEAN_CHROMIUM] },
            }),
            instances: [{ browser: 'chromium', viewport: { width: 390, height: 844 } }],
            commands: { mouse },
          },
        },
      },
      {
        extends: true,
        test: {
          name: 'journey',
          include: ['e2e/*.test.ts', 'e2e/browsers/*.test.ts'],
          globalSetup: ['e2e/harness/buildOnce.ts'],
          testTimeout: 120_000,
          hookTimeout: 60_000,
        },
      },
      // Run apart from the others, by `npm run test:networks`: a browser drops its requests when a network appears.
      {
        extends: true,
        test: {
          name: 'networks',
          include: ['e2e/networks/*.test.ts'],
          globalSetup: ['e2e/harness/buildOnce.ts'],
          testTimeout: 120_000,
          hookTimeout: 60_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'phone',
          include: ['e2e/phone/*.test.ts'],
          globalSetup: ['e2e/phone/harness/buildOnce.ts'],
          testTimeout: 120_000,
        },
      },
    ],
  },
});
