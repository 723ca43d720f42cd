import type { DravelChat } from '../../clients/chat';
import { ServerError } from '../circle/ServerError';
import type { Saved } from '../circle/saved';
import type { Server } from '../circle/server';
import { errorText } from '../errorText';
import { TEXTS } from '../texts';

type Connectable = Pick<DravelChat, 'connectUser' | 'disconnectUser'>;

interface ConnectionRun<Client> {
  user: { id: string };
  server: Pick<Server, 'config'>;
  saved: Saved;
  createClient: (key: string) => Client;
  tokenProvider: () => Promise<string>;
  onConnected: (client: Client) => void;
  /** Says why there is no client. Without a connection the run goes on, and may yet connect. */
  onFailed: (note: string) => void;
}

const CONFIG_RETRY_MS = 3000;

const isRefusal = ({ status }: ServerError) => status === 401 || status === 403;

/**
 * A run that failed is not started again, so only a refusal may fail it. Whatever else answers in the server's place,
 * such as a proxy or a hotel's login page, counts as no network: the client then keeps trying.
 */
export const patiently = (tokenProvider: () => Promise<string>) => () =>
  tokenProvider().catch((error: unknown) => {
    throw error instanceof ServerError && !isRefusal(error) ? new ServerError(0, error.message) : error;
  });

/** Makes and connects a member's chat client. Returns the undo: after it the client is gone and nothing is reported. */
export function connectChat<Client extends Connectable>(run: ConnectionRun<Client>): () => void {
  let client: Client | undefined;
  let ended = false;
  let isConnected = false;
  let retry: ReturnType<typeof setTimeout> | undefined;
  const disconnect = () => void client?.disconnectUser().catch(() => {});

  function tell(error: unknown) {
    if (!ended && !isConnected) run.onFailed(errorText(error));
  }

  const tokenProvider = () =>
    patiently(run.tokenProvider)().catch((error) => {
      tell(error);
      throw error;
    });

  async function connect() {
    const config = await run.server.config().catch(tell);
    const key = config?.dravelKey ?? (await run.saved.dravelKey());
    if (!key && config) throw new Error(TEXTS.errors.noMessageService);
    if (key) await run.saved.setDravelKey(key);
    if (ended) return;
    if (!key) {
      retry = setTimeout(() => connect().catch(tell), CONFIG_RETRY_MS);
      return;
    }
    client = run.createClient(key);
    await client.connectUser(run.user, tokenProvider);
    isConnected = true;
    if (ended) disconnect();
    else run.onConnected(client);
  }

  connect().catch(tell);

  return () => {
    ended = true;
    clearTimeout(retry);
    disconnect();
  };
}
