/*
 * Derives layout flags from a message and its group styles, without keeping any state of its own.
 */
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { isErrorMessage } from '../helpers/messageTraits';

type Inputs = Partial<
  Pick<MessageContextValue, 'groupStyles' | 'isMyMessage' | 'isVeryLastMessage' | 'message'>
>;

/** The flags by which a message is laid out. What `inputs` leaves open comes from the message's context. */
export function useMessageData(inputs: Inputs = {}) {
  const context = useMessageContext();
  // These defaults step in only for undefined, so an empty list of group styles stays empty.
  const { groupStyles = context.groupStyles, message = context.message } = inputs;
  const isMessageErrorType = isErrorMessage(message);
  const messageGroupedSingle = groupStyles.includes('single');
  const messageGroupedBottom = groupStyles.includes('bottom');
  // A `reply_count` of 0 means no replies, like a missing one. Group styles of ['bottom'] set the
  // bottom and the single-or-bottom flag, but neither top nor middle.
  return {
    hasThreadReplies: Boolean(message.reply_count),
    isMessageErrorType,
    isMessageReceivedOrErrorType: !(inputs.isMyMessage || context.isMyMessage) || isMessageErrorType,
    isMessageTypeDeleted: message.type === 'deleted',
    isVeryLastMessage: inputs.isVeryLastMessage ?? context.isVeryLastMessage,
    messageGroupedSingle,
    messageGroupedBottom,
    messageGroupedTop: groupStyles.includes('top'),
    messageGroupedSingleOrBottom: messageGroupedSingle || messageGroupedBottom,
    messageGroupedMiddle: groupStyles.includes('middle'),
  };
}
