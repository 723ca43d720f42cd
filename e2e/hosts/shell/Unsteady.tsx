import { type ReactNode, StrictMode, useEffect, useState } from 'react';
import { Button, View } from 'react-native';
import type { Account } from '../examples/Account';
import { type HostProps, signIn } from './signIn';

interface UnsteadyProps extends HostProps {
  children: (account: Account) => ReactNode;
}

/**
 * An app that is hard on the kits: in strict mode, with all that an account holds made anew at each draw, and with
 * buttons that take the screen down and put it up again. `otherSession` is that of the next user.
 */
export function Unsteady({ children, params: { otherSession }, ...first }: UnsteadyProps) {
  const [{ apiKey, tokenProvider, user }, setMember] = useState(first);
  const [isShown, setShown] = useState(true);
  const [, redraw] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => redraw((count) => count + 1), 100);
    return () => clearInterval(timer);
  }, []);
  const account = {
    apiKey,
    baseURL: location.origin,
    tokenProvider: () => tokenProvider(),
    user: { ...user },
  };
  return (
    <StrictMode>
      <View style={{ flex: 1 }}>{isShown && children(account)}</View>
      <Button title={isShown ? 'Take down' : 'Put up'} onPress={() => setShown(!isShown)} />
      {otherSession && (
        <Button title="Change account" onPress={async () => setMember(await signIn(otherSession))} />
      )}
    </StrictMode>
  );
}
