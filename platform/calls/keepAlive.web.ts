import type { KeepAlive } from './types';

const tasks = new Map<string, Parameters<KeepAlive['registerTask']>[1]>();
let running: AbortController | undefined;

/** The lock is lost whenever the page is hidden. Where it is refused, the call goes on without it. */
async function keepScreenOn(signal: AbortSignal) {
  if (document.hidden) return;
  const lock = await navigator.wakeLock?.request('screen').catch(() => undefined);
  const release = () => void lock?.release();
  if (signal.aborted) release();
  else signal.addEventListener('abort', release);
}

/** A hidden tab keeps its call by itself. What would end it is a phone that locks, so the screen is kept on. */
export const keepAlive: KeepAlive = {
  logTag: 'console',
  isConfigured: async () => true,
  mayNotify: async () => true,
  registerTask: (name, task) => void tasks.set(name, task),

  async start(taskName, callCid) {
    running?.abort();
    running = new AbortController();
    const { signal } = running;
    document.addEventListener('visibilitychange', () => keepScreenOn(signal), { signal });
    void keepScreenOn(signal);
    void tasks.get(taskName)?.({ callCid });
  },

  stop: async () => running?.abort(),
};
