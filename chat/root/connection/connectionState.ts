import { useEffect, useState } from 'react';
import type { DravelChat, StateStore } from '../../../clients/chat';
import { useChatContext } from '../contexts/ChatContext';
import { useStateStore } from '../useStateStore';
import { useAppStateListener } from '../view-hooks/useAppStateListener';

type StateOf<Store> = Store extends StateStore<infer State> ? State : never;
type SocketState = StateOf<DravelChat['wsConnection']['state']>;
type SocketConfig = StateOf<DravelChat['wsConnection']['configState']>;
type NetworkState = StateOf<DravelChat['networkConnection']['state']>;

const selectAll = <State>(state: State) => state;

export const useWSConnectionStateSelector = <Picked>(selector: (state: SocketState) => Picked) =>
  useStateStore(useChatContext().client?.wsConnection.state, selector);

export const useNetworkConnectionStateSelector = <Picked>(selector: (state: NetworkState) => Picked) =>
  useStateStore(useChatContext().client?.networkConnection.state, selector);

export const useWSConnectionState = () => useWSConnectionStateSelector(selectAll);
export const useNetworkConnectionState = () => useNetworkConnectionStateSelector(selectAll);

const selectIsSignedOut = ({ isHealthy, refusal }: SocketState) => !isHealthy && refusal !== undefined;

/** The service has turned the user away: nothing is tried any more that could bring the connection back. */
export const useIsSignedOut = () => useWSConnectionStateSelector(selectIsSignedOut);

const selectHealth = ({ isHealthy, lastHealthyAt }: SocketState) => ({
  isHealthy,
  wasHealthy: lastHealthyAt !== undefined,
});
const selectOffline = ({ isOnline }: NetworkState) => isOnline === false;
const selectDelay = (config: SocketConfig) => config.offlineNotificationDisplayDelayMs ?? 0;

/** The connection's health as views show it: a loss counts only after the client's delay, or without a network. */
export function useSettledWSConnectionHealth(): boolean {
  const { isHealthy, wasHealthy } = useWSConnectionStateSelector(selectHealth);
  const isOffline = useNetworkConnectionStateSelector(selectOffline);
  const delay = useStateStore(useChatContext().client.wsConnection.configState, selectDelay);
  const [settled, setSettled] = useState(isHealthy || !wasHealthy);

  // The connection is closed on purpose in the background; counting that time would greet every return with a warning.
  const [isAway, setAway] = useState(false);
  useAppStateListener(
    () => setAway(false),
    () => setAway(true),
  );

  const needsNoWait = isHealthy || isOffline || delay <= 0;
  if (needsNoWait && settled !== isHealthy) setSettled(isHealthy);

  useEffect(() => {
    if (needsNoWait || isAway) return;
    const timer = setTimeout(() => setSettled(false), delay);
    return () => clearTimeout(timer);
  }, [delay, isAway, needsNoWait]);

  return settled;
}
