import { Button } from 'react-native';
import { DravelCall, DravelVideo, RingingCallContent, useCalls, useCreateVideoClient } from '../../../call';
import type { Account } from './Account';

export function Calls({ apiKey, baseURL, tokenProvider, user, otherId }: Account & { otherId: string }) {
  const client = useCreateVideoClient({ apiKey, options: { baseURL }, tokenProvider, user });
  if (!client) return null;
  const members = [{ user_id: user.id }, { user_id: otherId }];
  const ring = () =>
    client.call('default', `call-${Date.now()}`).getOrCreate({ ring: true, data: { members } });
  return (
    <DravelVideo client={client}>
      <Button title="Call" onPress={ring} />
      <Ringing />
    </DravelVideo>
  );
}

function Ringing() {
  const call = useCalls().find(({ ringing }) => ringing);
  if (!call) return null;
  return (
    <DravelCall call={call}>
      <RingingCallContent />
    </DravelCall>
  );
}
