import { type RefObject, useEffect } from 'react';
import type { HostInstance } from 'react-native';
import { screenReader } from '../../platform';
import { useScreenReaderEnabled } from '../root/accessibility/ScreenReaderContext';

/** A screen reader first moves to the top of a new screen by itself. */
const SETTLE_MS = 500;

/** Moves a running screen reader to that view once it is shown. */
export function useScreenReaderMountFocus(view: RefObject<HostInstance | null>) {
  const isRunning = useScreenReaderEnabled();
  useEffect(() => {
    if (!isRunning) return;
    const timer = setTimeout(() => view.current && screenReader.focus(view.current), SETTLE_MS);
    return () => clearTimeout(timer);
  }, [isRunning, view]);
}
