import { useEffect, useMemo, useState } from 'react';
import { type ClientOptions, DravelChat, type TokenOrProvider } from '../../../clients/chat';
import { netInfoStatusReporter } from './useConnectionLifecycle';

export interface CreateChatClientOptions {
  apiKey: string;
  /** Read once, at the first draw. */
  options?: ClientOptions;
  /** A provider must keep its identity: a new one connects a new client. */
  tokenOrProvider: TokenOrProvider;
  /** Only a change of its id connects a new client. */
  userData: { id: string; name?: string };
}

function withStatusReporter(options?: ClientOptions): ClientOptions {
  const networkConnection = { statusReporter: netInfoStatusReporter, ...options?.client?.networkConnection };
  return { ...options, client: { ...options?.client, networkConnection } };
}

/** Makes and owns a client. Gives nothing until it is connected, and nothing when it cannot connect. */
export function useCreateChatClient({
  apiKey,
  options,
  tokenOrProvider,
  userData,
}: CreateChatClientOptions): DravelChat | undefined {
  const [heldOptions] = useState(options);
  const [user, setUser] = useState(userData);
  if (user.id !== userData.id) setUser(userData);
  const request = useMemo(() => ({ apiKey, tokenOrProvider, user }), [apiKey, tokenOrProvider, user]);
  const [answer, setAnswer] = useState<{ client: DravelChat; request: object }>();

  useEffect(() => {
    const client = new DravelChat(request.apiKey, withStatusReporter(heldOptions));
    let wasConnected = false;
    client.connectUser(request.user, request.tokenOrProvider).then(
      () => {
        wasConnected = true;
        setAnswer({ client, request });
      },
      () => {},
    );

    // Also while still connecting: without a network the client would keep trying for a user who has left.
    return () => {
      void client.disconnectUser().then(() => {
        if (wasConnected) console.log(`Connection for user "${request.user.id}" has been closed`);
      });
    };
  }, [heldOptions, request]);

  // Compared while drawing, so that no draw shows one user's chats to the next.
  return answer?.request === request ? answer.client : undefined;
}
