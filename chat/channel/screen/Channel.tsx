/*
 * Opens one conversation and puts its contexts around the children. Channel settles which channel
 * object is shown and which host its notifications go to; OpenChannel then runs the lifecycle hook
 * and ends in one of three views: the loading error indicator, a short notice, or ChannelShell.
 * The read tracker from the lifecycle hook reaches the children through a context, while the flag
 * for a pending first target goes down as a prop. Props that neither component takes for itself
 * pass on to the shell.
 */
import { Text } from 'react-native';
import type { ChatChannel, MessagePaginatorState } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { NotificationTargetProvider } from '../../root/notifications/NotificationTargetContext';
import { getChannelNotificationHostId } from '../../root/notifications/targets';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';
import { retryFirstPage } from '../lifecycle/loadChannel';
import { type ChannelOpening, useChannelLifecycle } from '../lifecycle/useChannelLifecycle';
import { useSupersededChannelSwap } from '../lifecycle/useSupersededChannelSwap';
import { ReadTrackerContext } from '../reading/useShownList';
import { ChannelShell } from './ChannelShell';
import type { ChannelShellProps } from './shellProps';

export interface ChannelProps
  extends Omit<ChannelShellProps, 'channel' | 'hasPendingInitialTargetLoad'>,
    Partial<ChannelOpening> {
  channel?: ChatChannel;
  /** Names the place where the screen's notifications show; by default it is made from the channel's cid. */
  notificationHostId?: string;
}

/** One conversation. It opens the channel and gives its children, the message list and the composer, their contexts. */
export function Channel({ channel, notificationHostId, ...props }: ChannelProps) {
  const shown = useSupersededChannelSwap(channel);
  // The selector ignores the state it is given and reads the cid from the channel object, so a cid
  // that the channel gets later is picked up when its state store next changes.
  const cid = useStateStore(shown?.state, () => shown?.cid);
  const ownHostId = cid && getChannelNotificationHostId(cid);
  const hostId = notificationHostId === undefined ? ownHostId : notificationHostId;
  const screen = <OpenChannel {...props} channel={shown} />;
  // Without a cid and without a given host there is nothing to name, so the screen goes out bare.
  // When a host appears later, the element at this place changes its type, and React mounts
  // OpenChannel anew.
  if (!hostId) return screen;
  return (
    <NotificationTargetProvider hostId={hostId} panel="channel">
      {screen}
    </NotificationTargetProvider>
  );
}

/**
 * A failed query blocks the screen only while there is nothing to show. With 25 messages loaded
 * and a failed query the result is undefined and the list stays; with an empty or missing list the
 * error comes through.
 */
const selectBlockingError = ({ items, lastQueryError }: MessagePaginatorState) => ({
  error: items?.length ? undefined : lastQueryError,
});

function OpenChannel({
  channel,
  initialScrollToFirstUnreadMessage = false,
  initializeOnMount = true,
  markReadOnMount = true,
  ...shell
}: Omit<ChannelProps, 'notificationHostId'>) {
  const { client } = useChatContext();
  const { LoadingErrorIndicator } = useComponentsContext();
  const error = useStateStore(channel?.messagePaginator.state, selectBlockingError)?.error;
  // Runs before the early returns below, because React needs the same hooks in the same order at
  // every draw; the hook therefore has to accept a missing channel.
  const { hasPendingInitialTargetLoad, readTracker } = useChannelLifecycle({
    channel,
    client,
    initialScrollToFirstUnreadMessage,
    initializeOnMount,
    markReadOnMount,
  });

  if (!channel || error) {
    return <LoadingErrorIndicator error={error} listType="message" retry={() => retryFirstPage(channel)} />;
  }
  // A missing channel has already gone to the error indicator above, so this catches an object
  // that is there but has no cid or no watch method.
  if (!channel.cid || !channel.watch) return <NoChannel />;
  return (
    <ReadTrackerContext value={readTracker}>
      <ChannelShell
        {...shell}
        channel={channel}
        hasPendingInitialTargetLoad={hasPendingInitialTargetLoad}
        initializeOnMount={initializeOnMount}
      />
    </ReadTrackerContext>
  );
}

function NoChannel() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  return (
    <Text style={styles.text} testID="no-channel">
      {t('channel.noneSelected.text', 'Please select a channel first')}
    </Text>
  );
}

const useStyles = createStyles(({ channel, semantics }) => ({
  text: {
    ...strongText,
    color: semantics.textPrimary,
    padding: primitives.spacingMd,
    ...channel.selectChannel,
  },
}));
