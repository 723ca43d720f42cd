import type { DravelChat } from '../../clients/chat';
import { ServerError } from '../circle/ServerError';
import type { Saved } from '../circle/saved';
import type { Server } from '../circle/server';
import { errorText } from '../errorText';
import { TEXTS } from '../texts';

type Connectable = Pick<DravelChat, 'connectUser' | 'disconnectUser'>;

interface ConnectionRun<Client> {
  user: { id: string; name: string };
  server: Pick<Server, 'config'>;
  saved: Saved;
  createClient: (key: string) => Client;
  tokenProvider: () => Promise<string>;
  onConnected: (client: Client) => void;
  onFailed: (note: string) => void;
}

async function serviceKey(server: Pick<Server, 'config'>, saved: Saved) {
  const config = await server.config().catch(() => undefined);
  const key = config?.dravelKey ?? (await saved.dravelKey());
  if (!key) throw new Error(TEXTS.errors.noMessageService);
  await saved.setDravelKey(key);
  return key;
}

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
  const disconnect = () => void client?.disconnectUser().catch(() => {});

  async function connect() {
    const key = await serviceKey(run.server, run.saved);
    if (ended) return;
    client = run.createClient(key);
    await client.connectUser(run.user, patiently(run.tokenProvider));
    if (ended) disconnect();
    else run.onConnected(client);
  }

  connect().catch((error) => {
    if (!ended) run.onFailed(errorText(error));
  });

  return () => {
    ended = true;
    disconnect();
  };
}
