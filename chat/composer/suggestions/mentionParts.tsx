/*
 * Building blocks for mention rows: a frame with a leading slot and a column, a round icon chip, a
 * title with optional subtitle, and a name whose matching parts stand out. The frame knows nothing
 * of what it holds, so callers combine it with either kind of content. The blocks keep no state of
 * their own; looks come from one style sheet, where the theme's mention overrides are spread last.
 */
import type { PropsWithChildren, ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View } from 'react-native';
import type { UserSuggestion } from '../../../clients/chat';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import type { IconComponent } from '../../ui/icons/IconProps';
import { round, square } from '../../ui/shapes';
import { bodyText, finePrint } from '../../ui/textStyles';
import { suggestionRow } from '../look';

/** The frame that all mention rows share. */
export function MentionItem({
  children,
  leading,
  testID,
}: PropsWithChildren<{ leading: ReactNode; testID?: string }>) {
  const styles = useStyles();
  return (
    <View style={styles.container} testID={testID}>
      {leading}
      <View style={styles.column}>{children}</View>
    </View>
  );
}

export function EnhancedMentionIcon({
  color,
  Icon,
  size = 32,
}: {
  color?: string;
  Icon: IconComponent;
  size?: number;
}) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  // The icon is half the chip, 16 in the default 32. It follows the `size` prop alone: a theme
  // that sets another width through the chip style, which comes after the square, leaves the icon
  // as it was.
  return (
    <View style={[square(size), styles.chip]}>
      <Icon pathFill={color ?? semantics.textPrimary} size={size / 2} />
    </View>
  );
}

export function EnhancedMentionContent({
  subtitle,
  testID,
  title,
}: {
  subtitle?: string;
  testID?: string;
  title: string;
}) {
  const styles = useStyles();
  return (
    <View style={styles.content}>
      <Text numberOfLines={1} style={styles.title} testID={testID}>
        {title}
      </Text>
      {subtitle ? (
        <Text numberOfLines={1} style={styles.subtitle}>
          {subtitle}
        </Text>
      ) : null}
    </View>
  );
}

export interface TokenizedSuggestionPartsProps extends Pick<UserSuggestion, 'tokenizedDisplayName'> {
  /** Shown when the name is not cut into parts. */
  fallback?: string;
  /** The look of the part that was typed. */
  matchStyle?: StyleProp<TextStyle>;
  style?: StyleProp<TextStyle>;
  testID?: string;
}

/**
 * Draws a name from its parts and gives `matchStyle` to those equal to the token, ignoring case.
 * With parts "An" and "na" and the token "an", "An" is marked and "na" stays plain. A part that
 * merely contains the token is not marked, so the name must arrive already cut at the match.
 */
export function TokenizedSuggestionParts({
  fallback,
  matchStyle,
  tokenizedDisplayName,
  ...text
}: TokenizedSuggestionPartsProps) {
  const { parts = [], token = '' } = tokenizedDisplayName ?? {};
  // With neither parts nor a fallback there is no empty text element left in the row.
  if (!parts.length && !fallback) return null;
  // The check for a token keeps an empty one from matching empty parts. Parts can repeat within a
  // name, so the key is the position and not the text.
  const draw = (part: string, place: number) =>
    token && part.toLowerCase() === token.toLowerCase() ? (
      <Text key={place} style={matchStyle}>
        {part}
      </Text>
    ) : (
      part
    );
  // `text` carries the style and test ID, and comes after `numberOfLines`. The parts are nested in
  // one Text so that they flow and are cut off as a single line.
  return (
    <Text numberOfLines={1} {...text}>
      {parts.length ? parts.map(draw) : fallback}
    </Text>
  );
}

const useStyles = createStyles(
  ({
    messageComposer: {
      suggestions: { mention },
    },
    semantics,
  }) => ({
    container: { ...suggestionRow, gap: primitives.spacingSm, minHeight: 48, ...mention.container },
    // A stretched name would align by its own script, far from its picture.
    column: { alignItems: 'flex-start', flex: 1, justifyContent: 'space-evenly', ...mention.column },
    chip: {
      ...round,
      borderColor: semantics.borderCoreDefault,
      borderWidth: 1,
      ...mention.enhancedMentionIcon,
    },
    content: { alignItems: 'flex-start', maxWidth: '100%', ...mention.enhancedMentionContainer },
    title: { ...bodyText, color: semantics.textPrimary, ...mention.enhancedMentionTitle },
    subtitle: { ...finePrint, color: semantics.textSecondary, ...mention.enhancedMentionSubtitle },
  }),
);
