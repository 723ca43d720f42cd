/*
 * Draws one reaction as an outlined button: its icon and, where a count is given, that count
 * beside it. It keeps no selection of its own; the caller says whether it is selected, and a press
 * hands back the reaction's type. Without a count the button shrinks to a bare icon with no
 * border.
 */
import { useCallback } from 'react';
import { View } from 'react-native';
import type { SupportedReaction } from '../../root/contexts/MessagesContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { Button } from '../../ui/button/Button';
import type { ButtonSize } from '../../ui/button/buttonSizes';
import { centred } from '../../ui/shapes';

export interface ReactionButtonProps extends Pick<SupportedReaction, 'Icon' | 'type'> {
  /**
   * Ready-made text. Undefined or an empty string gives the icon-only form, while '0' is a
   * non-empty string and still shows.
   */
  count?: string;
  /** By default the theme's size for the picker. */
  iconSize?: number;
  onPress?: (type: string) => void;
  selected: boolean;
  size?: ButtonSize;
}

export function ReactionButton({
  count,
  Icon,
  iconSize,
  onPress,
  selected,
  size,
  type,
}: ReactionButtonProps) {
  const styles = useStyles();
  const { reactionIconSize } = useTheme().theme.messageMenu.reactionPicker;
  const side = iconSize ?? reactionIconSize;
  // A new function on each render would count as a new component type to React, which would then
  // remount the icon.
  const LeadingIcon = useCallback(() => <Icon size={side} />, [Icon, side]);

  return (
    <View style={styles.centred}>
      <Button
        iconOnly={!count}
        LeadingIcon={LeadingIcon}
        label={count}
        onPress={() => onPress?.(type)}
        selected={selected}
        size={size}
        style={[styles.button, !count && styles.bare]}
        testID={`reaction-button-${type}`}
        type="outline"
        variant="secondary"
      />
    </View>
  );
}

const useStyles = createStyles(({ messageMenu }) => ({
  bare: { borderWidth: 0 },
  button: messageMenu.reactionPicker.buttonContainer,
  centred,
}));
