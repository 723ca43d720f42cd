/*
 * Draws one row of the slash command list: an icon, the command's name with a capital, and its
 * usage line as it would be typed. The row wraps the icon in a 24-point box, and the icon itself
 * comes from a name lookup, so a command missing there still gets a general one. Whether the
 * command is disabled affects the title's colour here and nothing else in the row.
 */
import { Text, View } from 'react-native';
import type { Command } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import type { IconName } from '../../ui/icons/defaultIcons';
import { centred, square } from '../../ui/shapes';
import { bodyText, strongText } from '../../ui/textStyles';
import { useIsCommandDisabled } from '../composerState';
import { suggestionRow } from '../look';

/** An icon without a tint has colours of its own. */
const ICONS = new Map<string, [icon: IconName, tint?: 'fill' | 'stroke']>([
  ['ban', ['UserDelete', 'stroke']],
  ['flag', ['Flag', 'stroke']],
  ['giphy', ['GiphyIcon']],
  ['imgur', ['Imgur']],
  ['mute', ['Mute', 'fill']],
  ['unban', ['UserAdd', 'stroke']],
  ['unmute', ['Sound', 'stroke']],
]);

export function SuggestionCommandIcon({ name }: Pick<Command, 'name'>) {
  const { textSecondary } = useTheme().theme.semantics;
  const { icons } = useComponentsContext();
  const [icon, tint] = ICONS.get(name) ?? [];
  if (!icon) return <icons.Lightning fill={textSecondary} size={16} />;
  const Icon = icons[icon];
  // The tint names the prop that takes the colour: 'mute' gets `fill`, 'ban' gets `stroke`. For
  // 'giphy' the tint is undefined, and spreading that adds no prop.
  return <Icon size={20} {...(tint && { [tint]: textSecondary })} />;
}

export function AutoCompleteSuggestionCommandIcon({ name }: Pick<Command, 'name'>) {
  return (
    <View style={useStyles().icon}>
      <SuggestionCommandIcon name={name} />
    </View>
  );
}

export function CommandSuggestionItem(command: Command) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const color = useIsCommandDisabled(command) ? semantics.textTertiary : semantics.textPrimary;
  // A command without a name gets no icon and an empty title, instead of failing at `replace`
  // below.
  const { args = '', name = '' } = command;
  return (
    <View style={styles.container}>
      {name ? <AutoCompleteSuggestionCommandIcon name={name} /> : null}
      <Text numberOfLines={1} style={[{ color }, styles.title]} testID="commands-item-title">
        {name.replace(/^[a-z]/, (letter) => letter.toUpperCase())}
      </Text>
      <Text numberOfLines={1} style={styles.args} testID="commands-item-args">
        {`/${name} ${args}`}
      </Text>
    </View>
  );
}

/**
 * Theme overrides are spread last, so they win over the defaults. A colour set for the title also
 * wins over the disabled colour, which comes earlier in that style array.
 */
const useStyles = createStyles(({ messageComposer: { suggestions }, semantics }) => ({
  container: { ...suggestionRow, ...suggestions.command.container },
  icon: { ...centred, ...square(24), ...suggestions.command.iconContainer },
  title: { ...strongText, width: 80, ...suggestions.command.title },
  args: { ...bodyText, color: semantics.textTertiary, flexShrink: 1, ...suggestions.command.args },
}));
