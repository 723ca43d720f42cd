/*
 * Draws one option of a new poll: a handle to drag it by, a text field, a remove button and, if
 * need be, an error line. The row is positioned absolutely, so its surroundings cannot adapt to
 * its height by themselves. It therefore reports that height through `onOptionLayout`, both from
 * the ordinary layout event and from a delayed measurement, and takes its place from the style
 * that useOptionDrag returns. Typing and removing are passed on as callbacks, as the row does not
 * touch the poll itself.
 */
import { useEffect, useRef } from 'react';
import { Pressable, Text, TextInput, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { POLL_COMPOSER_VALIDATION_CODE, type PollOptionError } from '../../../clients/chat';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { bodyText, smallText } from '../../ui/textStyles';
import { row, startAligned, textField } from '../look';
import { type OptionDragProps, useOptionDrag } from './useOptionDrag';

const ICON = { height: 20, width: 20 };

/**
 * Text changes name the option by its index, while heights and removals name it by its id. The
 * index must therefore be the option's current position in the poll, or text would be written to
 * another option.
 */
export interface CreatePollOptionProps extends OptionDragProps {
  error?: PollOptionError;
  handleBlur: () => void;
  handleChangeText: (text: string, index: number) => void;
  onOptionLayout: (optionId: string, height: number) => void;
  onRemoveOption: (optionId: string) => void;
  optionsCount: number;
}

/** Measures the row two frames after it was asked to: a layout transition may have swallowed the toolkit's report. */
function useLateMeasuring({ error, onOptionLayout, optionId, optionsCount }: CreatePollOptionProps) {
  const view = useRef<View>(null);
  // Merges requests that come close together. A new error changes `error` and also lays out the
  // error line; both ask for a measurement, and while one is pending the other is dropped.
  const isPending = useRef(false);
  const measureSoon = useStableCallback(() => {
    if (isPending.current) return;
    isPending.current = true;
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        // Cleared before measuring, so a request made from here on starts a round of its own.
        isPending.current = false;
        // The ref is null if the row was removed during the two frames; then no height is reported
        // for it.
        view.current?.measure((_x, _y, _width, height) => onOptionLayout(optionId, height));
      }),
    );
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: either may have changed the row's height
  useEffect(measureSoon, [error, optionsCount]);
  return { measureSoon, view };
}

/**
 * `onLayout` fires when the line appears and again when its height changes, for example when a
 * longer message wraps. The caller uses it to have the whole row measured again.
 */
function ErrorLine({ error: { code, message }, onLayout }: { error: PollOptionError; onLayout: () => void }) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const { accentError } = useTheme().theme.semantics;
  // Only these two codes have translated texts here. For any other code the lookup gives undefined
  // and the error's own message is shown.
  const texts: Record<string, string> = {
    [POLL_COMPOSER_VALIDATION_CODE.optionDuplicate]: t(
      'poll.createPoll.options.duplicate.error',
      'Option already exists',
    ),
    [POLL_COMPOSER_VALIDATION_CODE.optionEmpty]: t('poll.createPoll.options.empty.error', 'Option is empty'),
  };
  return (
    <View onLayout={onLayout} role="alert" style={styles.errorLine}>
      <icons.InfoTooltip {...ICON} fill={accentError} />
      <Text style={styles.errorText}>{texts[code] ?? message}</Text>
    </View>
  );
}

/** One option of a new poll. Its field keeps what was typed, wherever the row is dragged. */
export function CreatePollOption(props: CreatePollOptionProps) {
  const { error, handleBlur, handleChangeText, index, onOptionLayout, onRemoveOption, optionId } = props;
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { icons } = useComponentsContext();
  const { inputTextIcon, inputTextPlaceholder } = useTheme().theme.semantics;
  // Goes to the inner content and not to the outer view, whose place is governed by `placement`.
  const { layout } = useAnimationsContext().transitions.pollComposerOption;
  const removeLabel = useA11yLabel('poll.createPoll.options.remove.accessibilityLabel');
  // The gesture is attached to the handle alone, so touches in the text field still set the cursor
  // and select text. `placement` stands last in the outer view's styles and thus wins over the
  // wrapper and the theme.
  const { pan, placement } = useOptionDrag(props);
  const { measureSoon, view } = useLateMeasuring(props);

  // The field is given no value, so it must stay mounted to keep its text. `collapsable={false}`
  // stops Android from flattening the handle's view away, as the gesture needs a native view to
  // attach to. The label counts from one: index 0 is announced as option 1.
  return (
    <Animated.View
      onLayout={({ nativeEvent }) => onOptionLayout(optionId, nativeEvent.layout.height)}
      ref={view}
      style={[styles.wrapper, placement]}
      testID="create-poll-option"
    >
      <Animated.View layout={layout} style={styles.content}>
        <GestureDetector gesture={pan}>
          <View collapsable={false} style={styles.reach} testID="create-poll-option-handle">
            <icons.DotGrid {...ICON} stroke={inputTextIcon} />
          </View>
        </GestureDetector>
        <TextInput
          aria-label={t('poll.results.optionNumber.text', 'Option {{count}}', { count: index + 1 })}
          onBlur={handleBlur}
          onChangeText={(text) => handleChangeText(text, index)}
          placeholder={t('poll.createPoll.options.placeholder', 'Add an option')}
          placeholderTextColor={inputTextPlaceholder}
          style={styles.input}
          testID="create-poll-option-input"
        />
        <Pressable
          aria-label={removeLabel}
          onPress={() => onRemoveOption(optionId)}
          role="button"
          style={styles.reach}
          testID="create-poll-option-remove"
        >
          <icons.CircleMinus {...ICON} stroke={inputTextIcon} />
        </Pressable>
      </Animated.View>
      {error && <ErrorLine error={error} onLayout={measureSoon} />}
    </Animated.View>
  );
}

/**
 * `line` is shared by the content and the error line, so both begin at the same inset and the
 * error's icon stands beneath the handle. The absolute position takes the row out of the normal
 * flow, which is why its height has to be reported.
 */
const useStyles = createStyles(({ poll: { createContent }, semantics }) => {
  const slots = createContent.pollOptions.optionStyle;
  const line = { ...row, gap: primitives.spacingXs, paddingHorizontal: primitives.spacingMd };
  return {
    wrapper: {
      backgroundColor: semantics.backgroundCoreElevation1,
      borderColor: semantics.borderCoreDefault,
      borderRadius: primitives.radiusLg,
      borderWidth: 1,
      position: 'absolute',
      width: '100%',
      ...slots.wrapper,
    },
    content: { ...line, paddingVertical: primitives.spacingSm, ...slots.content },
    // Room for a finger around the icon, which takes none from the row.
    reach: { margin: -primitives.spacingSm, padding: primitives.spacingSm },
    input: {
      ...bodyText,
      ...textField(),
      color: semantics.inputTextDefault,
      flex: 1,
      minWidth: 0,
      padding: 0,
      ...slots.input,
    },
    errorLine: { ...line, paddingBottom: primitives.spacingSm, ...slots.validationErrorContainer },
    errorText: {
      ...smallText,
      ...startAligned(),
      color: semantics.accentError,
      flex: 1,
      ...slots.validationErrorText,
    },
  };
});
