export interface SqliteHandle {
  /** Booleans bind as 1 and 0, absent values as NULL. */
  execute(sql: string, params: unknown[]): Promise<{ rows?: Record<string, unknown>[] }>;
  /** In order, as one transaction. */
  executeBatch(list: [string, unknown[]][]): Promise<unknown>;
  close(): void;
  delete(): void;
}

export interface SqliteBinding {
  open(options: { location: string; name: string; encryptionKey?: string }): SqliteHandle;
  /** Whether the build can encrypt; one that cannot would ignore a key. */
  isSQLCipher?(): boolean;
}
