import { useEffect, useRef } from 'react';
import type { DravelChat } from '../../../clients/chat';
import { useStableCallback } from '../useStableCallback';

interface Asker {
  client: DravelChat;
  userId?: string;
}

type Load = Asker & { settings: ReturnType<DravelChat['getAppSettings']> };

/** Loads the service's settings as soon as a user is known, and shares that load until it fails or the user changes. */
export function useAppSettingsGetter({ client, userId }: Asker): DravelChat['getAppSettings'] {
  const latest = useRef<Load>(undefined);

  const getAppSettings = useStableCallback(() => {
    if (latest.current?.client === client && latest.current.userId === userId) return latest.current.settings;
    const load = { client, userId, settings: client.getAppSettings() };
    latest.current = load;
    load.settings.catch(() => {
      // The load of an earlier client or user may fail after a newer one has taken its place.
      if (latest.current === load) latest.current = undefined;
    });
    return load.settings;
  });

  useEffect(() => {
    if (!userId) return;
    getAppSettings().catch((error: unknown) => {
      if (error instanceof Error) console.log(`An error occurred while getting app settings: ${error}`);
    });
  }, [getAppSettings, userId]);

  return getAppSettings;
}
