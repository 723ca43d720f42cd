import { StyleSheet, Text, View } from 'react-native';
import { SendMessageDisallowedIndicator, useChannelContext, useTheme } from '../../../chat';
import { TEXTS } from '../../texts';
import { s } from '../../ui/styles';
import { useLostPerson } from '../directChat';

/** Stands in the place of the text box while nobody can write here. */
export function WhyNotWrite() {
  const lost = useLostPerson(useChannelContext().channel);
  const { backgroundCoreElevation1, borderCoreDefault, textSecondary } = useTheme().theme.semantics;
  if (!lost) return <SendMessageDisallowedIndicator />;
  const colors = { backgroundColor: backgroundCoreElevation1, borderColor: borderCoreDefault };
  return (
    <View style={[styles.bar, colors]}>
      <Text style={[s.p, s.centredText, { color: textSecondary }]}>
        {TEXTS.chat.whyLost(lost.name || TEXTS.someone)}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { borderTopWidth: 1, paddingHorizontal: 24, paddingVertical: 16 },
});
