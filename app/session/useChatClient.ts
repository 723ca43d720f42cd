import { useEffect, useState } from 'react';
import { DravelChat } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { followNetwork, outgoing, unsentFiles } from '../../platform';
import { SERVER_ORIGIN, TEST_DRAVEL } from '../buildSettings';
import { freshToken, saved } from '../circle/circle';
import { connectChat } from './connectChat';
import { config } from './firstConfig';

interface Connection {
  client?: DravelChat;
  /** Why the chat area is not ready. */
  connectionNote: string;
}

/** The kit's 25 are two screens: a fling would use them up before the next page is there. */
const MESSAGES_PER_PAGE = 100;

// The chat root would hand over the reporter only once connected: too late for an app started without a network.
const createClient = (key: string) =>
  new DravelChat(key, {
    client: {
      baseURL: TEST_DRAVEL || SERVER_ORIGIN,
      networkConnection: { statusReporter: followNetwork },
      outgoingStorage: outgoing,
      unsentFileStorage: unsentFiles,
    },
    messagePaginator: { pageSize: MESSAGES_PER_PAGE },
  });

/** The member's connected chat client. It holds what is unsent, so it outlasts a change of name. */
export function useChatClient({ id, chatToken }: MeRecord): Connection {
  const [connection, setConnection] = useState<Connection>({ connectionNote: '' });
  const [broughtToken] = useState(chatToken);
  useEffect(() => {
    let first = broughtToken;
    /** Asked again, it is because the service has turned down the one before. */
    async function tokenProvider() {
      const token = first || (await freshToken(id));
      first = undefined;
      return token;
    }
    return connectChat({
      user: { id },
      server: { config },
      saved,
      createClient,
      tokenProvider,
      onConnected: (client) => setConnection({ client, connectionNote: '' }),
      onFailed: (connectionNote) => setConnection((before) => ({ ...before, connectionNote })),
    });
  }, [id, broughtToken]);
  return connection;
}
