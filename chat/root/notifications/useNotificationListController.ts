/*
 * Picks the one notification that a list shows and gives the means to remove it. While the list is
 * mounted, effects hand the manager and the resolved target to the rules in `listRules`. On the
 * other path the client's notifications are narrowed to candidates, which go to the list keeper
 * and to the selection.
 */
import { useCallback, useEffect, useLayoutEffect, useMemo } from 'react';
import type { NotificationRecord } from '../../../clients/chat';
import { useChatContext } from '../contexts/ChatContext';
import { useStableCallback } from '../useStableCallback';
import type { NotificationFilter } from './filters';
import { createListKeeper, placeArrivingNotifications, selectNotification, serveTarget } from './listRules';
import { useResolvedNotificationTarget } from './NotificationTargetContext';
import { hasSystemNotificationTag, type NotificationTarget } from './targets';
import { useNotifications } from './useNotifications';

export interface NotificationListControllerOptions extends Partial<NotificationTarget> {
  /** Says which notifications may be shown. */
  filter?: NotificationFilter;
}

/** The one notification that a list shows now. */
export function useNotificationListController({
  filter,
  hostId,
  panel,
}: NotificationListControllerOptions = {}) {
  const manager = useChatContext().client.notifications;
  const target = useResolvedNotificationTarget({ hostId, panel });

  // Layout effects, so that what the views around the list raise as they mount already finds its place.
  useLayoutEffect(() => placeArrivingNotifications(manager), [manager]);
  // Without a target nothing is served. The effect runs again when the target object changes, even
  // if its fields are equal.
  useLayoutEffect(() => target && serveTarget(manager, target), [manager, target]);

  // Memoised because `useNotifications` builds its selector from this function. The system tag is
  // checked first, so the caller's filter never sees such a record.
  const mayShow = useCallback(
    (record: NotificationRecord) => !hasSystemNotificationTag(record) && (!filter || filter(record)),
    [filter],
  );
  // With `requireTarget`, a list whose target is not resolved gets no candidates instead of all of
  // them.
  const candidates = useNotifications({ filter: mayShow, requireTarget: true, target });
  const keep = useMemo(() => createListKeeper(manager), [manager]);
  // The keeper acts on the manager's records, so it is called after the commit and not while
  // drawing.
  useEffect(() => keep(candidates), [candidates, keep]);

  const notification = selectNotification(candidates);
  const dismissNotification = useStableCallback(() => {
    if (notification) manager.remove(notification.id);
  });
  return { dismissNotification, notification };
}
