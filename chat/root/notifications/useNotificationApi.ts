import { useMemo } from 'react';
import { useChatContext } from '../contexts/ChatContext';
import { useNotificationTargetContext } from './NotificationTargetContext';
import { createNotificationApi, type NotificationApi } from './notificationApi';

/** Adds and removes notifications, bound to the place in which the calling view stands. */
export function useNotificationApi(): NotificationApi {
  const manager = useChatContext().client?.notifications;
  const target = useNotificationTargetContext();
  return useMemo(() => createNotificationApi(manager, target), [manager, target]);
}
