import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useCallStateHooks } from '../../call';
import { TEXTS } from '../texts';
import { Button } from '../ui/Button';
import { C } from '../ui/palette';
import { s } from '../ui/styles';

/** Says what to do about a microphone or camera that failed. Not an alert: the call goes on beside it. */
export function DeviceNotice() {
  const { useDeviceErrors } = useCallStateHooks();
  const errors = useDeviceErrors();
  const [closed, setClosed] = useState<Error[]>([]);
  const sentences = new Set(errors.filter((error) => !closed.includes(error)).map(({ message }) => message));
  if (sentences.size === 0) return null;
  return (
    <View style={styles.notice}>
      <Text role="alert" aria-live="assertive" style={[s.p, s.fill, styles.text]}>
        {[...sentences].join('\n')}
      </Text>
      <Button kind="plain" label={TEXTS.calls.closeNotice} onPress={() => setClosed(errors)} />
    </View>
  );
}

const styles = StyleSheet.create({
  notice: {
    position: 'absolute',
    top: 12,
    alignSelf: 'center',
    width: '94%',
    maxWidth: 480,
    flexDirection: 'row',
    alignItems: 'center',
    paddingStart: 16,
    paddingVertical: 10,
    borderRadius: 14,
    backgroundColor: C.cream,
  },
  text: { color: C.ink },
});
