import { spawn } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { vi } from 'vitest';
import { findWebKit } from '../../../testing/otherBrowsers.mjs';
import type { Driver } from './Driver';
import { openDisplay } from './display';

const ENTER = '\uE007';
// With the browser's own bar.
const WINDOW = { width: 390, height: 880 };

/** As in Safari, sound begins only with a press. The camera and the microphone are made up. */
const BROWSER = {
  'webkitgtk:browserOptions': {
    args: [
      '--automation',
      '--media-playback-requires-user-gesture=true',
      '--enable-media-stream=true',
      '--enable-mock-capture-devices=true',
    ],
  },
};

/** The driver on a display of its own. The browser ends with that display, whatever state it is in. */
async function startDriver() {
  const home = mkdtempSync(path.join(tmpdir(), 'vinto-webkit-'));
  const { port, env, close } = await openDisplay(home);
  const driver = spawn(findWebKit()!, [`--port=${port}`], { stdio: 'ignore', env });
  const stop = () => {
    driver.kill();
    close();
    rmSync(home, { recursive: true, force: true, maxRetries: 5 });
  };
  return { url: `http://127.0.0.1:${port}`, stop };
}

/** One command of the WebDriver protocol. */
async function send<Value>(url: string, body?: object, method = body ? 'POST' : 'GET') {
  const answer = await fetch(url, {
    method,
    body: JSON.stringify(body),
    signal: AbortSignal.timeout(60_000),
  });
  const { value } = await answer.json();
  if (!answer.ok) throw new Error(`WebKit: ${value.error}. ${value.message}`);
  return value as Value;
}

async function startSession(driverUrl: string) {
  await vi.waitFor(() => send(`${driverUrl}/status`), { timeout: 30_000 });
  const capabilities = { alwaysMatch: BROWSER };
  const { sessionId } = await send<{ sessionId: string }>(`${driverUrl}/session`, { capabilities });
  const session = `${driverUrl}/session/${sessionId}`;
  await send(`${session}/window/rect`, WINDOW);
  return session;
}

export async function openWebKit(): Promise<Driver> {
  const { url, stop } = await startDriver();
  const session = await startSession(url).catch((error) => {
    stop();
    throw error;
  });
  const act = (type: string, actions: object[]) =>
    send(`${session}/actions`, { actions: [{ type, id: type, actions }] });
  const keyStroke = (value: string) => ['keyDown', 'keyUp'].map((type) => ({ type, value }));
  return {
    goTo: (address) => send(`${session}/url`, { url: address }),
    evaluate: (expression) => send(`${session}/execute/sync`, { script: `return ${expression}`, args: [] }),
    mouseDown: ({ x, y }) =>
      act('pointer', [
        { type: 'pointerMove', x: Math.round(x), y: Math.round(y), duration: 0 },
        { type: 'pointerDown', button: 0 },
      ]),
    mouseUp: () => act('pointer', [{ type: 'pointerUp', button: 0 }]),
    type: (text) => act('key', [...text.replaceAll('\n', ENTER)].flatMap(keyStroke)),
    async chooseFile(file) {
      const input = await send<object>(`${session}/element`, {
        using: 'css selector',
        value: 'input[type=file]',
      });
      await send(`${session}/element/${Object.values(input)[0]}/value`, { text: file });
    },
    screenshot: async () => Buffer.from(await send<string>(`${session}/screenshot`), 'base64'),
    close: () => send(session, undefined, 'DELETE').finally(stop),
  };
}
