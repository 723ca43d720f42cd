/*
 * A text field with an optional title, a description, icons at both ends and a row below for help
 * or the outcome of a check. The component tracks focus itself to colour the frame, and passes
 * every prop it does not use on to the native field. An error is shown in the lower row and,
 * separately, announced through a hidden element, so the announcement also works when that row is
 * turned off.
 */
import { type Ref, useState } from 'react';
import { type StyleProp, Text, TextInput, type TextInputProps, View, type ViewStyle } from 'react-native';
import { isRightToLeft } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import type { IconComponent } from '../icons/IconProps';
import { bodyText, smallText, strongText } from '../textStyles';

/**
 * Shared by the icons inside the frame and the one in the row below, so they stay the same size.
 */
const ICON_SIZE = 20;

/**
 * The three texts can be given together; `state` selects which of them is shown.
 */
interface HelperProps {
  errorMessage?: string;
  infoText?: string;
  /** Picks the text and the colour of the row under the field. */
  state?: 'default' | 'error' | 'success' | null;
  successMessage?: string;
}

/**
 * Every prop of the native field is accepted as well. Those not picked out by name below reach it
 * through `field`.
 */
export interface InputProps extends TextInputProps, HelperProps {
  /** The style of the field's frame. */
  containerStyle?: StyleProp<ViewStyle>;
  /**
   * Drawn under the title and also used as the field's accessibility hint, unless the caller
   * passes a hint.
   */
  description?: string;
  /** Whether the row under the field is drawn. */
  helperText?: boolean;
  /** Stands where the text begins: on the right in a right-to-left layout. */
  LeadingIcon?: IconComponent;
  /**
   * Travels with the remaining props to the native field, so the caller can focus or clear it.
   */
  ref?: Ref<TextInput>;
  title?: string;
  TrailingIcon?: IconComponent;
  /**
   * `outline` is what gives the frame a border width. In `ghost` the colours for focus and for a
   * disabled field have no line to show on, unless `containerStyle` adds one.
   */
  variant?: 'outline' | 'ghost';
}

/**
 * Text and icon share one colour. Success has a checkmark; an error uses the same information icon
 * as the neutral state, in the error colour.
 */
function HelperRow({ errorMessage, infoText, state, successMessage }: HelperProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const outcomes = {
    error: { color: semantics.accentError, text: errorMessage },
    success: { color: semantics.accentSuccess, text: successMessage },
  };
  const info = { color: semantics.textTertiary, text: infoText };
  // `default`, null and a missing state all lead to the information text.
  const { color, text } = state === 'error' || state === 'success' ? outcomes[state] : info;

  return (
    <View style={styles.helper}>
      {state === 'success' ? (
        <icons.Checkmark size={ICON_SIZE} stroke={color} />
      ) : (
        <icons.InfoTooltip fill={color} size={ICON_SIZE} />
      )}
      <Text style={[styles.helperText, { color }]}>{text}</Text>
    </View>
  );
}

/**
 * The order of props on the native field matters. Hint, accessibility state and placeholder colour
 * stand before the spread, so a caller can replace them; the label stands after it and falls back
 * to the title. `onBlur` and `onFocus` are taken out beforehand, since the component needs both
 * events and calls the caller's handlers itself.
 */
export function Input({
  containerStyle,
  description,
  editable = true,
  errorMessage,
  helperText = true,
  infoText,
  LeadingIcon,
  onBlur,
  onFocus,
  state,
  style,
  successMessage,
  title,
  TrailingIcon,
  variant = 'outline',
  ...field
}: InputProps) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const [isFocused, setIsFocused] = useState(false);
  const stroke = editable ? semantics.inputTextIcon : semantics.textDisabled;
  const icon = { height: ICON_SIZE, stroke, strokeWidth: 1.5, width: ICON_SIZE };
  // A disabled field keeps its disabled border even while focused. The value may be false, which a
  // style array ignores.
  const border = editable ? isFocused && styles.focused : styles.disabled;

  return (
    <View style={styles.container}>
      {title ? <Text style={styles.title}>{title}</Text> : null}
      {description ? <Text style={styles.description}>{description}</Text> : null}
      <View style={[styles.frame, variant === 'outline' && styles.outline, border, containerStyle]}>
        {LeadingIcon && <LeadingIcon {...icon} />}
        <TextInput
          accessibilityHint={description}
          accessibilityState={{ disabled: !editable, selected: isFocused }}
          editable={editable}
          placeholderTextColor={semantics.inputTextPlaceholder}
          {...field}
          accessibilityLabel={field.accessibilityLabel ?? title}
          onBlur={(event) => {
            // The component's own state is set before the caller's handler runs, so a handler that
            // throws cannot leave the frame looking focused.
            setIsFocused(false);
            onBlur?.(event);
          }}
          onFocus={(event) => {
            setIsFocused(true);
            onFocus?.(event);
          }}
          style={[styles.field, { textAlign: isRightToLeft() ? 'right' : 'left' }, style]}
        />
        {state === 'error' && errorMessage ? (
          <View aria-live="assertive" role="alert" style={styles.announcer}>
            <Text>{errorMessage}</Text>
          </View>
        ) : null}
        {TrailingIcon && <TrailingIcon {...icon} />}
      </View>
      {helperText && <HelperRow {...{ errorMessage, infoText, state, successMessage }} />}
    </View>
  );
}

/**
 * The announcer has no size and is taken out of the row, so it adds no gap between the field and
 * the trailing icon, yet stays in the tree for screen readers. `minWidth: 0` lets the field shrink
 * below a browser's default width for inputs, which leaves room for the icons in a narrow frame.
 */
const useStyles = createStyles(({ semantics }) => ({
  announcer: { height: 0, overflow: 'hidden', position: 'absolute', width: 0 },
  container: { gap: primitives.spacingXs },
  description: { ...smallText, alignSelf: 'flex-start', color: semantics.textTertiary },
  disabled: { borderColor: semantics.borderUtilityDisabled },
  field: {
    ...bodyText,
    color: semantics.inputTextDefault,
    flex: 1,
    minWidth: 0,
    // The frame shows the focus. A browser's own ring ignores its width unless it has a style.
    outlineStyle: 'solid',
    outlineWidth: 0,
    paddingVertical: 0,
  },
  focused: { borderColor: semantics.borderUtilityActive },
  frame: {
    alignItems: 'center',
    borderColor: semantics.borderCoreDefault,
    borderRadius: primitives.radiusLg,
    flexDirection: 'row',
    gap: primitives.spacingXs,
    minHeight: 48,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingSm,
  },
  helper: { alignItems: 'center', flexDirection: 'row', gap: primitives.spacingXs },
  helperText: { ...smallText, flexShrink: 1 },
  outline: { borderWidth: 1 },
  title: { ...strongText, alignSelf: 'flex-start', color: semantics.textPrimary },
}));
