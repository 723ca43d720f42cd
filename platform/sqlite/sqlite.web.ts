import type { SqliteBinding } from './types';

/** A browser has no database. */
export const loadSqlite: (() => SqliteBinding | undefined) | undefined = undefined;
