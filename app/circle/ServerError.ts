/** What every operation of the circle's server raises. Screens show its message unchanged. */
export class ServerError extends Error {
  override readonly name = 'ServerError';
  /** The HTTP status, or 0 when the server was not reached. */
  readonly status: number;
  /** With a 401: no code brings this person back. */
  readonly wasRemoved: boolean;

  constructor(status: number, message: string, wasRemoved = false) {
    super(message);
    this.status = status;
    this.wasRemoved = wasRemoved;
  }
}
