import 'vitest/browser';

declare module 'vitest/browser' {
  interface BrowserCommands {
    /** Moves the real mouse to a point of the page under test, then presses or releases it. */
    mouse(x: number, y: number, action?: 'down' | 'up'): Promise<void>;
  }
}
