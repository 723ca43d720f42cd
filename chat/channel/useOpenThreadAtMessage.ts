import { useEffect, useRef } from 'react';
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

/**
 * Hands the app a message's thread to open at one of its replies. A failed lookup opens nothing, and neither does one
 * that ends after a later call, or when the person has left the chat.
 */
export function useOpenThreadAtMessage() {
  const { channel } = useChannelContext();
  const { onAlsoSentToChannelHeaderPress: openThread } = useMessagesContext();
  const lookup = useRef<Promise<ChatThread | undefined>>(undefined);

  // biome-ignore lint/correctness/useExhaustiveDependencies: another chat ends the lookups of the one before
  useEffect(
    () => () => {
      lookup.current = undefined;
    },
    [channel],
  );

  return useStableCallback(
    async ({ parentId, targetedMessageId }: { parentId: string; targetedMessageId: string }) => {
      if (!openThread) return;
      const own = findThread(channel, parentId);
      lookup.current = own;
      const thread = await own;
      if (thread && lookup.current === own) openThread({ targetedMessageId, thread });
    },
  );
}
