/*
 * Draws the rows and the card that the channel details screens are built from. A row has an icon,
 * a label on one line and an optional trailing element, and it becomes a button only when it gets
 * a press handler. The same content and row style serve both forms, so a row keeps its layout
 * whether or not it can be pressed.
 */
import type { PropsWithChildren, ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import type { IconComponent } from '../../ui/icons/IconProps';
import { centred, square } from '../../ui/shapes';
import { bodyText } from '../../ui/textStyles';
import { card, directed, ICON_SIZE, pressedRow, ROW_HEIGHT, row } from '../look';

export interface ChannelDetailsActionItemProps {
  destructive?: boolean;
  Icon: IconComponent;
  label: string;
  /** Without it the row is no button. */
  onPress?: () => void;
  testID?: string;
  trailing?: ReactNode;
}

/** A row of a card or a sheet. */
export function ChannelDetailsActionItem({
  destructive = false,
  Icon,
  label,
  onPress,
  testID,
  trailing,
}: ChannelDetailsActionItemProps) {
  const styles = useStyles();
  const { accentError, textPrimary } = useTheme().theme.semantics;
  // One colour for icon and label. In the label's style it comes first, so a colour in the theme's
  // `label` overrides it for the text but not for the icon, and `destructiveLabel` comes after
  // both.
  const color = destructive ? accentError : textPrimary;
  const content = (
    <View style={styles.content}>
      <View style={styles.icon}>
        <Icon {...square(ICON_SIZE)} stroke={color} />
      </View>
      <Text numberOfLines={1} style={[{ color }, styles.label, destructive && styles.destructiveLabel]}>
        {label}
      </Text>
      {trailing ? <View style={styles.trailing}>{trailing}</View> : null}
    </View>
  );

  // A plain view has neither the button role nor the pressed style, so a screen reader does not
  // announce an action that is not there.
  if (!onPress) {
    return (
      <View style={styles.row} testID={testID}>
        {content}
      </View>
    );
  }
  // The handler is called without the press event, so a function with optional parameters can be
  // passed as `onPress` and will not mistake the event for an argument.
  return (
    <Pressable
      aria-label={label}
      onPress={() => onPress()}
      role="button"
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      testID={testID}
    >
      {content}
    </Pressable>
  );
}

export function ActionCard({ children }: PropsWithChildren) {
  return <View style={useStyles().card}>{children}</View>;
}

/**
 * Wherever a theme part is spread into a style it stands last, so it overrides the defaults before
 * it. `row` and `pressed` take no part of `actionItem`: its `container` reaches only the content
 * inside the row.
 */
const useStyles = createStyles((theme) => {
  const { actionItem, sectionCard } = theme.channelDetails;
  return {
    card: {
      ...card(theme),
      paddingHorizontal: primitives.spacingXxs,
      paddingVertical: primitives.spacingXs,
      ...sectionCard,
    },
    row: { ...row, minHeight: ROW_HEIGHT, paddingHorizontal: primitives.spacingXxs },
    pressed: pressedRow(theme),
    content: {
      ...row,
      flex: 1,
      gap: primitives.spacingSm,
      minHeight: ROW_HEIGHT,
      paddingHorizontal: primitives.spacingSm,
      paddingVertical: primitives.spacingXs,
      ...actionItem.container,
    },
    icon: { ...centred, ...square(ICON_SIZE), ...actionItem.iconWrapper },
    label: { ...bodyText, ...directed(), flex: 1, ...actionItem.label },
    destructiveLabel: actionItem.destructiveLabel,
    trailing: { ...row, justifyContent: 'flex-end' },
  };
});
