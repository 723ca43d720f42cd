import { useEffect, useMemo, useState } from 'react';
import { type ClientOptions, DravelChat, type TokenOrProvider } from '../../../clients/chat';
import { useStableCallback } from '../useStableCallback';
import { useStateStore } from '../useStateStore';
import { netInfoStatusReporter } from './useConnectionLifecycle';

export interface CreateChatClientOptions {
  apiKey: string;
  /**
   * Told why the user was turned away, also later on, as when a plain token has run out. A client that was connected
   * stays, and goes on with the next plain token or at `openConnection`. Otherwise there is none until there is another
   * key, user or plain token, or the view is made anew by another React `key`, as after signing in again.
   */
  onRefused?: (error: Error) => void;
  /** Read once, at the first draw. */
  options?: ClientOptions;
  /** The user's token, or what fetches it. The latest provider is asked each time, so it may be an inline function. */
  tokenOrProvider: TokenOrProvider;
  /** Only a change of its id connects a new client. */
  userData: { id: string; name?: string };
}

function withStatusReporter(options?: ClientOptions): ClientOptions {
  const networkConnection = { statusReporter: netInfoStatusReporter, ...options?.client?.networkConnection };
  return { ...options, client: { ...options?.client, networkConnection } };
}

/** A new record whenever another client is due: for another key or user, or for a new token after a refused one. */
function useRequest({ apiKey, tokenOrProvider, userData }: CreateChatClientOptions) {
  const [user, setUser] = useState(userData);
  if (user.id !== userData.id) setUser(userData);
  const [attempt, setAttempt] = useState(0);
  const [refusedToken, setRefusedToken] = useState<string>();
  if (refusedToken !== undefined && refusedToken !== tokenOrProvider) {
    setRefusedToken(undefined);
    setAttempt(attempt + 1);
  }
  const request = useMemo(() => ({ apiKey, attempt, user }), [apiKey, attempt, user]);
  const noteRefusal = () =>
    setRefusedToken(typeof tokenOrProvider === 'string' ? tokenOrProvider : undefined);
  return { noteRefusal, request };
}

/** A client whose token has run out is given up until somebody opens it again, which the app does by a new token. */
function useNextToken(client: DravelChat | undefined, tokenOrProvider: TokenOrProvider) {
  const token = typeof tokenOrProvider === 'string' ? tokenOrProvider : undefined;
  useEffect(() => {
    if (token && client?.wsConnection.state.getLatestValue().refusal) client.openConnection().catch(() => {});
  }, [client, token]);
}

const selectRefusal = ({ refusal }: { refusal?: Error }) => ({ refusal });

function useLaterRefusal(client: DravelChat | undefined, onRefused: CreateChatClientOptions['onRefused']) {
  const refusal = useStateStore(client?.wsConnection.state, selectRefusal)?.refusal;
  const tell = useStableCallback((error: Error) => onRefused?.(error));
  useEffect(() => {
    if (refusal) tell(refusal);
  }, [refusal, tell]);
}

/** Makes and owns a client. Gives nothing until it is connected, and nothing when it cannot connect. */
export function useCreateChatClient(given: CreateChatClientOptions): DravelChat | undefined {
  const [options] = useState(given.options);
  const { noteRefusal, request } = useRequest(given);
  const [answer, setAnswer] = useState<{ client: DravelChat; request: object }>();

  const getToken = useStableCallback(async () => {
    const { tokenOrProvider } = given;
    return typeof tokenOrProvider === 'string' ? tokenOrProvider : tokenOrProvider();
  });
  const onRefused = useStableCallback((error: Error) => {
    noteRefusal();
    given.onRefused?.(error);
  });

  useEffect(() => {
    const client = new DravelChat(request.apiKey, withStatusReporter(options));
    let isWanted = true;
    let wasConnected = false;
    client.connectUser(request.user, getToken).then(
      () => {
        wasConnected = true;
        setAnswer({ client, request });
      },
      (error) => isWanted && onRefused(error),
    );

    // Also while still connecting: without a network the client would keep trying for a user who has left.
    return () => {
      isWanted = false;
      void client.disconnectUser().then(() => {
        if (wasConnected) console.log(`Connection for user "${request.user.id}" has been closed`);
      });
    };
  }, [getToken, onRefused, options, request]);

  // Compared while drawing, so that no draw shows one user's chats to the next.
  const client = answer?.request === request ? answer.client : undefined;
  useLaterRefusal(client, given.onRefused);
  useNextToken(client, given.tokenOrProvider);
  return client;
}
