/*
 * Keeps notices in one module-wide store that two functions change and a hook reads. Changes put a
 * new array in place of the old one, so a value read earlier stays as it was. Both functions can
 * be called outside a component.
 */
import { type NotificationRecord, StateStore } from '../../../clients/chat';
import { useStateStore } from '../useStateStore';

/** A list for apps to keep notices of their own in, apart from the client's. No view of the kit reads it. */
export const inAppNotificationsStore = new StateStore<{ notifications: NotificationRecord[] }>({
  notifications: [],
});

export function openInAppNotification(notification: NotificationRecord): void {
  const { notifications } = inAppNotificationsStore.getLatestValue();
  // An empty id could never be closed again, because closing refuses it.
  if (!notification.id) {
    console.warn('Notification must have an id to be opened!');
  } else if (notifications.some(({ id }) => id === notification.id)) {
    console.warn('Notification with the same id already exists!');
  } else {
    inAppNotificationsStore.next({ notifications: [...notifications, notification] });
  }
}

export function closeInAppNotification(id: string): void {
  if (!id) {
    console.warn('Notification id is required to be closed!');
    return;
  }
  // An unknown id removes nothing and gives no warning.
  const { notifications } = inAppNotificationsStore.getLatestValue();
  inAppNotificationsStore.next({ notifications: notifications.filter((record) => record.id !== id) });
}

const selectState = ({ notifications }: { notifications: NotificationRecord[] }) => ({
  closeInAppNotification,
  notifications,
  openInAppNotification,
});

export const useInAppNotificationsState = () => useStateStore(inAppNotificationsStore, selectState);
