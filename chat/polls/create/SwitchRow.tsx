/*
 * Lays out one setting as a title over its description, with a switch at the far end. It keeps no
 * state: the switch shows the caller's `value` and reports a change through `onValueChange`, and
 * the row changes only once the caller passes a new value.
 */
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import type { ChatTheme } from '../../theme/defaultTheme';
import { primitives } from '../../theme/tokens/primitives';
import { ThemedSwitch } from '../../ui/inputs/ThemedSwitch';
import { smallText, strongText } from '../../ui/textStyles';
import { spreadRow, startAligned } from '../look';

export interface SwitchRowProps {
  description: string;
  onValueChange: (isOn: boolean) => void;
  /** The theme's slots for this setting. */
  slots: Omit<ChatTheme['poll']['createContent']['addComment'], 'wrapper'>;
  /**
   * Goes on the outer row, after the row's own style, and so can override it.
   */
  style?: StyleProp<ViewStyle>;
  testID: string;
  title: string;
  value: boolean;
}

/** One setting of a poll: what it is called, what it does, and its switch. */
export function SwitchRow({ description, slots, style, title, ...control }: SwitchRowProps) {
  // `control` is whatever the signature does not pick out, here `onValueChange`, `testID` and
  // `value`. A prop added to the interface but not picked out there would land on the switch.
  const styles = useStyles();
  return (
    <View style={[styles.row, style]}>
      <View style={[styles.texts, slots.optionCardContent]}>
        <Text style={[styles.title, slots.title]}>{title}</Text>
        <Text style={[styles.description, slots.description]}>{description}</Text>
      </View>
      <ThemedSwitch {...control} aria-label={title} style={[styles.switch, slots.optionCardSwitch]} />
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  row: spreadRow,
  texts: { flex: 1, gap: primitives.spacingXxs },
  title: { ...strongText, ...startAligned(), color: semantics.textPrimary },
  description: { ...smallText, ...startAligned(), color: semantics.textTertiary },
  switch: { height: 28, width: 64 },
}));
