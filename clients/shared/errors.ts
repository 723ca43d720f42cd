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

export const noNetworkError = () => new RequestError('No connection. Check your internet and try again.', 0);

/** No answer came, so the request may or may not have been carried out. */
export const isNetworkError = (error: unknown): boolean =>
  error instanceof Error && 'status' in error && error.status === 0;

export const notConnectedError = () => new Error('You are not connected. Sign in and try again.');

export const asError = (thrown: unknown): Error =>
  thrown instanceof Error ? thrown : new Error('Something went wrong.');
