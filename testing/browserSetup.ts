import './browserGlobals';
import { afterEach, beforeAll, vi } from 'vitest';
import { commands } from 'vitest/browser';
import { aim } from '../platform/aim/presses';

// A mouse left on the page by an earlier file would hover over, and so redraw, whatever moves under it.
beforeAll(() => commands.mouse(2 * window.innerWidth, 0));

// Files share one page, so whatever a test changed must be put back. A setup file runs for each test file.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  aim.forget();
  for (const alert of document.querySelectorAll('dialog')) alert.remove();
});
