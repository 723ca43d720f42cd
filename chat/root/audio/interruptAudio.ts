const listeners = new Set<() => void>();

/** Pauses whatever the kit plays and stops a recording, which is kept. For when a call rings or begins. */
export function interruptAudio(): void {
  for (const listener of [...listeners]) listener();
}

/** Returns its undo. */
export function onAudioInterrupted(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
