import { useRef } from 'react';
import type { ChannelState, ChatChannel } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

const selectSuccessor = ({ supersededBy }: ChannelState) => ({ successor: supersededBy });
const selectActive = ({ active }: ChannelState) => active;

/** The object to show for a channel that the client may have replaced. What is being written holds the old one. */
export function useSupersededChannelSwap(channel?: ChatChannel): ChatChannel | undefined {
  const successor = useStateStore(channel?.state, selectSuccessor)?.successor;
  const isActive = useStateStore(successor?.state, selectActive);
  // Followed only while there is a successor, so that typing does not draw the screen.
  const composer = successor && channel?.messageComposer;
  const isComposing = useStateStore(
    composer?.editingAuditState,
    () => composer?.compositionIsEmpty === false,
  );

  // This screen activates the successor itself, which must not send it back to the old object.
  const shown = useRef(channel);
  const isHeld = isActive && isComposing && shown.current !== successor;
  shown.current = successor && !isHeld ? successor : channel;
  return shown.current;
}
