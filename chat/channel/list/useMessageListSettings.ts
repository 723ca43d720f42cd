import { useAttachmentPickerContext } from '../../root/contexts/AttachmentPickerContext';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { usePendingUploadsEnabled } from '../../root/contexts/MessageComposerContext';
import { useMessageInputContext } from '../../root/contexts/MessageInputContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useMarkRead } from '../useMarkRead';
import type { MessageListProps, MessageListSettings } from './types';

export function useMessageListSettings(props: MessageListProps): MessageListSettings {
  const { attachmentPickerStore, closePicker } = useAttachmentPickerContext();
  const { channel, disabled, enableMessageGroupingByUser, hideStickyDateHeader } = useChannelContext();
  const { disableTypingIndicator, FlatList, myMessageTheme } = useMessagesContext();
  const { messageInputFloating, messageInputHeightStore } = useMessageInputContext();
  const context = {
    attachmentPickerStore,
    channel,
    client: useChatContext().client,
    closePicker,
    disabled,
    disableTypingIndicator,
    FlatList,
    hideStickyDateHeader,
    markRead: useMarkRead(props.channel ?? channel),
    messageInputFloating,
    messageInputHeightStore,
    myMessageTheme,
    pendingUploadsEnabled: usePendingUploadsEnabled(),
    readEvents: useOwnCapabilitiesContext().readEvents,
    thread: useThreadContext().thread,
  };
  return {
    ...withInputs(context, props),
    noGroupByUser: !enableMessageGroupingByUser || Boolean(props.noGroupByUser),
  };
}

/** What the reader has seen, and where they stand, must not carry over when a screen changes its channel or thread. */
export const keyOfConversation = ({ channel, thread }: MessageListSettings) =>
  thread ? `thread ${thread.id}` : channel.cid;
