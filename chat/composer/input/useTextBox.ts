import { type Ref, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { TextInput, TextInputSelectionChangeEvent } from 'react-native';
import { textBox } from '../../../platform';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { type InputBox, useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { setRef } from '../../root/setRef';
import { useStableCallback } from '../../root/useStableCallback';
import { TypingReporter } from './TypingReporter';

interface Shown {
  /** Set when the text came from the composer and not from the keyboard. */
  caret?: number;
  text: string;
}

/** The props that bind a text input to the active composer. */
export function useTextBox(handle?: Ref<InputBox>) {
  const { textComposer } = useMessageComposer();
  const { setInputBoxRef } = useMessageInputContext();
  const handOver = useStableCallback((box: InputBox | null) => setRef(handle ?? setInputBoxRef, box));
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
      handOver(element && Object.assign(element, operations));
    },
    [handOver, reportTyping],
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
