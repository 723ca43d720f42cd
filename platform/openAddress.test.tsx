import { page } from 'vitest/browser';
import { beOnIPhone } from '../testing/iPhone';
import { openAddress } from './openAddress';

const alert = page.getByRole('alertdialog');
const open = () => openAddress(`${location.origin}/files/1/plan.pdf`).catch(() => {});

test("on an iPhone's home screen a file that cannot be loaded says so, unless its reader gave it up", async () => {
  beOnIPhone(true);
  const fetching = vi.spyOn(window, 'fetch').mockRejectedValueOnce(new TypeError('Load failed'));
  await open();
  await expect.element(alert).toHaveTextContent('The file could not be loaded.');
  await alert.getByRole('button', { name: 'OK' }).click();

  fetching.mockImplementationOnce(
    (_, { signal } = {}) =>
      new Promise((_resolve, reject) => signal?.addEventListener('abort', () => reject(signal.reason))),
  );
  const opening = open();
  await alert.getByRole('button', { name: 'Cancel' }).click();
  await opening;
  await expect.element(alert).not.toBeInTheDocument();
});
