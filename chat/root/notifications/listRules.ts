import type { NotificationManager, NotificationRecord, Unsubscribe } from '../../../clients/chat';
import { removeNotificationsForTarget } from './notificationApi';
import { registerActiveNotificationTarget, resolveNotificationTargetTagIfNeeded } from './targetRegistries';
import { hasSystemNotificationTag, type NotificationTarget } from './targets';

/** A button needs time to be read and reached. */
const LEAST_DURATION_WITH_ACTIONS_MS = 5000;

export const isPersistentNotification = ({ duration }: NotificationRecord): boolean => !duration;

/** The newest persistent one, else the newest. */
export function selectNotification(candidates: NotificationRecord[]): NotificationRecord | undefined {
  const persistent = candidates.filter(isPersistentNotification);
  return (persistent.length ? persistent : candidates).reduce<NotificationRecord | undefined>(
    (newest, record) => (newest && newest.createdAt > record.createdAt ? newest : record),
    undefined,
  );
}

const lengthenedDuration = ({ actions, duration }: NotificationRecord) =>
  duration && actions?.length ? Math.max(duration, LEAST_DURATION_WITH_ACTIONS_MS) : undefined;

/**
 * For one list: call the result after each showing. It removes the candidates that lost, and starts the clock of
 * a notification that is shown for the first time.
 */
export function createListKeeper(manager: NotificationManager) {
  let timedId: string | undefined;
  return (candidates: NotificationRecord[]): void => {
    const shown = selectNotification(candidates);
    const isFirstShowing = shown?.id !== timedId;
    timedId = shown?.id;
    for (const record of candidates) if (record !== shown) manager.remove(record.id);
    if (shown && isFirstShowing) manager.startTimeout(shown.id, lengthenedDuration(shown));
  };
}

/** Until it is undone, notifications that arrive without a place are given one. */
export function placeArrivingNotifications(manager: NotificationManager): Unsubscribe {
  return manager.store.addPreprocessor((next, previous) => {
    const known = new Set(previous?.notifications.map(({ id }) => id));
    for (const record of next.notifications) {
      if (known.has(record.id) || hasSystemNotificationTag(record)) continue;
      resolveNotificationTargetTagIfNeeded(manager, record);
    }
  });
}

/** Makes the target the place for notifications that have none. The undo takes its notifications with it. */
export function serveTarget(manager: NotificationManager, target: NotificationTarget): Unsubscribe {
  const unregister = registerActiveNotificationTarget(manager, target);
  return () => {
    unregister();
    removeNotificationsForTarget(manager, target);
  };
}
