import { type PropsWithChildren, useEffect, useState } from 'react';
import { type CallType, DravelCall, DravelVideo, DravelVideoClient } from '../../../call';
import type { HostProps } from './signIn';

type CallHostProps = PropsWithChildren<HostProps & { type: CallType }>;

/** The call kit's providers around the call whose `id` the journey named. Whoever is given `members` creates it. */
export function CallHost({ apiKey, children, params, tokenProvider, type, user }: CallHostProps) {
  const [client] = useState(() => DravelVideoClient.getOrCreateInstance({ apiKey, tokenProvider, user }));
  const { id = '', members } = params;
  const call = client.call(type, id);
  useEffect(() => {
    const data = { members: members?.split(',').map((user_id) => ({ user_id })) };
    void (members ? call.getOrCreate({ data }) : call.get());
  }, [call, members]);
  return (
    <DravelVideo client={client}>
      <DravelCall call={call}>{children}</DravelCall>
    </DravelVideo>
  );
}
