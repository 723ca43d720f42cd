import { createContext, type PropsWithChildren, useContext, useMemo } from 'react';
import type { NotificationTarget } from './targets';

const NotificationTargetContext = createContext<NotificationTarget | undefined>(undefined);

/** Notifications raised below it show in the list of this place. */
export function NotificationTargetProvider({
  children,
  hostId,
  panel,
}: PropsWithChildren<NotificationTarget>) {
  const target = useMemo(() => ({ hostId, panel }), [hostId, panel]);
  return <NotificationTargetContext value={target}>{children}</NotificationTargetContext>;
}

export const useNotificationTargetContext = () => useContext(NotificationTargetContext);

/** The place that a list serves: the one that it names in full, else the surrounding one if that fits. */
export function useResolvedNotificationTarget({
  hostId,
  panel,
}: Partial<NotificationTarget> = {}): NotificationTarget | undefined {
  const surrounding = useNotificationTargetContext();
  const named = useMemo(() => (hostId && panel ? { hostId, panel } : undefined), [hostId, panel]);
  if (hostId) return named;
  return !panel || surrounding?.panel === panel ? surrounding : undefined;
}
