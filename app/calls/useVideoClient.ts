import { useEffect, useState } from 'react';
import type { DravelVideoClient } from '../../call';

/** The call client while `ready`. Should the factory fail, the app works on without calls. */
export function useVideoClient(factory: () => Promise<DravelVideoClient | undefined>, ready: boolean) {
  const [client, setClient] = useState<DravelVideoClient>();
  useEffect(() => {
    if (!ready) return;
    let isWithdrawn = false;
    factory().then(
      (made) => isWithdrawn || setClient(made),
      () => {},
    );
    return () => {
      isWithdrawn = true;
      setClient(undefined);
    };
  }, [factory, ready]);
  return client;
}
