import { useEffect, useMemo, useState } from 'react';
import { DravelVideoClient, type VideoClientArguments } from '../../clients/call';
import { useStableCallback } from '../../common';

/** How many views hold each client: a button that calls may stand apart from the screen that rings. */
const holders = new WeakMap<DravelVideoClient, number>();

function hold(client: DravelVideoClient): () => void {
  const change = (by: 1 | -1) => {
    const count = (holders.get(client) ?? 0) + by;
    holders.set(client, count);
    return count;
  };
  change(1);
  return () => {
    if (change(-1) === 0) void client.disconnectUser();
  };
}

/**
 * The shared client for as long as the view lives, and nothing before its first effect. When the last such view goes or
 * another user comes, it is ended: that hangs up and closes microphone and camera.
 */
export function useCreateVideoClient(given: VideoClientArguments): DravelVideoClient | undefined {
  const { apiKey } = given;
  const [options] = useState(given.options);
  const [user, setUser] = useState(given.user);
  if (user.id !== given.user.id) setUser(given.user);
  const request = useMemo(() => ({ apiKey, user }), [apiKey, user]);
  const tokenProvider = useStableCallback(() => given.tokenProvider());
  const [made, setMade] = useState<{ client: DravelVideoClient; request: object }>();

  useEffect(() => {
    const client = DravelVideoClient.getOrCreateInstance({ ...request, options, tokenProvider });
    setMade({ client, request });
    return hold(client);
  }, [options, request, tokenProvider]);

  return made?.request === request ? made.client : undefined;
}
