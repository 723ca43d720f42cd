import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout } from 'node:timers/promises';
import mime from 'mime';
import { findMiniBrowser } from '../../../testing/otherBrowsers.mjs';
import type { LastingDriver, Point } from './Driver';
import { openDisplay } from './display';
import { Inspector } from './Inspector';
import { callOf, fillFileInput, sendKeys, sendMouse, takeFilePart } from './inPage';
import { killGroup } from './killGroup';

/** The camera and the microphone are made up, and given without asking. */
const OPTIONS = [
  '--enable-media-stream=true',
  '--enable-mock-capture-devices=true',
  '--features=-MockCaptureDevicesPrompt',
];
const [WIDTH, HEIGHT] = [390, 844];

/** The browser's process for its connections and databases. */
function findNetworkProcess(group: number) {
  const isIt = (pid: string) => {
    try {
      const [, name, , , ownGroup] = readFileSync(`/proc/${pid}/stat`, 'utf8').split(' ');
      return name === '(WebKitNetworkPr)' && Number(ownGroup) === group;
    } catch {
      return false;
    }
  };
  return Number(readdirSync('/proc').find(isIt));
}

/** With automation WebKit would open a private window, so it is steered through its inspector. */
export async function openLastingWebKit(profile: string): Promise<LastingDriver> {
  // The window has the focus as long as it lies under the pointer, which rests in the middle.
  const { port, env, close: closeDisplay } = await openDisplay(profile, `${WIDTH}x${HEIGHT}`);
  const browser = spawn(findMiniBrowser()!, [...OPTIONS, 'about:blank'], {
    detached: true,
    stdio: 'ignore',
    env: {
      ...env,
      XDG_CACHE_HOME: path.join(profile, 'cache'),
      XDG_DATA_HOME: path.join(profile, 'data'),
      // Without a graphics card the processor draws faster by itself than by emulating one.
      WEBKIT_SKIA_ENABLE_CPU_RENDERING: '1',
      WEBKIT_INSPECTOR_HTTP_SERVER: `127.0.0.1:${port}`,
    },
  });
  const ended = once(browser, 'exit').then(closeDisplay);

  /** Only a window that a page has opened may later be closed by one. */
  async function openWindow() {
    const first = await Inspector.of(port, 1);
    await first.evaluate(`void open('about:blank', '', 'width=${WIDTH},height=${HEIGHT}')`);
    const window = await Inspector.of(port, 2);
    await first.close();
    return window;
  }
  const window = await openWindow().catch(async (error) => {
    await killGroup(browser);
    throw error;
  });

  let pressed: Point;
  return {
    goTo: (url) => window.goTo(url),
    evaluate: (expression) => window.evaluate(expression),
    mouseDown(at) {
      pressed = at;
      return window.evaluate(callOf(sendMouse, at, ['pointermove', 'pointerdown', 'mousedown']));
    },
    mouseUp: () => window.evaluate(callOf(sendMouse, pressed, ['pointerup', 'mouseup', 'click'])),
    type: (text) => window.evaluate(callOf(sendKeys, text)),
    async chooseFile(file) {
      // The inspector takes no message of more than 128 KB.
      const parts = readFileSync(file, 'base64').match(/.{1,100000}/g)!;
      await Promise.all(parts.map((part) => window.evaluate(callOf(takeFilePart, part))));
      await window.evaluate(callOf(fillFileInput, path.basename(file), mime.getType(file)!));
    },
    screenshot: () => window.screenshot(),
    async close() {
      // WebKit forgets what a page writes while its window closes. So the last letters must have been stored before.
      await setTimeout(3000);
      await window.close();
      await ended;
    },
    kill: () => killGroup(browser),
    async loseDatabases() {
      process.kill(findNetworkProcess(browser.pid!), 'SIGKILL');
    },
  };
}
