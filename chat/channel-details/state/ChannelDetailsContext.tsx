import { type PropsWithChildren, useMemo, useState } from 'react';
import { type ChatChannel, SignalStore } from '../../../clients/chat';
import { createScopedContext, useRequiredContext } from '../../root/contexts/scopedContext';
import { NotificationTargetProvider } from '../../root/notifications/NotificationTargetContext';
import { useStableCallback } from '../../root/useStableCallback';

export interface ChannelDetailsContextValue {
  channel: ChatChannel;
  /** Closes every open sub-screen. */
  closeModals: () => void;
  signalStore: SignalStore;
}

const MISSING =
  'The useChannelDetailsContext hook was called outside of the ChannelDetailsContext provider. Render the ChannelDetails component (or its content) inside a ChannelDetailsContextProvider.';

export const ChannelDetailsContext = createScopedContext<ChannelDetailsContextValue>('ChannelDetailsContext');
export const useChannelDetailsContext = () => useRequiredContext(ChannelDetailsContext, MISSING);

export function ChannelDetailsContextProvider({
  channel,
  children,
}: PropsWithChildren<{ channel: ChatChannel }>) {
  const [signalStore] = useState(() => new SignalStore());
  const closeModals = useStableCallback(() => signalStore.signal());
  const value = useMemo(() => ({ channel, closeModals, signalStore }), [channel, closeModals, signalStore]);
  return <ChannelDetailsContext value={value}>{children}</ChannelDetailsContext>;
}

/**
 * A sub-screen covers the others, so each is a place of its own for notifications. It starts afresh with another
 * channel: an open form submits to the one that is shown.
 */
export function DetailsTarget({ children, kind }: PropsWithChildren<{ kind: string }>) {
  const { channel } = useChannelDetailsContext();
  const hostId = `${kind}:${channel.cid}`;
  return (
    <NotificationTargetProvider hostId={hostId} key={hostId} panel="channel-details">
      {children}
    </NotificationTargetProvider>
  );
}
