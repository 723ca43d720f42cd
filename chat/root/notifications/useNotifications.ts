/*
 * Reads the client's notification store through a selector that narrows the records by target and
 * then by the caller's filter. The selector is rebuilt only when one of the options changes
 * identity.
 */
import { useCallback } from 'react';
import type { NotificationRecord } from '../../../clients/chat';
import { useChatContext } from '../contexts/ChatContext';
import { useStateStore } from '../useStateStore';
import type { NotificationFilter } from './filters';
import { isNotificationForTarget, type NotificationTarget } from './targets';

type State = { notifications: NotificationRecord[] };

interface Options {
  /**
   * Best kept stable between redraws, since a new function means a new selector.
   */
  filter?: NotificationFilter;
  /** Gives only the notifications for `target`, and none without one. */
  requireTarget?: boolean;
  /**
   * Has no effect unless `requireTarget` is set.
   */
  target?: NotificationTarget;
}

/** The client's notifications that fit; the view redraws only when these change. */
export function useNotifications({ filter, requireTarget, target }: Options = {}): NotificationRecord[] {
  const { client } = useChatContext();
  // The filter runs second and so sees only records that already fit the target.
  const select = useCallback(
    ({ notifications }: State) =>
      notifications
        .filter((record) => !requireTarget || (target && isNotificationForTarget(record, target)))
        .filter((record) => !filter || filter(record)),
    [filter, requireTarget, target],
  );
  return useStateStore(client.notifications.store, select);
}

/**
 * Without options both conditions let everything through, records with the system tag included.
 */
export const useClientNotifications = (): State => ({ notifications: useNotifications() });
