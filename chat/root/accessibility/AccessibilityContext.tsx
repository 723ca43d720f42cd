import { createContext, type PropsWithChildren, useContext, useMemo } from 'react';
import type { Message } from '../../../clients/chat';
import { AccessibilityAnnouncerProvider } from './AccessibilityAnnouncer';

type Mode = 'auto' | 'always' | 'never';

export interface AccessibilityContextValue {
  /** Speaks when the connection is lost and when it is back. */
  announceConnectionState: boolean;
  /** Speaks the messages that arrive in the open conversation. */
  announceNewMessages: boolean;
  /** Speaks the state of the AI typing indicator. */
  announceTypingIndicator: boolean;
  audioRecorderTapMode: Mode;
  /** The master switch for the kit's labels, announcements and accessibility actions. */
  enabled: boolean;
  /** Behaves as if a screen reader were running. */
  forceScreenReaderMode: boolean;
  /** Whether the message holds parts that a screen reader must reach one by one. */
  hasInteractiveAccessibilityContent: (message: Message) => boolean;
  imageGalleryScreenReaderMode: Mode;
  messageActionsTrigger: Mode;
}

export type AccessibilitySettings = Partial<
  Omit<AccessibilityContextValue, 'hasInteractiveAccessibilityContent'> & {
    hasInteractiveAccessibilityContent: (message: Message, defaultAnswer: boolean) => boolean;
  }
>;

export const defaultHasInteractiveAccessibilityContent = (message: Message): boolean =>
  Boolean(
    message.poll_id || message.quoted_message || message.attachments?.length || message.shared_location,
  );

export const accessibilityContextDefaultValue: AccessibilityContextValue = {
  announceConnectionState: true,
  announceNewMessages: true,
  announceTypingIndicator: false,
  audioRecorderTapMode: 'auto',
  enabled: false,
  forceScreenReaderMode: false,
  hasInteractiveAccessibilityContent: defaultHasInteractiveAccessibilityContent,
  imageGalleryScreenReaderMode: 'auto',
  messageActionsTrigger: 'auto',
};

export const AccessibilityContext = createContext(accessibilityContextDefaultValue);

export const useAccessibilityContext = () => useContext(AccessibilityContext);

const defaults = accessibilityContextDefaultValue;

/** The same record while no setting changes, although apps hand over a new one at every draw. */
function useEffectiveSettings({
  announceConnectionState = defaults.announceConnectionState,
  announceNewMessages = defaults.announceNewMessages,
  announceTypingIndicator = defaults.announceTypingIndicator,
  audioRecorderTapMode = defaults.audioRecorderTapMode,
  enabled = defaults.enabled,
  forceScreenReaderMode = defaults.forceScreenReaderMode,
  hasInteractiveAccessibilityContent: askApp,
  imageGalleryScreenReaderMode = defaults.imageGalleryScreenReaderMode,
  messageActionsTrigger = defaults.messageActionsTrigger,
}: AccessibilitySettings): AccessibilityContextValue {
  return useMemo(
    () => ({
      announceConnectionState,
      announceNewMessages,
      announceTypingIndicator,
      audioRecorderTapMode,
      enabled,
      forceScreenReaderMode,
      hasInteractiveAccessibilityContent: askApp
        ? (message) => askApp(message, defaultHasInteractiveAccessibilityContent(message))
        : defaultHasInteractiveAccessibilityContent,
      imageGalleryScreenReaderMode,
      messageActionsTrigger,
    }),
    [
      announceConnectionState,
      announceNewMessages,
      announceTypingIndicator,
      askApp,
      audioRecorderTapMode,
      enabled,
      forceScreenReaderMode,
      imageGalleryScreenReaderMode,
      messageActionsTrigger,
    ],
  );
}

export function AccessibilityProvider({
  children,
  value,
}: PropsWithChildren<{ value?: AccessibilitySettings | null }>) {
  const settings = useEffectiveSettings(value ?? {});
  return (
    <AccessibilityContext value={settings}>
      <AccessibilityAnnouncerProvider enabled={settings.enabled}>{children}</AccessibilityAnnouncerProvider>
    </AccessibilityContext>
  );
}
