/*
 * Turns a channel's new messages into speech. Each event passes the filter for the shown list and
 * then the batcher, which calls back with a count and the first sender, and from these the
 * translated text is made.
 */
import { useEffect, useState } from 'react';
import type { ChatChannel } from '../../../clients/chat';
import { useTranslationContext } from '../i18n/TranslationContext';
import { useStableCallback } from '../useStableCallback';
import { useAccessibilityAnnouncer } from './AccessibilityAnnouncer';
import { useAccessibilityContext } from './AccessibilityContext';
import { createMessageBatcher, isIncomingMessage, type Listener } from './incomingMessages';

/** Speaks the messages that other people send to the shown channel or thread. */
export function useIncomingMessageAnnouncements({
  activeThreadId,
  channel,
  ownUserId,
}: Listener & { channel?: ChatChannel }) {
  const { announceNewMessages, enabled } = useAccessibilityContext();
  const announce = useAccessibilityAnnouncer();
  const { t } = useTranslationContext();

  const speak = useStableCallback((count: number, user?: string) =>
    announce(
      count === 1
        ? t('a11y.newMessage.withUser.accessibilityLabel', 'New message from {{user}}', { user })
        : t('a11y.newMessages.withCount.accessibilityLabel', '{{count}} new messages', { count }),
    ),
  );
  // Made once per mount, so the counted ids and the one-second pause survive a new subscription.
  // It keeps the `speak` of the first render for good.
  const [batcher] = useState(() => createMessageBatcher(speak));

  useEffect(() => {
    if (!enabled || !announceNewMessages || !channel) return;
    const subscription = channel.on('message.new', ({ message }) => {
      if (isIncomingMessage(message, { activeThreadId, ownUserId })) batcher.add(message);
    });
    // Unsubscribing alone would leave a started timer running, which would still speak after the
    // channel or thread has changed.
    return () => {
      subscription.unsubscribe();
      batcher.pause();
    };
  }, [activeThreadId, announceNewMessages, batcher, channel, enabled, ownUserId]);
}
