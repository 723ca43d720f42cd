export type TokenOrProvider = string | (() => Promise<string>);

/** Keeps the token until the service turns it down; callers that ask together share one call of the provider. */
export class TokenSource {
  private token?: string;
  private asking?: Promise<string>;

  constructor(private readonly source: TokenOrProvider) {}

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
    this.asking ??= provider().finally(() => {
      this.asking = undefined;
    });
    this.token = await this.asking;
    return this.token;
  }
}
