import { useEffect, useMemo } from 'react';
import { StyleSheet, Text } from 'react-native';
import {
  ChannelList,
  ChannelPreviewMessage,
  type ChannelPreviewMessageProps,
  primitives,
  useStateStore,
  useTheme,
  WithComponents,
} from '../../chat';
import { ChannelPaginator, type ChatChannel, type DravelChat } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { useIsHidden } from '../hiddenMessages';
import { TEXTS } from '../texts';
import { askBeforeLeaving } from './askBeforeLeaving';
import { useLostPerson } from './directChat';

interface ChatListProps {
  client: DravelChat;
  me: MeRecord;
  open: (channel: ChatChannel) => void;
  onListed: () => void;
}

/** Where somebody came back as a new person, it tells the old chat from the new one of the same name. */
function LostLine() {
  const color = useTheme().theme.semantics.textTertiary;
  return (
    <Text numberOfLines={1} style={[styles.line, { color }]}>
      {TEXTS.chat.lost}
    </Text>
  );
}

function TimedPreview(props: ChannelPreviewMessageProps) {
  const isHidden = useIsHidden(props.lastMessage?.id);
  if (useLostPerson(props.channel)) return <LostLine />;
  return isHidden ? null : <ChannelPreviewMessage {...props} />;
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

const listedIn = ({ items, lastQueryError }: { items?: unknown; lastQueryError?: Error }) => ({
  isListed: Boolean(items ?? lastQueryError),
});

export function ChatList({ client, me, open, onListed }: ChatListProps) {
  const paginator = useMemo(() => createPaginator(client, me.id), [client, me.id]);
  const { isListed } = useStateStore(paginator.state, listedIn);
  useEffect(() => {
    if (isListed) onListed();
  }, [isListed, onListed]);
  // While drawing: it then starts with the chats of the one before it, and no skeleton flashes. Not as it is made, since
  // strict mode makes two and keeps the first.
  client.channelManager.insertPaginator({ paginator });
  return (
    <WithComponents overrides={OVERRIDES}>
      <ChannelList
        getChannelActionItems={askBeforeLeaving}
        loadMoreThreshold={SCREENS_AHEAD}
        paginator={paginator}
        onSelect={open}
      />
    </WithComponents>
  );
}

const styles = StyleSheet.create({
  line: {
    flexShrink: 1,
    fontSize: primitives.typographyFontSizeSm,
    lineHeight: primitives.typographyLineHeightNormal,
  },
});
