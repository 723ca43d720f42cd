/** A refused or failed request. Its message is a sentence for people. */
export class RequestError extends Error {
  override readonly name = 'RequestError';
  /** The HTTP status, or 0 when no answer came. */
  readonly status: number;

  constructor(message: string, status: number) {
    super(message);
    this.status = status;
  }
}

/** What a cancelled request rejects with, whichever way it was sent. */
export class CanceledError extends Error {
  override readonly name = 'CanceledError';
  readonly code = 'ERR_CANCELED';
  readonly __CANCEL__ = true;

  constructor() {
    super('Request aborted');
  }
}

export const noNetworkError = () => new RequestError('No connection. Check your internet and try again.', 0);

/** No answer came, so the request may or may not have been carried out. */
export const isNetworkError = (error: unknown): boolean =>
  error instanceof Error && 'status' in error && error.status === 0;

export const isCanceledError = (error: unknown): boolean =>
  error instanceof Error && (error.name === 'CanceledError' || error.name === 'AbortError');

export const asError = (thrown: unknown): Error =>
  thrown instanceof Error ? thrown : new Error('Something went wrong.');
