import { keepScreenOn } from '../screen';
import type { KeepAlive } from './types';

const tasks = new Map<string, Parameters<KeepAlive['registerTask']>[1]>();
let letScreenSleep: (() => void) | undefined;

/** A hidden tab keeps its call by itself. What would end it is a phone that locks, so the screen is kept on. */
export const keepAlive: KeepAlive = {
  logTag: 'console',
  outlivesScreen: false,
  isConfigured: async () => true,
  mayNotify: async () => true,
  registerTask: (name, task) => void tasks.set(name, task),

  async start(taskName, callCid) {
    letScreenSleep?.();
    letScreenSleep = keepScreenOn();
    void tasks.get(taskName)?.({ callCid });
  },

  stop: async () => letScreenSleep?.(),
};
