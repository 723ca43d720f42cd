import { useContext } from 'react';
import type { Message } from '../../../clients/chat';
import { createScopedContext } from './scopedContext';

/** What the message controller hands to every part of one message. */
export interface MessageContextValue {
  message: Message;
}

export const MessageContext = createScopedContext<MessageContextValue>('MessageContext');
export const MessageProvider = MessageContext.Provider;

/** Never fails: outside a message every field is absent, which a view that may stand there has to allow for. */
export const useMessageContext = () => useContext(MessageContext);
