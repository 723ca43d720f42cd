/** Keeps the screen from going dark by itself, as far as that can be had. Returns the undo. */
export function keepScreenOn(): () => void {
  const held = new AbortController();
  const { signal } = held;

  // The lock is lost whenever the page is hidden.
  async function lock() {
    if (document.hidden) return;
    const sentinel = await navigator.wakeLock?.request('screen').catch(() => undefined);
    const release = () => void sentinel?.release();
    if (signal.aborted) release();
    else signal.addEventListener('abort', release);
  }

  document.addEventListener('visibilitychange', lock, { signal });
  void lock();
  return () => held.abort();
}
