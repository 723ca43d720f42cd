import 'vitest/browser';

export type MouseStep = [x: number, y: number, action?: 'down' | 'up'];

declare module 'vitest/browser' {
  interface BrowserCommands {
    /**
     * Moves the real mouse to points of the page under test, and there presses or releases it. Between two calls a busy
     * machine may let the time of a long press go by.
     */
    mouse(...steps: MouseStep[]): Promise<void>;
  }
}
