import { Dimensions } from 'react-native';
import { expect, onTestFinished, vi } from 'vitest';
import { type Locator, page } from 'vitest/browser';

export const button = (name: string, within: Pick<Locator, 'getByRole'> = page) =>
  within.getByRole('button', { name, exact: true });

/** The open system alert's button. */
export const alertButton = (name: string) => button(name, page.getByRole('alertdialog'));

/** Shows or hides the page as the app sees it, until the test ends. */
export function setInFront(inFront: boolean) {
  vi.spyOn(document, 'visibilityState', 'get').mockReturnValue(inFront ? 'visible' : 'hidden');
  document.dispatchEvent(new Event('visibilitychange'));
}

async function setWindow(width: number, height: number) {
  await page.viewport(width, height);
  await vi.waitFor(() => expect(Dimensions.get('window')).toMatchObject({ height, width }), 10_000);
}

/** Gives the page the room that it has on a phone once somebody who sees badly has zoomed to 200 %. */
export function zoomPage() {
  onTestFinished(() => setWindow(390, 844));
  return setWindow(195, 422);
}
