/** The window is closed, reloaded or goes to another address. Returns the undo. */
export function onPageClose(listener: () => void): () => void {
  window.addEventListener('pagehide', listener);
  return () => window.removeEventListener('pagehide', listener);
}
