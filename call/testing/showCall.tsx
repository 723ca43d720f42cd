import type { ReactNode } from 'react';
import { page } from 'vitest/browser';
import type { FakeCallScene } from '../../clients/call/testing';
import { type RenderOptions, render } from './render';
import { collectLog, startFakeCall } from './startFakeCall';

/** A made-up call for a test that changes it before `show` draws anything. */
export async function prepareCall(scene?: FakeCallScene) {
  const fake = await startFakeCall(scene);
  const logs = collectLog();
  const show = (ui: ReactNode, options?: Partial<RenderOptions>) =>
    render(ui, { call: fake.call, client: fake.client, ...options });
  return { ...fake, logs, show };
}

/** Draws `ui` in a made-up call. */
export async function showCall(ui: ReactNode, scene?: FakeCallScene, options?: Partial<RenderOptions>) {
  const fake = await prepareCall(scene);
  return { ...fake, ...fake.show(ui, options) };
}

export const button = (name: string) => page.getByRole('button', { name, exact: true });

export const buttonNames = () =>
  page
    .getByRole('button')
    .elements()
    .map((element) => element.ariaLabel ?? element.textContent);

/** Matches the test id of any participant's tile. */
export const TILE = /^participant-(.+)-is-(not-)?speaking$/;

/** Whose tiles are drawn inside the view with that test id. */
export const tilesIn = (testID: string) =>
  page
    .getByTestId(testID)
    .getByTestId(TILE)
    .elements()
    .map((tile) => TILE.exec(tile.getAttribute('data-testid')!)![1]);

/** Lets the faked timers run on, and waits until what they caused is drawn. */
export async function passTime(milliseconds: number) {
  await passFrames();
  await vi.advanceTimersByTimeAsync(milliseconds);
  await passFrames();
}

/** Frames are not faked, so layout and animation go on. */
export const fakeTheClock = () =>
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });

/** Long enough for a layout to be reported and drawn. */
export async function passFrames() {
  await new Promise(requestAnimationFrame);
  await new Promise(requestAnimationFrame);
}

/** A video stream of that size. */
export function stillPicture(width: number, height: number) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const stream = canvas.captureStream();
  canvas.getContext('2d')!.fillRect(0, 0, 1, 1);
  return stream;
}
