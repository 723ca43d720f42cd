import { useState } from 'react';
import { Button, Text } from 'react-native';
import { DravelCall, DravelVideo, RingingCallContent, useCalls, useCreateVideoClient } from '../../../call';
import type { Account } from './Account';

export function Calls({ apiKey, baseURL, tokenProvider, user, otherId }: Account & { otherId: string }) {
  const client = useCreateVideoClient({ apiKey, options: { baseURL }, tokenProvider, user });
  const [failure, setFailure] = useState<Error>();
  if (!client) return null;
  const members = [{ user_id: user.id }, { user_id: otherId }];
  const ring = () => {
    setFailure(undefined);
    const call = client.call('default', `call-${Date.now()}`);
    call.getOrCreate({ ring: true, data: { members } }).catch(setFailure);
  };
  return (
    <DravelVideo client={client}>
      <Button title="Call" onPress={ring} />
      <Text>{failure?.message}</Text>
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
      <Button title="Back" onPress={() => call.leave()} />
    </DravelCall>
  );
}
