import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { TextInput, TextInputSelectionChangeEvent } from 'react-native';
import { textBox } from '../../../platform';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useStableCallback } from '../../root/useStableCallback';
import { TypingReporter } from './TypingReporter';

interface Shown {
  /** Set when the text came from the composer and not from the keyboard. */
  caret?: number;
  text: string;
}

/** The props that bind a text input to the active composer. */
export function useTextBox() {
  const { textComposer } = useMessageComposer();
  const { setInputBoxRef } = useMessageInputContext();
  const reporter = useMemo(() => new TypingReporter(textComposer), [textComposer]);
  const [shown, setShown] = useState<Shown>({ text: textComposer.text });
  const input = useRef<TextInput>(null);

  useLayoutEffect(() => reporter.follow((text, caret) => setShown({ caret, text })), [reporter]);

  useLayoutEffect(() => {
    if (!input.current) return;
    textBox.fitToText(input.current);
    if (shown.caret !== undefined) textBox.placeCaret(input.current, shown.caret);
  }, [shown]);

  const reportTyping = useStableCallback(reporter.report);
  const ref = useCallback(
    (element: TextInput | null) => {
      input.current = element;
      const restoreState = (text: string) => setShown({ text });
      const operations = { clearState: () => restoreState(''), reportTyping, restoreState };
      setInputBoxRef(element && Object.assign(element, operations));
    },
    [reportTyping, setInputBoxRef],
  );

  return {
    onChangeText(text: string) {
      setShown({ text });
      reporter.noteText(text, textBox.selectionOf(input.current));
    },
    onSelectionChange: (event: TextInputSelectionChangeEvent) =>
      reporter.noteSelection(event.nativeEvent.selection),
    ref,
    value: shown.text,
  };
}
