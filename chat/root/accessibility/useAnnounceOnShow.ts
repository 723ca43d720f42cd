import { useEffect, useRef } from 'react';
import { type Politeness, useAccessibilityAnnouncer } from './AccessibilityAnnouncer';

/** Speaks the text once for each showing. The delay lets the screen reader finish with what took the focus. */
export function useAnnounceOnShow(
  visible: boolean,
  text: string | undefined,
  { delayMs = 500, priority = 'polite' }: { delayMs?: number; priority?: Politeness } = {},
) {
  const announce = useAccessibilityAnnouncer();
  const hasAnnounced = useRef(false);

  useEffect(() => {
    if (!visible) hasAnnounced.current = false;
    if (!visible || !text || hasAnnounced.current) return;
    const timer = setTimeout(() => {
      hasAnnounced.current = true;
      announce(text, priority);
    }, delayMs);
    return () => clearTimeout(timer);
  }, [announce, delayMs, priority, text, visible]);
}
