import { useCallback, useSyncExternalStore } from 'react';
import type { ChatChannel, ChatEventType, DravelChat } from '../../../clients/chat';

interface Following {
  client?: DravelChat;
  /** The events after which the selector runs again. The list must keep its identity. */
  stateChangeEventKeys?: readonly ChatEventType[];
}

const ALL_EVENTS = ['all'] as const;

/** The selector's value, kept current. It is compared by identity, so it must not be built anew on each call. */
export function useSyncClientEvents<Value>({
  client,
  selector,
  stateChangeEventKeys = ALL_EVENTS,
}: Following & { selector: (client: DravelChat) => Value }) {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscriptions = stateChangeEventKeys.map((name) => client?.on(name, onChange));
      return () => {
        for (const subscription of subscriptions) subscription?.unsubscribe();
      };
    },
    [client, stateChangeEventKeys],
  );
  return useSyncExternalStore(subscribe, () => client && selector(client));
}

export function useSyncClientEventsToChannel<Value>({
  channel,
  client,
  selector,
  stateChangeEventKeys,
}: Following & { channel?: ChatChannel; selector: (channel: ChatChannel, client: DravelChat) => Value }) {
  return useSyncClientEvents({
    client: channel && client,
    selector: (connected) => channel && selector(channel, connected),
    stateChangeEventKeys,
  });
}
