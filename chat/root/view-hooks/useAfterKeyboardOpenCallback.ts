import { useEffect, useRef } from 'react';
import { keyboard } from '../../../platform';
import { useMessageInputContext } from '../contexts/MessageInputContext';
import { useStableCallback } from '../useStableCallback';

/** Longer than any keyboard takes. With one plugged in, or an input that is switched off, none shows. */
const LONGEST_WAIT_MS = 1000;

/** Focuses the composer and runs the callback once the keyboard shows. Only the last call counts. */
export function useAfterKeyboardOpenCallback<Args extends unknown[]>(callback: (...args: Args) => unknown) {
  const { inputBoxRef } = useMessageInputContext();
  const run = useStableCallback(callback);
  const stopWaiting = useRef<() => void>(undefined);

  useEffect(() => () => stopWaiting.current?.(), []);

  return useStableCallback((...args: Args) => {
    stopWaiting.current?.();
    const input = inputBoxRef?.current;
    if (!input || keyboard.isVisible()) {
      input?.focus();
      run(...args);
      return;
    }
    const goOn = () => {
      stopWaiting.current?.();
      run(...args);
    };
    // Before the focus: in a browser the event comes while `focus` runs.
    const stopListening = keyboard.onDidShow(goOn);
    const timer = setTimeout(goOn, LONGEST_WAIT_MS);
    stopWaiting.current = () => {
      stopListening();
      clearTimeout(timer);
    };
    input.focus();
  });
}
