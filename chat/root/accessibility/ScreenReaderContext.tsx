import { createContext, type PropsWithChildren, useContext, useEffect, useMemo, useState } from 'react';
import { screenReader } from '../../../platform';
import { useAccessibilityContext } from './AccessibilityContext';

export interface ScreenReaderContextValue {
  /** A screen reader is running. */
  enabled: boolean;
}

export const ScreenReaderContext = createContext<ScreenReaderContextValue>({ enabled: false });

export const useScreenReaderContext = () => useContext(ScreenReaderContext);

function watchScreenReader(report: (isRunning: boolean) => void) {
  // The first answer is out of date once a change was reported or the watch has ended.
  let awaitsAnswer = true;
  screenReader.isRunning().then(
    (isRunning) => awaitsAnswer && report(isRunning),
    () => {},
  );
  const unsubscribe = screenReader.onChange((isRunning) => {
    awaitsAnswer = false;
    report(isRunning);
  });
  return () => {
    awaitsAnswer = false;
    unsubscribe();
  };
}

/** Stands below `AccessibilityProvider`, and watches only while accessibility is on. */
export function ScreenReaderProvider({ children }: PropsWithChildren) {
  const { enabled } = useAccessibilityContext();
  const [isRunning, setIsRunning] = useState(false);

  useEffect(() => (enabled ? watchScreenReader(setIsRunning) : setIsRunning(false)), [enabled]);

  const value = useMemo(() => ({ enabled: isRunning }), [isRunning]);
  return <ScreenReaderContext value={value}>{children}</ScreenReaderContext>;
}

export function useScreenReaderEnabled(): boolean {
  const { enabled, forceScreenReaderMode } = useAccessibilityContext();
  const { enabled: isRunning } = useScreenReaderContext();
  return enabled && (forceScreenReaderMode || isRunning);
}
