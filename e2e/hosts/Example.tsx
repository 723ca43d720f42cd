import { StrictMode, useEffect, useState } from 'react';
import { Button, View } from 'react-native';
import { Calls } from './examples/Calls';
import { Chats } from './examples/Chats';
import { type HostProps, signIn } from './shell/signIn';

/**
 * The README's examples, in strict mode and with all that an account holds made anew at each draw: that of the call kit
 * when the journey names an `otherId`, else that of the chat kit. `otherSession` is the next user's.
 */
export default function Example({ params, ...first }: HostProps) {
  const { otherId, otherSession } = params;
  const [member, setMember] = useState(first);
  const [isShown, setShown] = useState(true);
  const [, redraw] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => redraw((count) => count + 1), 100);
    return () => clearInterval(timer);
  }, []);

  const { apiKey, tokenProvider, user } = member;
  const account = {
    apiKey,
    baseURL: location.origin,
    tokenProvider: () => tokenProvider(),
    user: { ...user },
  };
  return (
    <StrictMode>
      <View style={{ flex: 1 }}>
        {isShown && (otherId ? <Calls {...account} otherId={otherId} /> : <Chats {...account} />)}
      </View>
      <Button title={isShown ? 'Take down' : 'Put up'} onPress={() => setShown(!isShown)} />
      {otherSession && (
        <Button title="Change account" onPress={async () => setMember(await signIn(otherSession))} />
      )}
    </StrictMode>
  );
}
