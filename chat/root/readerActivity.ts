import type { MessagePaginator } from '../../clients/chat';

const listeners = new WeakMap<MessagePaginator, Set<() => void>>();

/** Call it where the reader of these messages writes or reacts: somebody uses the device. */
export function noteReaderActivity(paginator: MessagePaginator): void {
  for (const listener of listeners.get(paginator) ?? []) listener();
}

/** Returns its undo. */
export function onReaderActivity(paginator: MessagePaginator, listener: () => void): () => void {
  const known = listeners.get(paginator) ?? new Set();
  listeners.set(paginator, known.add(listener));
  return () => void known.delete(listener);
}
