/*
 * Reveals a message's text step by step and hands each step to the text container as a copy of the
 * message, so that the record itself keeps its full text.
 */
import { useState } from 'react';
import type { Message } from '../../../clients/chat';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { MessageTextContainer } from './MessageTextContainer';
import { type StreamingPace, useStreamingMessage } from './useStreamingMessage';

export interface StreamingMessageViewProps extends StreamingPace {
  /** By default that of the message context. */
  message?: Message;
}

/** The text of an answer that an AI is still writing. */
export function StreamingMessageView({ message: given, ...pace }: StreamingMessageViewProps) {
  const context = useMessageContext();
  const message = given ?? context.message;
  const { streamedMessageText } = useStreamingMessage({ ...pace, text: message.text ?? '' });
  // State without a setter holds the text of the first draw. Any other text counts as passing,
  // including the last step of an answer.
  const [firstText] = useState(streamedMessageText);
  return (
    <MessageTextContainer
      isPassing={streamedMessageText !== firstText}
      message={{ ...message, text: streamedMessageText }}
    />
  );
}

StreamingMessageView.displayName = 'StreamingMessageView{messageItemView{content}}';
