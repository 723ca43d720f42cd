import { useEffect, useState } from 'react';
import { type ClientOptions, DravelChat } from '../../../clients/chat';
import { netInfoStatusReporter } from './useConnectionLifecycle';

type ConnectArguments = Parameters<DravelChat['connectUser']>;

export interface CreateChatClientOptions {
  apiKey: string;
  /** Read once, at the first draw. */
  options?: ClientOptions;
  /** A provider must keep its identity: a new one connects a new client. */
  tokenOrProvider: ConnectArguments[1];
  /** Only a change of its id connects a new client. */
  userData: ConnectArguments[0];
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
  const [connected, setConnected] = useState<DravelChat>();
  const [heldOptions] = useState(options);
  const [user, setUser] = useState(userData);
  if (user.id !== userData.id) setUser(userData);

  useEffect(() => {
    const client = new DravelChat(apiKey, withStatusReporter(heldOptions));
    let isWanted = true;
    client.connectUser(user, tokenOrProvider).then(
      () => isWanted && setConnected(client),
      () => {},
    );

    return () => {
      isWanted = false;
      setConnected(undefined);
      // Not only once it is connected: without a network it would keep trying for a user who has left.
      const wasConnected = client.wsConnection.state.getLatestValue().lastHealthyAt !== undefined;
      void client.disconnectUser().then(() => {
        if (wasConnected) console.log(`Connection for user "${user.id}" has been closed`);
      });
    };
  }, [apiKey, heldOptions, tokenOrProvider, user]);

  return connected;
}
