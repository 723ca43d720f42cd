import type { ChatChannel, ChatThread } from '../../clients/chat';
import { useChannelContext } from '../root/contexts/ChannelContext';
import { useMessagesContext } from '../root/contexts/MessagesContext';
import { useStableCallback } from '../root/useStableCallback';

async function findThread(channel: ChatChannel, parentId: string): Promise<ChatThread | undefined> {
  const { messageStore, threads } = channel.getClient();
  const held = threads.get(parentId);
  if (held) return held;
  try {
    const parentMessage = messageStore.get(parentId) ?? (await channel.getMessagesById([parentId]))[0];
    return parentMessage && threads.ensure({ channel, parentMessage });
  } catch (error) {
    console.error('Error querying parent message:', error);
    return undefined;
  }
}

/** Hands the app a message's thread to open at one of its replies. A failed lookup opens nothing. */
export function useOpenThreadAtMessage() {
  const { channel } = useChannelContext();
  const { onAlsoSentToChannelHeaderPress: openThread } = useMessagesContext();

  return useStableCallback(
    async ({ parentId, targetedMessageId }: { parentId: string; targetedMessageId: string }) => {
      if (!openThread) return;
      const thread = await findThread(channel, parentId);
      if (thread) openThread({ targetedMessageId, thread });
    },
  );
}
