/*
 * Wraps the shared `Input` as a rounded search field with a magnifier before the text and, while
 * there is text, a clear button after it. Typing and clearing run through one handler, which first
 * notes whether text is present and then tells the caller. The text itself stays with the field or
 * the caller's `value`; only its presence is state here.
 */
import { useCallback, useRef, useState } from 'react';
import { Pressable, StyleSheet, type TextInput, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStableCallback } from '../../root/useStableCallback';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Input, type InputProps } from './Input';

/**
 * How far a press reaches beyond the icon: 14 points of padding and the remaining 16 as `hitSlop`.
 */
const CLEAR_REACH = 30;
// A browser knows no `hitSlop`, so the inner part of the reach is the button's own padding.
const CLEAR_PADDING = 14;

export type SearchInputProps = Omit<InputProps, 'ref'>;

function SearchIcon() {
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return <icons.Search size={20} stroke={semantics.textSecondary} />;
}

function ClearButton({ onPress }: { onPress: () => void }) {
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  return (
    <Pressable
      accessibilityLabel={t('uiComponents.searchInput.clear.accessibilityLabel', 'Clear search')}
      hitSlop={CLEAR_REACH - CLEAR_PADDING}
      onPress={onPress}
      role="button"
      style={styles.clear}
      testID="clear-search"
    >
      <icons.XCircle pathFill={semantics.inputTextIcon} size={15} />
    </Pressable>
  );
}

export function SearchInput({ onChangeText, ...props }: SearchInputProps) {
  const { t } = useTranslationContext();
  const field = useRef<TextInput>(null);
  const [hasText, setHasText] = useState(!!(props.value || props.defaultValue));

  const change = useStableCallback((text: string) => {
    setHasText(text !== '');
    onChangeText?.(text);
  });
  // `Input` gets this as a component type, so a new function on each render would mount the button
  // afresh.
  const Clear = useCallback(() => {
    const clear = () => {
      // Emptied through the ref, so the empty text is reported by hand to `hasText` and the
      // caller.
      field.current?.clear();
      change('');
    };
    return <ClearButton onPress={clear} />;
  }, [change]);

  const own: SearchInputProps = {
    autoCapitalize: 'words',
    autoCorrect: false,
    containerStyle: styles.frame,
    helperText: false,
    LeadingIcon: SearchIcon,
    placeholder: t('uiComponents.searchInput.placeholder', 'Search'),
    TrailingIcon: hasText ? Clear : undefined,
    testID: 'search-input',
  };

  // `onChangeText` and `ref` follow the spread so that no merged prop can replace them.
  return (
    <View style={styles.container}>
      <Input {...withInputs(own, props)} onChangeText={change} ref={field} />
    </View>
  );
}

SearchInput.displayName = 'SearchInput{searchInput}';

/**
 * The negative margin takes back the padding, which therefore enlarges the press area without
 * widening the field's layout.
 */
const styles = StyleSheet.create({
  clear: { margin: -CLEAR_PADDING, padding: CLEAR_PADDING },
  container: { padding: primitives.spacingMd },
  frame: { borderRadius: primitives.radiusMax },
});
