import './browserGlobals';
import { afterEach, vi } from 'vitest';

// Files share one page, so whatever a test changed must be put back. A setup file runs for each test file.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  for (const alert of document.querySelectorAll('dialog')) alert.remove();
});
