export type SqliteClientErrorCode =
  'ENCRYPTION_KEY_UNAVAILABLE' | 'OFFLINE_DB_UNREADABLE' | 'SQLCIPHER_BUILD_MISSING';

/** A failure of the offline store that the app has to deal with: the chat root raises it. */
export class SqliteClientError extends Error {
  override readonly name = 'SqliteClientError';
  readonly code: SqliteClientErrorCode;

  constructor(code: SqliteClientErrorCode, message: string, options?: { cause?: unknown }) {
    super(message);
    this.code = code;
    this.cause = options?.cause;
  }
}
