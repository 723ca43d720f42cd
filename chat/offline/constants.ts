/**
 * Default file name, directory and event limit of the offline store.
 */
export const DB_NAME = 'dravel-chat.db';
export const DB_LOCATION = 'databases';
export const DEFAULT_MAX_SYNC_EVENTS_LIMIT = 250;
