import { generateRandomId } from '../../shared';
import { StateStore } from '../store/StateStore';
import type { NotificationPayload, NotificationRecord } from './types';

const FAILURE_DURATION_MS = 4000;

/** Holds the notices of one client. It starts no clock by itself: a list does when it first shows a record. */
export class NotificationManager {
  readonly store = new StateStore<{ notifications: NotificationRecord[] }>({ notifications: [] });
  private readonly timers = new Map<string, ReturnType<typeof setTimeout>>();

  get notifications(): NotificationRecord[] {
    return this.store.getLatestValue().notifications;
  }

  add({ message, options, origin }: NotificationPayload): string {
    const id = generateRandomId();
    // The phone's clock may be set back.
    const createdAt = Math.max(Date.now(), this.notifications.at(-1)?.createdAt ?? 0);
    this.store.next({
      notifications: [...this.notifications, { ...options, id, createdAt, message, origin }],
    });
    return id;
  }

  /** A failure of the client's own operations, which goes away by itself once it was shown. */
  addError({ options, ...payload }: NotificationPayload): string {
    return this.add({
      ...payload,
      options: { severity: 'error', duration: FAILURE_DURATION_MS, ...options },
    });
  }

  remove(id: string): void {
    clearTimeout(this.timers.get(id));
    this.timers.delete(id);
    const notifications = this.notifications.filter((record) => record.id !== id);
    if (notifications.length < this.notifications.length) this.store.next({ notifications });
  }

  /** Removes the record after `ms`, else after its own duration. A second call starts the clock anew. */
  startTimeout(id: string, ms?: number): void {
    const record = this.notifications.find((candidate) => candidate.id === id);
    const delay = ms ?? record?.duration;
    clearTimeout(this.timers.get(id));
    if (!record || !delay) return;
    this.timers.set(
      id,
      setTimeout(() => this.remove(id), delay),
    );
  }

  clear(): void {
    for (const { id } of this.notifications) this.remove(id);
  }
}
