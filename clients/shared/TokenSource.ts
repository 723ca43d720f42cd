import { noNetworkError } from './errors';
import type { Timers } from './Timers';

export type TokenOrProvider = string | (() => Promise<string>);

/** Keeps the token until the service turns it down; callers that ask together share one call of the provider. */
export class TokenSource {
  private token?: string;
  private asking?: Promise<string>;

  constructor(
    private readonly source: TokenOrProvider,
    private readonly timers: Timers,
  ) {}

  async get(): Promise<string> {
    const token = typeof this.source === 'string' ? this.source : await this.ask(this.source);
    if (!token) throw new Error('There is no token for this user.');
    return token;
  }

  discard(token: string): void {
    if (this.token === token) this.token = undefined;
  }

  private async ask(provider: () => Promise<string>): Promise<string> {
    if (this.token) return this.token;
    this.asking ??= this.call(provider).finally(() => {
      this.asking = undefined;
    });
    return this.asking;
  }

  /** A plain `fetch` can be lost without ever ending. What comes too late serves the next who ask. */
  private call(provider: () => Promise<string>): Promise<string> {
    return new Promise((resolve, reject) => {
      const cancelLimit = this.timers.after(this.timers.timing.welcomeLimit, () => reject(noNetworkError()));
      const keep = (token: string) => {
        this.token = token;
        resolve(token);
      };
      provider().then(keep, reject).finally(cancelLimit);
    });
  }
}
