import { type Ref, useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { TextInput, TextInputSelectionChangeEvent } from 'react-native';
import { aim, textBox } from '../../../platform';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { type InputBox, useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { noteReaderActivity } from '../../root/readerActivity';
import { setRef } from '../../root/setRef';
import { useMessagePaginator } from '../../root/state-hooks/activeChannel';
import { useStableCallback } from '../../root/useStableCallback';
import { TypingReporter } from './TypingReporter';

interface Shown {
  /** Set when the text came from the composer and not from the keyboard. */
  caret?: number;
  text: string;
}

function settle(input: TextInput, caret: number | undefined) {
  textBox.fitToText(input);
  if (caret !== undefined) textBox.placeCaret(input, caret);
}

/**
 * Binds a text input to the active composer. Where the platform can write into the input, it is left
 * to hold the text by itself, and a keystroke redraws nothing. `needsValue` is for an input that an app has altered.
 */
export function useTextBox(needsValue: boolean, handle?: Ref<InputBox>) {
  const { textComposer } = useMessageComposer();
  const paginator = useMessagePaginator();
  const { setInputBoxRef } = useMessageInputContext();
  const handOver = useStableCallback((box: InputBox | null) => setRef(handle ?? setInputBoxRef, box));
  const reporter = useMemo(() => new TypingReporter(textComposer), [textComposer]);
  const [shown, setShown] = useState<Shown>({ text: textComposer.text });
  const [isEmpty, setEmpty] = useState(!textComposer.text);
  const wasEmpty = useRef(isEmpty);
  const input = useRef<TextInput>(null);
  const write = needsValue ? undefined : textBox.write;

  const show = useCallback(
    (text: string, caret?: number) => {
      // React would redraw the input once more for a state that stays the same.
      if (wasEmpty.current !== !text) setEmpty(!text);
      wasEmpty.current = !text;
      if (!write) return setShown({ caret, text });
      if (!input.current) return;
      write(input.current, text);
      settle(input.current, caret);
    },
    [write],
  );

  useLayoutEffect(() => {
    if (input.current) settle(input.current, shown.caret);
  }, [shown]);

  useLayoutEffect(() => reporter.follow(show), [reporter, show]);

  const ref = useCallback(
    (element: TextInput | null) => {
      input.current = element;
      const operations = { clearState: () => show(''), restoreState: (text: string) => show(text) };
      handOver(element && Object.assign(element, operations));
    },
    [handOver, show],
  );

  const binding = {
    onChangeText(text: string) {
      noteReaderActivity(paginator);
      // Whoever has typed since the last tap means the next one, however soon it comes.
      aim.forget();
      show(text);
      reporter.noteText(text, textBox.selectionOf(input.current));
    },
    onSelectionChange: (event: TextInputSelectionChangeEvent) =>
      reporter.noteSelection(event.nativeEvent.selection),
    ref,
    value: write ? undefined : shown.text,
  };
  return { binding, isEmpty };
}
