/*
 * Keeps a module-wide list of streams that are drawn only to learn their size, and draws each in a
 * tiny view just above its parent's top edge. A call to probeSize changes the list and wakes the
 * mounted component, which must exist for anything to be drawn.
 */
import { useSyncExternalStore } from 'react';
import { StyleSheet } from 'react-native';
import { VideoView } from './VideoView';

let probes: { key: number; stream: MediaStream }[] = [];
let probesMade = 0;
const listeners = new Set<() => void>();

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/**
 * Takes a new array each time, since useSyncExternalStore sees a change only by identity.
 */
function publish(next: typeof probes) {
  probes = next;
  for (const listener of listeners) listener();
}

/** Has the stream drawn where nobody sees it, so that its size is reported. Returns the undo. */
export function probeSize(stream: MediaStream): () => void {
  const probe = { key: ++probesMade, stream };
  publish([...probes, probe]);
  return () => publish(probes.filter((other) => other !== probe));
}

export function SizeProbes() {
  return useSyncExternalStore(subscribe, () => probes).map(({ key, stream }) => (
    <VideoView key={key} stream={stream} style={styles.unseen} />
  ));
}

const styles = StyleSheet.create({ unseen: { position: 'absolute', top: -2, width: 1, height: 1 } });
