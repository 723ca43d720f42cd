import { useEffect } from 'react';
import type { DravelChat } from '../../../clients/chat';
import { deviceName } from '../../../platform';
import { version } from '../constants';
import { NativeHandlers } from '../native/NativeHandlers';

function identify(client: DravelChat) {
  client.sdkIdentifier = { name: NativeHandlers.SDK.replace('dravel-chat-', '') || 'core', version };
  client.deviceIdentifier = { os: deviceName };
}

/** An app may give each of its screens a chat root, all with the one client. */
const rootCounts = new WeakMap<DravelChat, number>();

function countRoots(client: DravelChat, change: 1 | -1) {
  const count = (rootCounts.get(client) ?? 0) + change;
  rootCounts.set(client, count);
  return count;
}

/** Tells the service who speaks to it, and keeps the client's threads, polls and reminders current while mounted. */
export function useClientSetup(client: DravelChat, hasOfflineSupport: boolean) {
  useEffect(() => {
    identify(client);
    client.config.setConfig('client', { persistUserOnConnectionFailure: hasOfflineSupport });
  }, [client, hasOfflineSupport]);

  useEffect(() => {
    countRoots(client, 1);
    const managers = [client.threads, client.polls, client.reminders];
    for (const manager of managers) manager.registerSubscriptions();
    client.reminders.initTimers();

    return () => {
      if (countRoots(client, -1) > 0) return;
      for (const manager of managers) manager.unregisterSubscriptions();
      client.reminders.clearTimers();
    };
  }, [client]);
}
