import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useCallStateHooks } from '../../call';
import { TEXTS } from '../texts';
import { C } from '../ui/palette';
import { s } from '../ui/styles';
import { notices } from './notices';

/** Says whose line is dead while the last picture stands still. */
export function LineNotice() {
  const { useIsCutOff, useLostParticipants } = useCallStateHooks();
  const isCutOff = useIsCutOff();
  const names = useLostParticipants().map(({ name }) => name || TEXTS.someone);
  if (!isCutOff && names.length === 0) return null;
  return (
    <View style={[notices.card, styles.card]}>
      <ActivityIndicator color={C.maroon} />
      <Text role="status" aria-live="polite" style={[s.p, styles.text, notices.text]}>
        {isCutOff ? TEXTS.calls.cutOff : TEXTS.calls.lost(names)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { alignSelf: 'center', paddingEnd: 16 },
  text: { flexShrink: 1 },
});
