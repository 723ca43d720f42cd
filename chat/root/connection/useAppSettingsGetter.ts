import { useEffect, useRef } from 'react';
import type { DravelChat } from '../../../clients/chat';
import { useStableCallback } from '../useStableCallback';

interface Asker {
  client: DravelChat;
  userId?: string;
}

/** With an offline store, the settings that were loaded last stand in when the service cannot be asked. */
async function loadSettings({ client, userId }: Asker, onFailure: () => void) {
  try {
    const appSettings = await client.getAppSettings();
    if (userId) {
      const method = 'upsertAppSettings';
      void client.offlineDb?.executeQuerySafely((db) => db[method]({ appSettings, userId }), { method });
    }
    return appSettings;
  } catch (error) {
    onFailure();
    const method = 'getAppSettings';
    const stored =
      userId && (await client.offlineDb?.executeQuerySafely((db) => db[method]({ userId }), { method }));
    if (stored) return stored;
    throw error;
  }
}

type Load = Asker & { settings: ReturnType<DravelChat['getAppSettings']> };

/** Loads the service's settings once `ready` and a user is known, and shares that load until it fails or the user changes. */
export function useAppSettingsGetter({
  client,
  ready = true,
  userId,
}: Asker & { ready?: boolean }): DravelChat['getAppSettings'] {
  const latest = useRef<Load>(undefined);

  const getAppSettings = useStableCallback(() => {
    if (latest.current?.client === client && latest.current.userId === userId) return latest.current.settings;
    const settings = loadSettings({ client, userId }, () => {
      // The load of an earlier client or user may fail after a newer one has taken its place.
      if (latest.current?.settings === settings) latest.current = undefined;
    });
    latest.current = { client, userId, settings };
    return settings;
  });

  useEffect(() => {
    if (!ready || !userId) return;
    getAppSettings().catch((error: unknown) => {
      if (error instanceof Error) console.log(`An error occurred while getting app settings: ${error}`);
    });
  }, [getAppSettings, ready, userId]);

  return getAppSettings;
}
