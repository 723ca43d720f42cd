/*
 * Passes a text to the announcer after it has stayed the same for the debounce time, since each
 * change clears the running timer and starts another.
 */
import { useEffect, useRef } from 'react';
import { type Politeness, useAccessibilityAnnouncer } from './AccessibilityAnnouncer';
import { useAccessibilityContext } from './AccessibilityContext';

/** Speaks a state once it has settled, and never the same text twice in a row. */
export function useAnnounceOnStateChange(
  text: string | undefined,
  { debounceMs = 250, priority = 'polite' }: { debounceMs?: number; priority?: Politeness } = {},
) {
  const { enabled } = useAccessibilityContext();
  const announce = useAccessibilityAnnouncer();
  const lastAnnounced = useRef<string>(undefined);

  useEffect(() => {
    // An empty text leaves the ref alone, so "A", nothing, "A" is spoken once.
    if (!enabled || !text || text === lastAnnounced.current) return;
    const timer = setTimeout(() => {
      // Set only when the timer fires: a text replaced during the wait does not count as spoken.
      lastAnnounced.current = text;
      announce(text, priority);
    }, debounceMs);
    return () => clearTimeout(timer);
  }, [announce, debounceMs, enabled, priority, text]);
}
