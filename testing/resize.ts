import { Dimensions } from 'react-native';
import { expect, onTestFinished, vi } from 'vitest';
import { page } from 'vitest/browser';

async function setWindow(width: number, height: number) {
  await page.viewport(width, height);
  await vi.waitFor(() => expect(Dimensions.get('window')).toMatchObject({ height, width }), 10_000);
}

/** Gives the window another size until the test ends. */
export function resize(width: number, height: number) {
  onTestFinished(() => setWindow(390, 844));
  return setWindow(width, height);
}

/** The room that is left on a phone once somebody who sees badly has zoomed the page to 200 %. */
export const zoomPage = () => resize(195, 422);
