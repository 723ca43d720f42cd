import { useEffect } from 'react';
import type { DravelChat } from '../../../clients/chat';
import { appState, followNetwork } from '../../../platform';
import { useAppStateListener } from '../view-hooks/useAppStateListener';

/** Feeds a client the phone's reachability. */
export const netInfoStatusReporter = followNetwork;

function reopen(client?: DravelChat) {
  if (!client?.userId) return;
  client.openConnection().catch((error: unknown) => {
    // Signing out ends an attempt too, which is no fault.
    if (client.userId) console.warn('The chat connection could not be opened', error);
  });
}

/** Ties the client's connection to the app's coming and going, and to the phone's network. It may come later. */
export function useConnectionLifecycle(client?: DravelChat, closeConnectionOnBackground = true) {
  useAppStateListener(
    () => reopen(client),
    () => {
      if (closeConnectionOnBackground) void client?.closeConnection();
    },
  );

  // The app may have come back to the front while no chat root was mounted.
  useEffect(() => {
    if (
      closeConnectionOnBackground &&
      appState.isActive() &&
      client?.wsConnection.connection?.isDisconnected
    ) {
      reopen(client);
    }
  }, [client, closeConnectionOnBackground]);

  useEffect(() => {
    if (!client || client.config.getConfig('client')?.networkConnection?.statusReporter) return;
    client.config.set({ client: { networkConnection: { statusReporter: netInfoStatusReporter } } });
  }, [client]);
}
