import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { setBindingLoader } from '../chat/offline/binding';
import { OfflineDB, type OfflineDBOptions } from '../chat/offline/OfflineDB';
import { SqliteClient } from '../chat/offline/SqliteClient';
import type { DravelChat } from '../clients/chat';
import { nodeSqlite } from './nodeSqlite';

const never = () => new Promise<never>(() => {});

/** The kit's offline store on a real file in Node. There is one database for a process, so one of these at a time. */
export class StoreFile {
  private readonly folder = mkdtempSync(path.join(tmpdir(), 'vinto-store-'));

  constructor(options?: { canEncrypt?: boolean }) {
    setBindingLoader(() => nodeSqlite(this.folder, options));
  }

  get path(): string {
    return path.join(this.folder, SqliteClient.dbLocation, SqliteClient.dbName);
  }

  /** Whether these words stand anywhere in the file, free pages included. */
  holds(words: string): boolean {
    return readFileSync(this.path).includes(words);
  }

  /** Does what the chat root does. `connectUser` need only have been called. */
  async attach(client: DravelChat, options?: Omit<OfflineDBOptions, 'client'>): Promise<OfflineDB> {
    client.config.setConfig('client', { persistUserOnConnectionFailure: true });
    const db = new OfflineDB({ client, ...options });
    client.setOfflineDBApi(db);
    await db.init(client.userId ?? '');
    return db;
  }

  /** Ends the client as the system ends an app: nothing more reaches the file, and an open transaction is lost. */
  kill(client: DravelChat): Promise<void> {
    return this.cutOff(() => client.disconnectUser());
  }

  async cutOff(end: () => Promise<void>): Promise<void> {
    SqliteClient.db?.close();
    SqliteClient.db = { execute: never, executeBatch: never, close() {}, delete() {} };
    await end();
    // Whatever it still meant to write runs into the dead handle before the next client opens the file.
    await sleep(5);
  }

  /** As an app does it. */
  delete(): void {
    SqliteClient.deleteDatabase();
  }

  remove(): void {
    SqliteClient.db?.close();
    Object.assign(SqliteClient, {
      db: undefined,
      getEncryptionKey: undefined,
      logger: undefined,
      preflightedKey: undefined,
    });
    setBindingLoader(undefined);
    rmSync(this.folder, { recursive: true, force: true });
  }
}
