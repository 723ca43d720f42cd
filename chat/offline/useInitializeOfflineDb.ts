import { useEffect, useState } from 'react';
import type { AbstractOfflineDB, DravelChat } from '../../clients/chat';
import { useStableCallback } from '../root/useStableCallback';
import type { OfflineDBOptions } from './OfflineDB';

export interface InitializeOfflineDbOptions {
  client: DravelChat;
  enabled?: boolean;
  options?: Omit<OfflineDBOptions, 'client'>;
  userID?: string;
}

interface Step {
  isCurrent: () => boolean;
  onInstalled: () => void;
  userId: string;
}

async function initialize(options: OfflineDBOptions, { isCurrent, onInstalled, userId }: Step) {
  const { client, getEncryptionKey } = options;
  // Loaded here, so that an app without a store does not carry it.
  const { OfflineDB, SqliteClient } = await import('./store');
  if (!isCurrent()) return;
  if (getEncryptionKey) {
    // Also for a client that has its store: a root that is mounted anew may bring the right key.
    SqliteClient.getEncryptionKey = getEncryptionKey;
    if (!client.offlineDb) await SqliteClient.preflightEncryption();
    if (!isCurrent()) {
      // Or the store of whoever comes next would be opened with it.
      SqliteClient.preflightedKey = undefined;
      return;
    }
  }
  // Asked again, since another step may have come by during the wait.
  const db = client.offlineDb ?? new OfflineDB(options);
  client.setOfflineDBApi(db);
  onInstalled();
  await db.init(userId);
  if (db instanceof OfflineDB && db.initializationError) throw db.initializationError;
}

/** Gives each client one storage object and readies it for the user. A failure of the key or the file is raised. */
export function useInitializeOfflineDb({
  client,
  enabled,
  options,
  userID,
}: InitializeOfflineDbOptions): AbstractOfflineDB | undefined {
  const [, setInstalled] = useState(client.offlineDb);
  const [failure, setFailure] = useState<{ error: unknown }>();
  const getKey = useStableCallback(async () => options?.getEncryptionKey?.());
  const getEncryptionKey = options?.getEncryptionKey && getKey;
  const maxSyncEventsLimit = options?.maxSyncEventsLimit;

  useEffect(() => {
    if (!enabled || !userID) return;
    let isCurrent = true;
    initialize(
      { client, getEncryptionKey, maxSyncEventsLimit },
      {
        isCurrent: () => isCurrent,
        onInstalled: () => setInstalled(client.offlineDb),
        userId: userID,
      },
    ).catch((error: unknown) => isCurrent && setFailure({ error }));
    return () => {
      isCurrent = false;
    };
  }, [client, enabled, getEncryptionKey, maxSyncEventsLimit, userID]);

  if (failure) throw failure.error;
  return client.offlineDb;
}
