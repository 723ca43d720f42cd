/** What every operation of the circle's server raises. Screens show its message unchanged. */
export class ServerError extends Error {
  override readonly name = 'ServerError';
  /** The HTTP status, or 0 when the server was not reached. */
  readonly status: number;

  constructor(status: number, message: string) {
    super(message);
    this.status = status;
  }
}
