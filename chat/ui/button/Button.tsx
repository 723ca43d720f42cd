import type { ReactNode } from 'react';
import { Pressable, type PressableProps, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { asToggle, isRightToLeft } from '../../../platform';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAccessibilityActivateAction } from '../../root/accessibility/useAccessibilityActivateAction';
import type { TextParameters } from '../../root/i18n/translator';
import { createStyles } from '../../theme/createStyles';
import { components } from '../../theme/tokens/components';
import { primitives } from '../../theme/tokens/primitives';
import type { IconComponent } from '../icons/IconProps';
import { ownColors } from '../ownColors';
import { Reach } from '../Reach';
import { framedText } from '../textStyles';
import { type ButtonSize, buttonPadding, buttonSizes } from './buttonSizes';
import { type ButtonKind, type ButtonStyles, useButtonStyles } from './useButtonStyles';

export interface ButtonProps extends ButtonKind, Omit<PressableProps, 'children' | 'disabled' | 'style'> {
  /** The translation key of the accessibility label; it wins over `accessibilityLabel` while accessibility is on. */
  accessibilityLabelKey?: string;
  accessibilityLabelParams?: TextParameters;
  disabled?: boolean;
  /** A circle with one icon and no label. */
  iconOnly?: boolean;
  /** A text is drawn in the label style, a view unchanged. */
  label?: ReactNode;
  /** Stands left of the label, whichever way the layout runs. */
  LeadingIcon?: IconComponent;
  /** Stands right of the label, whichever way the layout runs. */
  TrailingIcon?: IconComponent;
  /** Given, also as false, it makes the button a toggle. */
  selected?: boolean;
  size?: ButtonSize;
  /** Applied last to the outer box, which by default fills its container's width. */
  style?: StyleProp<ViewStyle>;
}

export function Button({
  accessibilityLabel,
  accessibilityLabelKey,
  accessibilityLabelParams,
  disabled = false,
  iconOnly = false,
  label,
  LeadingIcon,
  onLayout,
  selected,
  size = 'md',
  style,
  TrailingIcon,
  type,
  variant,
  ...pressable
}: ButtonProps) {
  const styles = useStyles();
  const { color, paint } = paintOf(useButtonStyles({ type, variant }), disabled);
  const spokenLabel = useA11yLabel(accessibilityLabelKey, accessibilityLabelParams) ?? accessibilityLabel;
  const activation = useAccessibilityActivateAction({
    onPress: pressable.onPress,
    shouldHandleActivate: !disabled && Boolean(spokenLabel),
  });
  const { height, width } = buttonSizes[size];
  const [First, Last] = iconsInRowOrder({ iconOnly, LeadingIcon, TrailingIcon });
  const { hitSlop } = pressable;
  const iconProps = { ...ICON, stroke: color };

  return (
    <View
      onLayout={onLayout}
      style={[
        styles.box,
        type === 'solid' && ownColors,
        paint,
        { height, width: iconOnly ? width : '100%' },
        style,
      ]}
    >
      <Pressable
        accessible
        aria-label={spokenLabel}
        disabled={disabled}
        role="button"
        style={({ pressed }) => [
          styles.surface,
          !iconOnly && { paddingHorizontal: buttonPadding[size] },
          pressed ? styles.pressed : selected && styles.selected,
        ]}
        {...asToggle(selected)}
        {...activation}
        {...pressable}
      >
        {typeof hitSlop === 'number' && <Reach x={hitSlop} />}
        {First && <First {...iconProps} />}
        {!iconOnly && <Label color={color} label={label} />}
        {Last && <Last {...iconProps} />}
      </Pressable>
    </View>
  );
}

function Label({ color, label }: { color: string; label: ReactNode }) {
  const styles = useStyles();
  if (label === '') return null;
  if (typeof label !== 'string' && typeof label !== 'number') return label;
  return (
    <Text {...framedText} numberOfLines={1} style={[styles.label, { color }]}>
      {label}
    </Text>
  );
}

function iconsInRowOrder({ iconOnly, LeadingIcon, TrailingIcon }: Partial<ButtonProps>) {
  if (iconOnly) return [LeadingIcon ?? TrailingIcon];
  return isRightToLeft() ? [TrailingIcon, LeadingIcon] : [LeadingIcon, TrailingIcon];
}

function paintOf(colors: ButtonStyles, disabled: boolean) {
  return {
    color: disabled ? colors.disabledForegroundColor : colors.foregroundColor,
    paint: {
      backgroundColor: disabled ? colors.disabledBackgroundColor : colors.backgroundColor,
      borderColor: disabled ? colors.disabledBorderColor : colors.borderColor,
      borderWidth: colors.borderColor ? 1 : 0,
    },
  };
}

const ICON = {
  height: components.iconSizeMd,
  strokeWidth: components.iconStrokeDefault,
  width: components.iconSizeMd,
};

const useStyles = createStyles(({ semantics }) => ({
  box: { borderRadius: primitives.radiusMax },
  surface: {
    alignItems: 'center',
    borderRadius: primitives.radiusMax,
    flexDirection: 'row',
    flexGrow: 1,
    gap: primitives.spacingXs,
    justifyContent: 'center',
  },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  selected: { backgroundColor: semantics.backgroundUtilitySelected },
  label: {
    flexShrink: 1,
    fontSize: primitives.typographyFontSizeMd,
    fontWeight: primitives.typographyFontWeightSemiBold,
    lineHeight: primitives.typographyLineHeightNormal,
  },
}));
