/*
 * Keeps two things per user in one row: the app settings as JSON and the time of the last sync.
 * Each write names only the user and its own column, so neither write erases the other's value.
 */
import type { OfflineStorage } from '../../../clients/chat';
import { fromJson, toJson } from '../rows/values';
import { createUpsertQuery } from '../sql/builders';
import { report, runBatch, selectRows } from './run';

// Without an id the condition would be left out, and somebody else's row be read.
const statusOf = async (userId?: string) =>
  (await selectRows('userSyncStatus', { userId: userId ?? null }))[0];

export const getAppSettings: OfflineStorage['getAppSettings'] = async ({ userId }) => {
  report('getAppSettings', { userId });
  // Both a missing row and a row that has only a sync time give null.
  return fromJson((await statusOf(userId))?.appSettings ?? null, null);
};

export const getLastSyncedAt: OfflineStorage['getLastSyncedAt'] = async ({ userId }) => {
  report('getLastSyncedAt', { userId });
  // The column's null is turned into undefined, as for a user without a row.
  return (await statusOf(userId))?.lastSyncedAt ?? undefined;
};

export const upsertAppSettings: OfflineStorage['upsertAppSettings'] = async ({
  appSettings,
  execute,
  userId,
}) => {
  report('upsertAppSettings', { appSettings, userId });
  return runBatch(
    [createUpsertQuery('userSyncStatus', { userId, appSettings: toJson(appSettings) })],
    execute,
  );
};

export const upsertUserSyncStatus: OfflineStorage['upsertUserSyncStatus'] = async (input) => {
  const { execute, lastSyncedAt, userId } = input;
  report('upsertUserSyncStatus', { lastSyncedAt, userId });
  return runBatch([createUpsertQuery('userSyncStatus', { userId, lastSyncedAt })], execute);
};
