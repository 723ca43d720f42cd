export interface Account {
  apiKey: string;
  baseURL: string;
  tokenProvider: () => Promise<string>;
  user: { id: string; name: string };
}
