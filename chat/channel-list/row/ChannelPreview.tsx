/*
 * Feeds one row of the channel list. An inner component gathers the channel's live data and the
 * list's row settings and hands both to whichever `ChannelPreview` the components context holds.
 * The outer one is memoized and reads only the row settings, to decide whether the row goes inside
 * the swipe wrapper.
 */
import { memo } from 'react';
import type { ChatChannel, DravelChat } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useRowSettings } from '../../root/contexts/ChannelsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslatedMessage } from '../../root/i18n/translatedMessage';
import { ChannelSwipableWrapper } from './ChannelSwipableWrapper';
import { useChannelPreviewData } from './useChannelPreviewData';

export interface ChannelPreviewProps {
  channel: ChatChannel;
  /** By default the chat root's. */
  client?: DravelChat;
}

function CurrentPreview({ channel, client }: ChannelPreviewProps) {
  const chat = useChatContext();
  const { ChannelPreview: Preview } = useComponentsContext();
  const data = useChannelPreviewData(channel, client ?? chat.client);
  const lastMessage = useTranslatedMessage(data.lastMessage);
  const { swipeActionsEnabled: _, ...settings } = useRowSettings();
  // The order of the props matters: live data wins over a setting of the same name, and the
  // translated message replaces the raw one in `data`.
  return <Preview {...settings} {...data} channel={channel} lastMessage={lastMessage} />;
}

/** One row of the list. It follows its channel by itself, so the list never has to redraw it. */
export const ChannelPreview = memo(function ChannelPreview(props: ChannelPreviewProps) {
  const { swipeActionsEnabled } = useRowSettings();
  const preview = <CurrentPreview {...props} />;
  if (!swipeActionsEnabled) return preview;
  return <ChannelSwipableWrapper channel={props.channel}>{preview}</ChannelSwipableWrapper>;
});
