/*
 * Holds the buttons that can stand at the end of the input row for sending, saving an edit and
 * waiting. Send and Save are one submit button with a different icon, label and theme slot, and
 * both call the same operation. The countdown shares their look but can't be pressed.
 */
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useTheme } from '../../theme/ThemeContext';
import { Button, type ButtonProps } from '../../ui/button/Button';
import { useCooldownRemaining } from '../composerState';

export interface SendButtonProps {
  disabled?: boolean;
  /** Takes the place of the message-input context's operation. */
  sendMessage?: () => unknown;
}

const KIND = { size: 'sm', type: 'solid', variant: 'primary' } as const;

/**
 * The remaining props are spread last, so a caller can override the look, the `testID` or
 * `onPress`. The arrow function keeps the press event from reaching `send` as an argument.
 */
function SubmitButton({ sendMessage, ...props }: SendButtonProps & Partial<ButtonProps>) {
  const context = useMessageInputContext();
  const send = sendMessage ?? context.sendMessage;
  return <Button {...KIND} hitSlop={8} iconOnly onPress={() => send()} testID="send-button" {...props} />;
}

export function SendButton(props: SendButtonProps) {
  return (
    <SubmitButton
      accessibilityLabelKey="messageInput.sendMessage.accessibilityLabel"
      LeadingIcon={useComponentsContext().icons.SendRight}
      style={useTheme().theme.messageComposer.sendButton}
      {...props}
    />
  );
}

SendButton.displayName = 'SendButton{messageComposer}';

/**
 * Nothing here tells the operation that this is an edit: by default it runs the context's
 * `sendMessage`, just as Send does.
 */
export function EditButton(props: SendButtonProps) {
  return (
    <SubmitButton
      accessibilityLabelKey="messageInput.saveEdit.accessibilityLabel"
      LeadingIcon={useComponentsContext().icons.Tick}
      style={useTheme().theme.messageComposer.editButton}
      {...props}
    />
  );
}

EditButton.displayName = 'EditButton{messageComposer}';

/** Counts down the seconds of slow mode. */
export function CooldownTimer() {
  // Redraws as the remaining seconds change, so it is best kept to this small component.
  return <Button {...KIND} disabled label={String(useCooldownRemaining())} testID="cooldown-timer" />;
}
