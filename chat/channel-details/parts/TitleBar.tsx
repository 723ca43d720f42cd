import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';
import { directed, row } from '../look';

interface TitleBarProps {
  end?: ReactNode;
  start?: ReactNode;
  style?: StyleProp<ViewStyle>;
  title: string;
  titleStyle?: StyleProp<TextStyle>;
}

/** A title that stays in the middle, whatever stands at its sides. */
export function TitleBar({ end, start, style, title, titleStyle }: TitleBarProps) {
  const styles = useStyles();
  return (
    <View style={[styles.bar, style]}>
      <View style={styles.start}>{start}</View>
      <View style={styles.centre}>
        <Text numberOfLines={1} role="heading" style={[styles.title, titleStyle]}>
          {title}
        </Text>
      </View>
      <View style={styles.end}>{end}</View>
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  bar: { ...row, gap: primitives.spacingSm, justifyContent: 'space-between', padding: primitives.spacingSm },
  start: { alignItems: 'flex-start', flex: 1 },
  // As high as a button, so that the bar keeps its height when the last one goes.
  centre: { alignItems: 'center', flex: 2, justifyContent: 'center', minHeight: 40 },
  end: { alignItems: 'flex-end', flex: 1 },
  title: { ...strongText, ...directed(), color: semantics.textPrimary },
}));
