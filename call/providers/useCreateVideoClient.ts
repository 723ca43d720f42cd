import { useEffect, useMemo, useState } from 'react';
import { DravelVideoClient, type VideoClientArguments } from '../../clients/call';
import { useStableCallback } from '../../common';

/**
 * The shared client for as long as the view lives, and nothing before its first effect. When the view goes or another
 * user comes, it is ended: that hangs up and closes microphone and camera.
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
    return () => void client.disconnectUser();
  }, [options, request, tokenProvider]);

  return made?.request === request ? made.client : undefined;
}
