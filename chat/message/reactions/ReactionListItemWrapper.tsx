/*
 * Every pill in the reaction lists gets its shape, colours and press feedback here. An outer view
 * carries the solid colour, and the Pressable inside layers its state styles over the base style,
 * later ones winning. Handlers, labels and children pass straight through to the Pressable.
 */
import { Pressable, type PressableProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';

/**
 * `style` is narrowed to a plain value because the function form, which depends on the press, is
 * used up by the pill itself.
 */
export interface ReactionListItemWrapperProps extends Omit<PressableProps, 'style'> {
  selected?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The pill. Its selected and pressed colours are see-through, so it stands on a solid one of its own shape. */
export function ReactionListItemWrapper({
  selected = false,
  style,
  ...pressable
}: ReactionListItemWrapperProps) {
  const styles = useStyles();
  // A selected pill keeps its selected colour while pressed, since `pressedColor` is only
  // considered for an unselected one. The theme's pressed style applies to both, and the caller's
  // `style` comes last and overrides them all.
  return (
    <View style={styles.wrapper}>
      <Pressable
        {...pressable}
        style={({ pressed }) => [
          styles.pill,
          selected ? styles.selected : pressed && styles.pressedColor,
          pressed && styles.pressed,
          style,
        ]}
      />
    </View>
  );
}

const useStyles = createStyles(({ messageItemView: { reactionListItemWrapper: slot }, semantics }) => ({
  wrapper: { backgroundColor: semantics.reactionBg, borderRadius: primitives.radiusMax, ...slot.wrapper },
  pill: {
    alignItems: 'center',
    borderColor: semantics.reactionBorder,
    borderRadius: primitives.radiusMax,
    borderWidth: 1,
    flexDirection: 'row',
    gap: primitives.spacingXxs,
    paddingHorizontal: primitives.spacingXs,
    paddingVertical: primitives.spacingXxs,
    ...slot.container,
    backgroundColor: semantics.reactionBg,
  },
  selected: { backgroundColor: semantics.backgroundUtilitySelected, ...slot.containerSelected },
  pressedColor: { backgroundColor: semantics.backgroundUtilityPressed },
  pressed: slot.containerPressed,
}));
