/*
 * Turns the client's online state into a call at each step from offline to online.
 */
import { useEffect } from 'react';
import type { DravelChat } from '../../../clients/chat';

/** While `isAwaited`, runs `onReturn` whenever the network comes back. */
export function useNetworkReturn(client: DravelChat | undefined, isAwaited: boolean, onReturn: () => void) {
  useEffect(() => {
    if (!client || !isAwaited) return;
    const network = client.networkConnection.state;
    // Starting from the present state, a subscription made while online does not take that for a
    // return.
    let wasOnline = network.getLatestValue().isOnline;
    return network.subscribe(({ isOnline }) => {
      if (isOnline && !wasOnline) onReturn();
      wasOnline = isOnline;
    });
  }, [client, isAwaited, onReturn]);
}
