import { useEffect, useState } from 'react';
import { DravelChat } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { followNetwork } from '../../platform';
import { SERVER_ORIGIN, TEST_DRAVEL } from '../buildSettings';
import { freshToken, saved, server } from '../circle/circle';
import { connectChat } from './connectChat';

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
    client: { baseURL: TEST_DRAVEL || SERVER_ORIGIN, networkConnection: { statusReporter: followNetwork } },
    messagePaginator: { pageSize: MESSAGES_PER_PAGE },
  });

/** The member's connected chat client. After a change of name the screens keep the old one until the new is ready. */
export function useChatClient({ id, name }: MeRecord): Connection {
  const [connection, setConnection] = useState<Connection>({ connectionNote: '' });
  useEffect(
    () =>
      connectChat({
        user: { id, name },
        server,
        saved,
        createClient,
        tokenProvider: freshToken,
        onConnected: (client) => setConnection({ client, connectionNote: '' }),
        onFailed: (connectionNote) => setConnection((before) => ({ ...before, connectionNote })),
      }),
    [id, name],
  );
  return connection;
}
