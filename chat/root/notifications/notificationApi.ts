import type { NotificationManager, NotificationOptions, NotificationPayload } from '../../../clients/chat';
import { registerNotificationActionTarget } from './targetRegistries';
import {
  addExactNotificationTargetTag,
  getNotificationTargetTag,
  hasNotificationTargetTag,
  hasSystemNotificationTag,
  isNotificationForTarget,
  type NotificationTarget,
  prependTags,
  SYSTEM_NOTIFICATION_TAG,
} from './targets';

/** What a type is built from when the payload has none. */
export interface NotificationIncident {
  domain?: string;
  entity?: string;
  operation?: string;
  status?: string;
}

export interface AddNotificationOptions {
  incident?: NotificationIncident;
  /** Shows it in this place instead of the caller's. */
  target?: NotificationTarget;
  /** Shows it in every place of these kinds. */
  targetPanels?: string[];
}

export type NotificationApi = ReturnType<typeof createNotificationApi>;

function typeOf({ severity, type }: NotificationOptions = {}, incident?: NotificationIncident) {
  if (type || !incident) return type;
  const { domain, entity, operation, status = severity === 'error' ? 'failed' : severity } = incident;
  return [domain, entity, operation, status].filter(Boolean).join(':');
}

function tagsOf(
  tags: string[] = [],
  { target, targetPanels }: AddNotificationOptions,
  current?: NotificationTarget,
) {
  if (targetPanels) {
    return prependTags(
      targetPanels.map((panel) => getNotificationTargetTag(panel)),
      tags,
    );
  }
  const chosen = target ?? (hasNotificationTargetTag(tags) ? undefined : current);
  return chosen ? addExactNotificationTargetTag(chosen, tags) : tags;
}

function complete(payload: NotificationPayload, tags: string[], incident?: NotificationIncident) {
  const type = typeOf(payload.options, incident);
  return {
    ...payload,
    options: { ...payload.options, ...(tags.length ? { tags } : {}), ...(type ? { type } : {}) },
  };
}

export function removeNotificationsForTarget(manager: NotificationManager, target: NotificationTarget) {
  for (const record of manager.notifications) {
    if (!hasSystemNotificationTag(record) && isNotificationForTarget(record, target))
      manager.remove(record.id);
  }
}

/** The operations of a view that stands in the place `current`. Without a manager they do nothing. */
export function createNotificationApi(manager?: NotificationManager, current?: NotificationTarget) {
  return {
    addNotification(payload: NotificationPayload, options: AddNotificationOptions = {}): void {
      manager?.add(complete(payload, tagsOf(payload.options?.tags, options, current), options.incident));
    },

    /** Adds a notification that no list shows, and gives its id. */
    addSystemNotification(
      payload: NotificationPayload,
      { incident }: Pick<AddNotificationOptions, 'incident'> = {},
    ): string {
      const tags = prependTags([SYSTEM_NOTIFICATION_TAG], payload.options?.tags);
      return manager?.add(complete(payload, tags, incident)) ?? '';
    },

    removeNotification: (id: string): void => manager?.remove(id),

    removeNotificationsForCurrentPanel(): void {
      if (manager && current) removeNotificationsForTarget(manager, current);
    },

    /** What the client raises while the operation runs shows in `target`. */
    async runWithNotificationTarget<T>(operation: () => T | Promise<T>, target = current): Promise<T> {
      const unregister = manager && target && registerNotificationActionTarget(manager, target);
      try {
        return await operation();
      } finally {
        unregister?.();
      }
    },

    startNotificationTimeout: (id: string, ms?: number): void => manager?.startTimeout(id, ms),
  };
}
