import { useMemo } from 'react';
import type { DravelChat, Message } from '../../../clients/chat';
import { createScopedContext, useRequiredContext, withDocumentation } from './scopedContext';

export interface ChatContextValue {
  client: DravelChat;
  /** The service's settings, asked for once for each client and user. */
  getAppSettings: DravelChat['getAppSettings'];
  /** Whether a message is to be shown as written by an AI. */
  isMessageAIGenerated: (message: Message) => boolean;
}

const MISSING = withDocumentation(
  'The useChatContext hook was called outside the ChatContext Provider. Make sure you have configured Chat component correctly',
);

export const ChatContext = createScopedContext<ChatContextValue>('ChatContext');
export const ChatProvider = ChatContext.Provider;
export const useChatContext = () => useRequiredContext(ChatContext, MISSING);

export function useCreateChatContext({
  client,
  getAppSettings,
  isMessageAIGenerated,
}: ChatContextValue): ChatContextValue {
  return useMemo(
    () => ({ client, getAppSettings, isMessageAIGenerated }),
    [client, getAppSettings, isMessageAIGenerated],
  );
}
