/*
 * Shows a modal card with a title, one text field and buttons to send or cancel. The typed text
 * lives in this component's state until `send` passes it to `onSubmit` and then asks the owner to
 * close. Both the keyboard's submit key and the Send button lead to `send`, while Cancel and the
 * system's request to close go straight to `closeDialog`. Whether the card shows is up to the
 * owner, through `visible`.
 */
import { useRef, useState } from 'react';
import { KeyboardAvoidingView, Text, TextInput, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, { css } from 'react-native-reanimated';
import { isRightToLeft, Modal } from '../../../platform';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { DIALOG_BACKDROP_COLOR } from '../../theme/tokens/fixedColors';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../../ui/button/Button';
import { bodyText } from '../../ui/textStyles';
import { textField } from '../look';
import { keepsEvents } from './keepsEvents';

export interface PollInputDialogProps {
  /**
   * Has to make the owner set `visible` to false or unmount the dialog, which cannot hide itself.
   * It is called after sending as well as on cancelling.
   */
  closeDialog: () => void;
  /** Read once, when the dialog mounts. */
  initialValue?: string;
  /** Gets the text as it was typed. The dialog closes without waiting for it. */
  onSubmit: (text: string) => void;
  placeholder?: string;
  /**
   * Serves as the heading and also as the accessible name of both the modal and the field.
   */
  title: string;
  visible: boolean;
}

/** A small card that asks for one line of text. */
export function PollInputDialog(props: PollInputDialogProps) {
  const { closeDialog, initialValue = '', onSubmit, placeholder, title, visible } = props;
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { semantics } = useTheme().theme;
  const { layout } = useAnimationsContext().transitions.pollComposer;
  // This state sits outside the modal's content, so hiding the dialog through `visible` keeps the
  // text. A fresh start from `initialValue` takes a new mount, for example by rendering the dialog
  // only while it is open or by changing its key.
  const [text, setText] = useState(initialValue);

  // Lets `onShow` ask for the focus a second time, after `autoFocus` has done so at mounting.
  const field = useRef<TextInput>(null);
  // Android opens no keyboard for a field that takes the focus before its window shows.
  const focusAgain = () => field.current?.focus();

  // Hands the text over before closing, so if `onSubmit` throws, `closeDialog` is not reached and
  // the dialog stays open with its text.
  function send() {
    // The Send button is disabled for an empty text, but the keyboard's submit key is not, so the
    // check is needed here too. Only a text of no length is refused: a single space passes and
    // arrives untrimmed.
    if (!text) return;
    onSubmit(text);
    closeDialog();
  }

  // The modal has a gesture root of its own because on Android its content lies outside the native
  // view tree of the screen that drew it, where that screen's root does not reach. The keyboard
  // view gives up height as the keyboard rises, which keeps the card centred in what remains.
  return (
    <Modal
      animationType="fade"
      aria-label={title}
      onRequestClose={closeDialog}
      onShow={focusAgain}
      transparent
      visible={visible}
    >
      <GestureHandlerRootView {...keepsEvents} style={styles.fill}>
        <KeyboardAvoidingView behavior="height" style={styles.backdrop}>
          <Animated.View layout={layout} style={[styles.card, animations.zoomIn]}>
            <View style={styles.field}>
              <Text style={styles.title}>{title}</Text>
              <TextInput
                aria-label={title}
                autoFocus
                onChangeText={setText}
                onSubmitEditing={send}
                placeholder={placeholder}
                placeholderTextColor={semantics.inputTextPlaceholder}
                ref={field}
                style={styles.input}
                testID="poll-input-dialog-field"
                value={text}
              />
            </View>
            <View style={styles.buttons}>
              <Button
                disabled={!text}
                label={t('poll.inputDialog.send.label', 'Send')}
                onPress={send}
                size="lg"
                style={styles.button}
                testID="poll-input-dialog-send"
                type="solid"
                variant="primary"
              />
              <Button
                label={t('common.cancel.label', 'Cancel')}
                onPress={closeDialog}
                size="lg"
                style={styles.button}
                testID="poll-input-dialog-cancel"
                type="outline"
                variant="secondary"
              />
            </View>
          </Animated.View>
        </KeyboardAvoidingView>
      </GestureHandlerRootView>
    </Modal>
  );
}

// Not an entering animation: a browser hides the view until that begins, and a hidden field takes no focus.
const animations = css.create({
  zoomIn: {
    animationDuration: 200,
    animationName: css.keyframes({ from: { transform: [{ scale: 0 }] }, to: { transform: [{ scale: 1 }] } }),
  },
});

/**
 * The theme's `inputDialog` styles come last in each entry and so override the defaults, including
 * the card's fixed width of 304; `button` has no default at all.
 */
const useStyles = createStyles(({ poll: { inputDialog }, semantics }) => ({
  fill: { flex: 1 },
  backdrop: {
    alignItems: 'center',
    backgroundColor: DIALOG_BACKDROP_COLOR,
    flex: 1,
    justifyContent: 'center',
    ...inputDialog.transparentContainer,
  },
  card: {
    backgroundColor: semantics.backgroundCoreElevation1,
    borderRadius: primitives.radiusXl,
    gap: primitives.spacingXl,
    padding: primitives.spacingXl,
    width: 304,
    ...inputDialog.container,
  },
  field: { gap: primitives.spacingXs },
  title: {
    ...bodyText,
    color: semantics.textPrimary,
    fontWeight: primitives.typographyFontWeightMedium,
    writingDirection: isRightToLeft() ? 'rtl' : 'ltr',
    ...inputDialog.title,
  },
  input: {
    ...textField(),
    borderColor: semantics.borderUtilityActive,
    borderRadius: primitives.radiusLg,
    borderWidth: 1,
    color: semantics.textPrimary,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingSm,
    ...inputDialog.input,
  },
  buttons: { gap: primitives.spacingXs, ...inputDialog.buttonContainer },
  button: inputDialog.button,
}));
