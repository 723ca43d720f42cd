/** What a cancelled request rejects with, whichever way it was sent. */
export class CanceledError extends Error {
  override readonly name = 'CanceledError';
  readonly code = 'ERR_CANCELED';
  readonly __CANCEL__ = true;

  constructor() {
    super('Request aborted');
  }
}

export const isCanceledError = (error: unknown): boolean =>
  error instanceof Error && (error.name === 'CanceledError' || error.name === 'AbortError');
