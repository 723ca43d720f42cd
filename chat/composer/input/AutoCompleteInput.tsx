import type { ComponentType, Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';
import type { ChatChannel, Command, ComposerConfig } from '../../../clients/chat';
import { isRightToLeft, textBox } from '../../../platform';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import type { InputBox } from '../../root/contexts/MessageInputContext';
import { given, withInputs } from '../../root/contexts/withInputs';
import { type TranslationContextValue, useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { bodyText } from '../../ui/textStyles';
import { useActiveCommand, useCooldownRemaining } from '../composerState';
import { useHardwareKeys } from './useHardwareKeys';
import { useTextBox } from './useTextBox';

/** The settings of a text input win over the box's own. */
export interface AutoCompleteInputProps extends TextInputProps {
  /** Whose slow mode the placeholder counts down. */
  channel?: ChatChannel;
  cooldownRemainingSeconds?: number;
  /** The box grows to this many lines, five by default, and then scrolls. */
  numberOfLines?: number;
  /** Is handed the text input while it is shown, in place of the message-input context. */
  setInputBoxRef?: Ref<InputBox>;
  t?: TranslationContextValue['t'];
  /** Takes the place of the platform's text input. */
  TextInputComponent?: ComponentType<TextInputProps & { ref?: Ref<TextInput> }>;
}

const PADDING = primitives.spacingSm;

const COMMANDS_ON_USERS = ['ban', 'mute', 'unban', 'unmute'];

function placeholderOf({ name }: Command, t: TranslationContextValue['t']) {
  if (name === 'giphy') return t('autoCompleteInput.giphy.placeholder', 'Search GIFs');
  return COMMANDS_ON_USERS.includes(name)
    ? t('autoCompleteInput.username.placeholder', '@username')
    : undefined;
}

const selectTextConfig = ({ text }: ComposerConfig) => text;

function usePlaceholder(command: Command | undefined, inputs: AutoCompleteInputProps) {
  const { cooldownRemainingSeconds: seconds, t } = withInputs(
    { cooldownRemainingSeconds: useCooldownRemaining(inputs.channel), t: useTranslationContext().t },
    inputs,
  );
  if (command) return placeholderOf(command, t);
  return seconds > 0
    ? t('autoCompleteInput.slowMode.placeholder', 'Slow mode, wait {{seconds}}s...', { seconds })
    : t('autoCompleteInput.placeholder', 'Send a message');
}

export function AutoCompleteInput({
  channel,
  cooldownRemainingSeconds,
  numberOfLines = 5,
  placeholder,
  style,
  t,
  ...props
}: AutoCompleteInputProps) {
  const styles = useStyles();
  const { messageComposer, semantics } = useTheme().theme;
  const command = useActiveCommand();
  const ownPlaceholder = usePlaceholder(command, { channel, cooldownRemainingSeconds, t });
  const { enabled } = useStateStore(useMessageComposer().configState, selectTextConfig);
  const maxHeight = bodyText.lineHeight * numberOfLines + 2 * PADDING;
  const textAlign = isRightToLeft() ? 'right' : 'left';

  return (
    <BoundInput
      aria-label={placeholder || ownPlaceholder}
      autoFocus={Boolean(command)}
      editable={enabled !== false}
      multiline
      numberOfLines={numberOfLines}
      onKeyPress={useHardwareKeys()}
      placeholder={placeholder || ownPlaceholder}
      placeholderTextColor={semantics.inputTextPlaceholder}
      style={[
        styles.box,
        command && styles.afterChip,
        { maxHeight, textAlign },
        messageComposer.inputBox,
        style,
      ]}
      testID="auto-complete-text-input"
      {...textBox.growingProps}
      {...given(props)}
    />
  );
}

AutoCompleteInput.displayName = 'AutoCompleteInput{messageComposer{inputBox}}';

/** With one of these from an app, the input can't be reached or trusted to hold the composer's text by itself. */
const BINDING_PROPS = ['onChangeText', 'ref', 'value'];

/** All that a keystroke redraws, at most. */
function BoundInput({ setInputBoxRef, TextInputComponent = TextInput, ...props }: AutoCompleteInputProps) {
  const isAltered =
    TextInputComponent !== TextInput || !props.multiline || BINDING_PROPS.some((name) => name in props);
  const { binding, isEmpty } = useTextBox(isAltered, setInputBoxRef);
  // A browser restyles a placeholder for every letter, though it has long been hidden.
  const placeholder = isEmpty || isAltered ? props.placeholder : undefined;
  return <TextInputComponent {...binding} {...props} placeholder={placeholder} />;
}

const useStyles = createStyles(({ semantics }) => ({
  box: {
    ...bodyText,
    ...textBox.growingStyle,
    color: semantics.inputTextDefault,
    flexShrink: 1,
    paddingEnd: primitives.spacingXs,
    paddingStart: primitives.spacingMd,
    paddingVertical: PADDING,
    textAlignVertical: 'center',
    width: '100%',
  },
  afterChip: { paddingEnd: primitives.spacingXxs, paddingStart: 0 },
}));
