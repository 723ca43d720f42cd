import { useMemo } from 'react';
import {
  ChannelList,
  ChannelPreviewMessage,
  type ChannelPreviewMessageProps,
  WithComponents,
} from '../../chat';
import { ChannelPaginator, type ChatChannel, type DravelChat } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { useIsHidden } from '../hiddenMessages';

interface ChatListProps {
  client: DravelChat;
  me: MeRecord;
  open: (channel: ChatChannel) => void;
}

function TimedPreview(props: ChannelPreviewMessageProps) {
  return useIsHidden(props.lastMessage?.id) ? null : <ChannelPreviewMessage {...props} />;
}

/** The next page is asked for so early that a fling does not run into the end of the list. */
const SCREENS_AHEAD = 3;

const OVERRIDES = { ChannelPreviewMessage: TimedPreview };

const createPaginator = (client: DravelChat, memberId: string) =>
  new ChannelPaginator({
    client,
    id: 'vinto-chats',
    filters: { type: 'messaging', members: { $in: [memberId] } },
    sort: [{ field: 'last_message_at', direction: -1 }],
    requestOptions: { state: true, watch: true, presence: true },
  });

export function ChatList({ client, me, open }: ChatListProps) {
  const paginator = useMemo(() => createPaginator(client, me.id), [client, me.id]);
  // While drawing: it then starts with the chats of the one before it, and no skeleton flashes. Not as it is made, since
  // strict mode makes two and keeps the first.
  client.channelManager.insertPaginator({ paginator });
  return (
    <WithComponents overrides={OVERRIDES}>
      <ChannelList loadMoreThreshold={SCREENS_AHEAD} paginator={paginator} onSelect={open} />
    </WithComponents>
  );
}
