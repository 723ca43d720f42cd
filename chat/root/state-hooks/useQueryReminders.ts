import { useCallback, useEffect, useState } from 'react';
import { nowNs, type ReminderRecord, withReminder } from '../../../clients/chat';
import { useChatContext } from '../contexts/ChatContext';
import { useStateStore } from '../useStateStore';
import { withDeleted, withPage, withUpdated } from './reminderList';

const selectPage = ({ isLoading, items }: { isLoading: boolean; items?: ReminderRecord[] }) => ({
  isLoading,
  items,
});

/** The pages of the client's reminder list, kept in step with the service's reminder events. */
export function useQueryReminders() {
  const { client } = useChatContext();
  const { reminders } = client;
  const { isLoading, items } = useStateStore(reminders.paginator.state, selectPage);
  const { filters } = reminders.paginator;
  const [data, setData] = useState(items ?? []);
  const [{ owner, touchedIds }, setOwner] = useState(() => ({
    owner: client,
    touchedIds: new Set<string>(),
  }));
  // Another client may be another user's, who must not see what the last one was to be reminded of.
  if (owner !== client) {
    setOwner({ owner: client, touchedIds: new Set() });
    setData(items ?? []);
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: new filters drop what events added under the old ones
  useEffect(() => {
    if (items) setData((shown) => withPage(shown, items, touchedIds));
  }, [filters, items, touchedIds]);

  useEffect(() => {
    const subscriptions = [
      client.on('reminder.created', ({ reminder }) => {
        setData((shown) => withReminder(shown, reminder));
      }),
      client.on('reminder.deleted', ({ reminder }) => {
        touchedIds.add(reminder.message_id);
        setData((shown) => withDeleted(shown, reminder));
      }),
      client.on('reminder.updated', ({ reminder }) => {
        const current = client.reminders.paginator.filters;
        const showsEveryKind = current && Object.keys(current).length === 0;
        if (showsEveryKind) return;
        touchedIds.add(reminder.message_id);
        setData((shown) => withUpdated(shown, reminder, nowNs()));
      }),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.unsubscribe();
    };
  }, [client, touchedIds]);

  const loadNext = useCallback(async () => {
    await reminders.queryNextReminders();
  }, [reminders]);

  return { data, isLoading, loadNext, setData };
}
