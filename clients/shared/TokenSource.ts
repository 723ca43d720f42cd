export type TokenOrProvider = string | (() => Promise<string>);

/** Keeps the token until the service turns it down; callers that ask together share one call of the provider. */
export class TokenSource {
  private token?: string;
  private asking?: Promise<string>;

  constructor(private readonly source: TokenOrProvider) {}

  async get(): Promise<string> {
    if (typeof this.source === 'string') return this.source;
    if (this.token) return this.token;
    this.asking ??= this.source().finally(() => {
      this.asking = undefined;
    });
    this.token = await this.asking;
    return this.token;
  }

  discard(token: string): void {
    if (this.token === token) this.token = undefined;
  }
}
