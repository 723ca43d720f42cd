import type { TextInputKeyPressEvent } from 'react-native';
import { textBox } from '../../../platform';
import { useMessageComposer, useMessageComposerAPIContext } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { steerSuggestions } from '../suggestions/highlight';
import { reportTyping } from './TypingReporter';

const KEYS = new Set(['ArrowDown', 'ArrowUp', 'Enter', 'Escape', 'Tab']);

/** With a real keyboard, an open suggestion list has the keys first; then Enter sends and Escape dismisses. */
export function useHardwareKeys() {
  const composer = useMessageComposer();
  const { clearEditingState } = useMessageComposerAPIContext();
  const { sendMessage } = useMessageInputContext();

  function send() {
    const mustWait = composer.channel.cooldownTimer.state.getLatestValue().cooldownRemaining;
    if (!mustWait || composer.editedMessage || composer.textComposer.command) void sendMessage();
    return true;
  }

  function dismiss() {
    if (composer.editedMessage) clearEditingState();
    else if (composer.quotedMessage) composer.setQuotedMessage();
    else return false;
    return true;
  }

  function take(key: string) {
    reportTyping(composer.textComposer);
    if (steerSuggestions(composer.textComposer, key)) return true;
    return (key === 'Enter' && send()) || (key === 'Escape' && dismiss());
  }

  return (event: TextInputKeyPressEvent) => {
    if (!KEYS.has(event.nativeEvent.key)) return;
    const key = textBox.hardwareKeyOf(event);
    if (!key || key.withShift) return;
    // After choosing a suggestion or saving an edit, an Enter that is held would send what is half written.
    const isHeldEnter = key.name === 'Enter' && key.isRepeated;
    if (isHeldEnter || take(key.name)) event.preventDefault();
  };
}
