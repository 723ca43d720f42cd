import { useState } from 'react';
import { Text, View } from 'react-native';
import { useCallStateHooks } from '../../call';
import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { s } from '../ui/styles';
import { notices } from './notices';

/** Says what to do about a microphone or camera that failed. Not an alert: the call goes on beside it. */
export function DeviceNotice() {
  const { useDeviceErrors } = useCallStateHooks();
  const errors = useDeviceErrors();
  const [closed, setClosed] = useState<Error[]>([]);
  const sentences = new Set(errors.filter((error) => !closed.includes(error)).map(({ message }) => message));
  if (sentences.size === 0) return null;
  return (
    <View style={notices.card}>
      <Text role="alert" aria-live="assertive" style={[s.p, s.fill, notices.text]}>
        {[...sentences].join('\n')}
      </Text>
      <Button kind="plain" label={TEXTS.calls.closeNotice} onPress={() => setClosed(errors)} />
    </View>
  );
}
