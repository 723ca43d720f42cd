/*
 * Turns one thread into the values that its row draws. The last reply comes from the message
 * paginator, the channel, parent, deletion and unread count from the thread's own state, and the
 * draft from the thread's composer. They are joined into one context value, and the registry's
 * row, which gets no properties, reads everything from there. An app can thus replace the row
 * without subscribing to anything itself.
 */
import { memo, useEffect } from 'react';
import type { ChatThread, Message, ThreadState, TimestampNS } from '../../../clients/chat';
import { useComposerDraft } from '../../channel-list/row/useChannelPreviewDraftMessage';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { ThreadListItemProvider } from '../../root/contexts/ThreadListItemContext';
import { convertTimestampToDate, getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { useRedrawEachDay } from '../../root/view-hooks/useRedrawEachDay';
import { useSteadyRecord } from '../screen/contextBuilders';

export interface ThreadListItemProps {
  thread: ChatThread;
  timestampTranslationKey?: string;
}

/** For an app's own row. */
export const attachmentTypeIconMap = {
  audio: '🔈',
  file: '📄',
  image: '📷',
  video: '🎥',
  voiceRecording: '\u{1F399}\u{FE0F}',
} as const;

const selectLastReply = ({ latestMessage }: { latestMessage: Message | null }) => ({
  lastReply: latestMessage ?? undefined,
});

/** Follows one thread, and hands what a row shows of it to the registry's `ThreadListItem`. */
export const ThreadListItem = memo(function ThreadListItem({
  thread,
  timestampTranslationKey = 'timestamp.ThreadListItem',
}: ThreadListItemProps) {
  const { ThreadListItem: Row } = useComponentsContext();
  const { userId = '' } = useChatContext().client;
  const { t, tDateTimeParser } = useTranslationContext();
  const { messageComposer, messagePaginator } = thread;
  const { lastReply } = useStateStore(messagePaginator.aggregateState, selectLastReply);
  // The selector needs `userId`, so it stands inside the component. Someone without a read entry
  // has 0 unread messages. `deletedAt` is split off because the row gets it only as formatted
  // text.
  const { deletedAt, ...facts } = useStateStore(thread.state, (state: ThreadState) => ({
    channel: state.channel,
    deletedAt: state.deletedAt,
    ownUnreadMessageCount: state.read[userId]?.unreadMessageCount ?? 0,
    parentMessage: state.parentMessage,
  }));
  // A date text can depend on today, and neither the memo nor the stores cause a new drawing when
  // only the day changes.
  useRedrawEachDay();
  // The arrow returns what the registration returns, which React calls as the clean-up when the
  // row goes or the composer changes.
  useEffect(() => messageComposer.registerDraftEventSubscriptions(), [messageComposer]);

  // Serves both dates. The row takes a missing `deletedAtDateString` to mean that the thread is
  // not deleted, so a thread without `deletedAt` must not get a text there.
  const dateOf = (time?: TimestampNS) =>
    getDateString({
      messageCreatedAt: convertTimestampToDate(time),
      t,
      tDateTimeParser,
      timestampTranslationKey,
    });
  const context = useSteadyRecord({
    ...facts,
    dateString: dateOf(lastReply?.created_at),
    deletedAtDateString: dateOf(deletedAt),
    draftMessage: useComposerDraft(messageComposer),
    lastReply,
    thread,
  });

  return (
    <ThreadListItemProvider value={context}>
      <Row />
    </ThreadListItemProvider>
  );
});
