import type { ChatChannel, ChatThread } from '../../../clients/chat';
import { allOwnCapabilities } from '../../root/contexts/OwnCapabilitiesContext';
import { useAppStateListener } from '../../root/view-hooks/useAppStateListener';

export function useStopTypingInBackground(channel: ChatChannel, thread?: ChatThread) {
  useAppStateListener(undefined, () => {
    if (channel.isTyping && channel.data?.own_capabilities?.includes(allOwnCapabilities.sendTypingEvents)) {
      void channel.sendEvent({ event: { parent_id: thread?.id, type: 'typing.stop' } });
    }
  });
}
