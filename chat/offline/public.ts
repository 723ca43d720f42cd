export type { OfflineDBOptions } from './OfflineDB';
export { SqliteClientError, type SqliteClientErrorCode } from './SqliteClientError';
export { OfflineDB, OfflineStoreApis, SqliteClient } from './store';
