import type { NotificationManager, NotificationRecord, Unsubscribe } from '../../../clients/chat';
import {
  getExplicitNotificationTargetPanels,
  getNotificationTargetFromComposer,
  type NotificationTarget,
  setNotificationTargetTag,
} from './targets';

function createRegistry() {
  const stacks = new WeakMap<NotificationManager, Set<{ target: NotificationTarget }>>();
  return {
    register(manager: NotificationManager, target: NotificationTarget): Unsubscribe {
      const stack = stacks.get(manager) ?? new Set();
      const entry = { target };
      stacks.set(manager, stack.add(entry));
      return () => void stack.delete(entry);
    },
    latest: (manager: NotificationManager): NotificationTarget | undefined =>
      [...(stacks.get(manager) ?? [])].at(-1)?.target,
  };
}

/** The targets of the lists that are mounted. */
export const { register: registerActiveNotificationTarget, latest: getActiveNotificationTarget } =
  createRegistry();

/** The targets of the operations that are running. */
export const { register: registerNotificationActionTarget, latest: getNotificationActionTarget } =
  createRegistry();

/** Gives a place to a record that arrived without one. It writes in place: call it before the record is published. */
export function resolveNotificationTargetTagIfNeeded(
  manager: NotificationManager,
  notification: NotificationRecord,
): boolean {
  if (getExplicitNotificationTargetPanels(notification).length) return false;
  const target =
    getNotificationTargetFromComposer(notification) ??
    getNotificationActionTarget(manager) ??
    getActiveNotificationTarget(manager);
  if (!target) return false;
  setNotificationTargetTag(notification, target);
  return true;
}
