/*
 * Drags and taps on a bare surface in a browser, with cancelPress called at the drag's first move,
 * and counts the clicks that arrive.
 */
import { flick } from '../testing/drag';
import { cancelPress } from './cancelPress';

test.each([
  ['none', 0, 400],
  ['pan-y', 200, 0],
])('a drag over "%s" ends in no click, and takes no tap that follows at once', async (touchAction, x, y) => {
  const surface = document.createElement('div');
  surface.style.cssText = `position: fixed; inset: 0; touch-action: ${touchAction}`;
  document.body.append(surface);
  onTestFinished(() => surface.remove());
  surface.addEventListener('pointermove', () => cancelPress(), { once: true });
  const onClick = vi.fn();
  surface.addEventListener('click', onClick);
  await flick([100, 200], [100 + x, 200 + y]);
  expect(onClick).not.toHaveBeenCalled();
  // Equal start and end make a tap; its click shows that swallowing ended with the drag.
  await flick([195, 300], [195, 300]);
  await expect.poll(() => onClick.mock.calls).toHaveLength(1);
});
