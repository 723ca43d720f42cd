import { vi } from 'vitest';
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
