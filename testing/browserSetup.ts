import './browserGlobals';
import { runOnUI, startMapper, stopMapper } from 'react-native-reanimated';
import { afterEach, beforeAll, vi } from 'vitest';
import { commands } from 'vitest/browser';
import { aim } from '../platform/aim/presses';

// The first animation keeps the page's `requestAnimationFrame` for all later ones, and a test may have a made-up one.
beforeAll(async () => {
  stopMapper(startMapper(() => {}));
  await new Promise<void>((done) => runOnUI(done)());
});

// A mouse left on the page by an earlier file would hover over, and so redraw, whatever moves under it.
beforeAll(() => commands.mouse([2 * window.innerWidth, 0]));

// Files share one page, so whatever a test changed must be put back. A setup file runs for each test file.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  aim.forget();
  // By the real clock again: every test begins with somebody at the device.
  window.dispatchEvent(new PointerEvent('pointermove'));
  for (const alert of document.querySelectorAll('dialog')) alert.remove();
});
