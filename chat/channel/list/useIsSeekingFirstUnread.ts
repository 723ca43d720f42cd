import { useEffect, useState } from 'react';
import type { MessagePaginator, MessagePaginatorState } from '../../../clients/chat';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useStateStore } from '../../root/useStateStore';

const selectIsBusy = ({ isLoading, items }: MessagePaginatorState) => isLoading || !items;

/** True while an opening chat loads the page where reading stopped. Its newest messages would only flash by. */
export function useIsSeekingFirstUnread(paginator: MessagePaginator): boolean {
  const { hasPendingInitialTargetLoad } = useChannelContext();
  const [isOpening, setOpening] = useState(true);
  const isBusy = useStateStore(isOpening ? paginator.state : undefined, selectIsBusy);

  // The search may take several loads, and no frame passes between two of them.
  useEffect(() => {
    if (isBusy !== false) return;
    const frame = requestAnimationFrame(() => setOpening(false));
    return () => cancelAnimationFrame(frame);
  }, [isBusy]);

  const hasFound = Boolean(paginator.messageFocusSignal.getLatestValue().signal);
  return Boolean(isBusy && !hasFound && hasPendingInitialTargetLoad?.());
}
