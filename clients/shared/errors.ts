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

const NO_CONNECTION = 'No connection. Check your internet and try again.';

export const noNetworkError = () => new RequestError(NO_CONNECTION, 0);

/** Nothing was sent: the token's provider failed without turning the user away. */
export class NoTokenError extends RequestError {
  constructor() {
    super(NO_CONNECTION, 0);
  }
}

/** No answer came, so the request may or may not have been carried out. */
export const isNetworkError = (error: unknown): boolean =>
  error instanceof Error && 'status' in error && error.status === 0;

/** Whether a token's provider turned the user away by a status that says so. */
export const isForbidden = (error: unknown): boolean =>
  error instanceof Error && 'status' in error && (error.status === 401 || error.status === 403);

/** An `Error` of no further kind. A phone's `fetch` and the libraries around it fail with one of their own. */
const isPlain = (error: Error): boolean =>
  Object.getPrototypeOf(error) === Error.prototype && error.name === 'Error';

/** Whether a token's provider turned the user away, by a status or with a sentence. All else may pass. */
export const isRefusal = (error: unknown): boolean =>
  isForbidden(error) ||
  (error instanceof Error && isPlain(error) && typeof Reflect.get(error, 'status') !== 'number');

export const notConnectedError = () => new Error('You are not connected. Sign in and try again.');

export const asError = (thrown: unknown): Error =>
  thrown instanceof Error ? thrown : new Error('Something went wrong.');
