const listeners: (() => void)[] = [];
window.addEventListener('pagehide', () => {
  for (const listener of [...listeners]) listener();
});

/** The window is closed, reloaded or goes to another address. Returns the undo. `isLast` hears of it after all others. */
export function onPageClose(listener: () => void, isLast = false): () => void {
  if (isLast) listeners.push(listener);
  else listeners.unshift(listener);
  return () => void listeners.splice(listeners.indexOf(listener), 1);
}
