import type { Message } from '../../../clients/chat';

const PAUSE_MS = 1000;
const MOST_REMEMBERED_IDS = 500;
const SILENT_TYPES: Message['type'][] = ['deleted', 'ephemeral', 'error', 'system'];

export interface Listener {
  /** The thread that the list shows; absent for a channel's own list. */
  activeThreadId?: string;
  ownUserId?: string;
}

/** Whether someone else wrote the message into the list that is shown. */
export function isIncomingMessage(message: Message, { activeThreadId, ownUserId }: Listener): boolean {
  const { id, parent_id, status, type, user } = message;
  if (!id || !user?.id || user.id === ownUserId) return false;
  if (SILENT_TYPES.includes(type) || status === 'failed' || status === 'sending') return false;
  return activeThreadId ? parent_id === activeThreadId : !parent_id;
}

/** Counts each message once and reports at most once a second, so that a burst is one short text. */
export function createMessageBatcher(report: (count: number, firstSender?: string) => void) {
  const countedIds = new Set<string>();
  let senders: (string | undefined)[] = [];
  let reportedAt = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function flush() {
    report(senders.length, senders[0]);
    senders = [];
    reportedAt = Date.now();
    timer = undefined;
  }

  return {
    add({ id, user }: Message) {
      if (countedIds.has(id)) return;
      if (countedIds.size > MOST_REMEMBERED_IDS) countedIds.clear();
      countedIds.add(id);
      senders.push(user?.name?.trim() || user?.id);
      if (timer !== undefined) return;
      // The phone's clock may be set back.
      const wait = Math.min(PAUSE_MS, reportedAt + PAUSE_MS - Date.now());
      if (wait > 0) timer = setTimeout(flush, wait);
      else flush();
    },

    /** What was counted so far goes into the next report. */
    pause() {
      clearTimeout(timer);
      timer = undefined;
    },
  };
}
