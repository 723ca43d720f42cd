import { Pressable, StyleSheet, Text } from 'react-native';
import { callManager, useAudioDeviceStatus } from '../../call';
import { showAlert } from '../../platform';
import { TEXTS } from '../texts';
import { C } from '../ui/palette';

const texts = TEXTS.calls.sound;

/** Names the output that the call plays on, and changes it. */
export function SoundButton() {
  const { devices = [], selectedDeviceId } = useAudioDeviceStatus() ?? {};
  const selected = devices.find(({ id }) => id === selectedDeviceId);
  const label = selected && texts.outputs[selected.type];
  const isSpeaker = selected?.type === 'Speaker';
  const hasChoice = devices.length > 1;

  function change() {
    const other = devices.find((device) => device !== selected);
    if (devices.length === 2 && other) return callManager.audioDevices.select(other.id);
    const choices = devices.map(({ id, name, type }) => ({
      text: texts.outputs[type] ?? name,
      onPress: () => callManager.audioDevices.select(id),
    }));
    // Android's alert has room for three buttons, so there a press beside it has to stand for "Cancel".
    showAlert(texts.choose, undefined, [...choices, { text: TEXTS.cancel, style: 'cancel' }], {
      cancelable: true,
    });
  }

  return (
    <Pressable
      role="button"
      aria-label={texts.change(label)}
      disabled={!hasChoice}
      onPress={change}
      style={[styles.pill, isSpeaker && styles.lit, !hasChoice && styles.off]}
    >
      <Text style={[styles.text, isSpeaker && styles.litText]}>{label ?? texts.unknown}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    minWidth: 96,
    minHeight: 44,
    paddingHorizontal: 14,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: C.callButton,
  },
  lit: { backgroundColor: C.cream },
  off: { opacity: 0.5 },
  text: { fontSize: 15, fontWeight: '600', color: C.cream },
  litText: { color: C.maroon },
});
