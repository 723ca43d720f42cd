import { useCallback, useSyncExternalStore } from 'react';
import type { DravelChat } from '../../../clients/chat';

/** The connected user's id. It has no store of its own: every change comes with a change of the connection. */
export function useClientUserId(client: DravelChat): string | undefined {
  const subscribe = useCallback(
    (onChange: () => void) => {
      const undos = [
        client.wsConnection.state.subscribe(onChange),
        client.networkConnection.state.subscribe(onChange),
      ];
      return () => {
        for (const undo of undos) undo();
      };
    },
    [client],
  );
  return useSyncExternalStore(subscribe, () => client.userId);
}
