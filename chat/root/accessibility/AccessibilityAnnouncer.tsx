import { createContext, type PropsWithChildren, useContext, useLayoutEffect, useMemo } from 'react';
import { screenReader } from '../../../platform';

export type Politeness = 'polite' | 'assertive';
export type Announce = (text: string | undefined, politeness?: Politeness) => void;

/** Of the texts of one politeness that follow each other faster than this, only the last is spoken. */
const BURST_MS = 50;

const SILENT: { announce: Announce } = { announce: () => {} };

export const AccessibilityAnnouncerContext = createContext(SILENT);

/** Hands a text to the screen reader; does nothing while accessibility is off. */
export const useAccessibilityAnnouncer = (): Announce => useContext(AccessibilityAnnouncerContext).announce;

function createAnnouncer() {
  const pending = new Map<Politeness, ReturnType<typeof setTimeout>>();
  let isOpen = false;

  const announce: Announce = (text, politeness = 'polite') => {
    if (!text || !isOpen) return;
    clearTimeout(pending.get(politeness));
    pending.set(
      politeness,
      setTimeout(() => screenReader.speak(text), BURST_MS),
    );
  };

  const open = () => {
    isOpen = true;
    return () => {
      isOpen = false;
      for (const timer of pending.values()) clearTimeout(timer);
    };
  };

  return { announce, open };
}

/** Stays mounted while switched off: taking it out of the tree would reset every view below it. */
export function AccessibilityAnnouncerProvider({
  children,
  enabled,
}: PropsWithChildren<{ enabled: boolean }>) {
  const announcer = useMemo(() => (enabled ? createAnnouncer() : undefined), [enabled]);
  // A layout effect, so that it is open before the effects of the views below run.
  useLayoutEffect(() => announcer?.open(), [announcer]);
  return (
    <AccessibilityAnnouncerContext value={announcer ?? SILENT}>{children}</AccessibilityAnnouncerContext>
  );
}
