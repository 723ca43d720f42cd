import type { PropsWithChildren } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { createStyles, primitives } from '../chat';

/** A page that scrolls through named states. A page that is one whole screen does without it. */
export function States({ children }: PropsWithChildren) {
  const styles = useStyles();
  return <ScrollView contentContainerStyle={styles.states}>{children}</ScrollView>;
}

interface StateProps extends PropsWithChildren {
  name: string;
  /** Gives the piece the screen's whole width, as rows and bars have in the app. */
  edgeToEdge?: boolean;
  /** Room for a piece that fills whatever it is given. */
  height?: number;
  /** Lays the pieces side by side, in as many lines as they need. */
  row?: boolean;
}

export function State({ children, edgeToEdge, height, name, row }: StateProps) {
  const styles = useStyles();
  return (
    <View style={styles.state}>
      <Text role="heading" style={styles.name}>
        {name}
      </Text>
      <View style={[!edgeToEdge && styles.inset, row && styles.row, { height }]}>{children}</View>
    </View>
  );
}

/** A small piece with a word under it. */
export function Captioned({
  caption,
  children,
  width,
}: PropsWithChildren<{ caption: string; width?: number }>) {
  const styles = useStyles();
  return (
    <View style={[styles.captioned, { width }]}>
      {children}
      <Text numberOfLines={1} style={styles.caption}>
        {caption}
      </Text>
    </View>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  states: { gap: primitives.spacingXl, paddingVertical: primitives.spacingMd },
  state: { gap: primitives.spacingXs },
  name: {
    alignSelf: 'flex-start',
    color: semantics.textTertiary,
    fontSize: primitives.typographyFontSizeXs,
    fontWeight: primitives.typographyFontWeightSemiBold,
    paddingHorizontal: primitives.spacingMd,
  },
  inset: { gap: primitives.spacingSm, paddingHorizontal: primitives.spacingMd },
  row: { alignItems: 'center', flexDirection: 'row', flexWrap: 'wrap' },
  captioned: { alignItems: 'center', gap: primitives.spacingXxs },
  caption: { color: semantics.textTertiary, fontSize: primitives.typographyFontSizeXxs },
}));
