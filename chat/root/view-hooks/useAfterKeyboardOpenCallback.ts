import { useEffect, useRef } from 'react';
import { keyboard } from '../../../platform';
import { useMessageInputContext } from '../contexts/MessageInputContext';
import { useStableCallback } from '../useStableCallback';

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
    // Before the focus: in a browser the event comes while `focus` runs.
    stopWaiting.current = keyboard.onDidShow(() => {
      stopWaiting.current?.();
      run(...args);
    });
    input.focus();
  });
}
