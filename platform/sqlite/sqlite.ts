import { createBinding } from './createBinding';
import type { SqliteBinding } from './types';

/** Throws when the native module is not part of the build. Required here, so that an app without a store never runs it. */
export const loadSqlite = (): SqliteBinding | undefined => createBinding(require('expo-sqlite'));
