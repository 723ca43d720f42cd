import { useEffect } from 'react';
import { appState } from '../../../platform';
import { useStableCallback } from '../useStableCallback';

/** Tells of each move to the background and back once. Passing states, such as "inactive", count as neither. */
export function useAppStateListener(onForeground?: () => void, onBackground?: () => void) {
  const notify = useStableCallback((inBackground: boolean) =>
    (inBackground ? onBackground : onForeground)?.(),
  );

  useEffect(() => {
    let inBackground = appState.current() === 'background';
    return appState.onChange((state) => {
      if (state !== (inBackground ? 'active' : 'background')) return;
      inBackground = !inBackground;
      notify(inBackground);
    });
  }, [notify]);
}
