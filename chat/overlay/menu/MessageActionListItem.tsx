import { Pressable, Text, View } from 'react-native';
import { useAccessibilityActivateAction } from '../../root/accessibility/useAccessibilityActivateAction';
import { useLabelForTools } from '../../root/accessibility/useLabelForTools';
import type { MessageActionItem } from '../../root/contexts/messageActionTypes';
import { closeOverlay, scheduleActionOnClose } from '../../root/overlay/overlayStore';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { bodyText } from '../../ui/textStyles';

export interface MessageActionListItemProps extends MessageActionItem {
  /** The entry's place in its group, and the group's size: for replacements. */
  index: number;
  length: number;
}

export function MessageActionListItem({
  action,
  actionType,
  icon,
  title,
  titleStyle,
}: MessageActionListItemProps) {
  const styles = useStyles();
  const label = useLabelForTools(`${actionType} action list item`);
  const onPress = () => {
    closeOverlay();
    scheduleActionOnClose(action);
  };
  const activation = useAccessibilityActivateAction({ onPress, shouldHandleActivate: true });

  return (
    <Pressable
      {...activation}
      accessible
      aria-label={label}
      onPress={onPress}
      role="menuitem"
      style={({ pressed }) => [styles.entry, pressed && styles.pressed]}
      testID={`message-action-${actionType}`}
    >
      <View style={styles.row}>
        <View style={styles.icon}>{icon}</View>
        <Text style={[styles.title, titleStyle, styles.themedTitle]}>{title}</Text>
      </View>
    </Pressable>
  );
}

const useStyles = createStyles(({ messageMenu: { actionListItem }, semantics }) => ({
  // The last one deletes, so a finger must not meet its neighbour.
  entry: { borderRadius: primitives.radiusLg, justifyContent: 'center', minHeight: 44 },
  icon: actionListItem.icon,
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    padding: primitives.spacingXs,
    ...actionListItem.container,
  },
  themedTitle: actionListItem.title,
  title: {
    ...bodyText,
    color: semantics.textPrimary,
    flexShrink: 1,
    fontWeight: primitives.typographyFontWeightMedium,
    paddingStart: primitives.spacingXs,
  },
}));
