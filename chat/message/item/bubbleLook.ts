/*
 * Chooses the fill and border of a bubble from its sender, its quote and its first attachment.
 */
import type { MessageContextValue } from '../../root/contexts/MessageContext';
import type { ChatTheme } from '../../theme/defaultTheme';
import { isAnimatedCard } from '../helpers/messageTraits';

type Inputs = Pick<
  MessageContextValue,
  'hasAttachmentActions' | 'isMyMessage' | 'message' | 'onlyEmojis' | 'otherAttachments'
>;

/** Lone emojis and animated cards stand without a bubble, unless they answer a quote. */
export function getBubbleLook(inputs: Inputs, { semantics }: ChatTheme) {
  const { hasAttachmentActions, isMyMessage, message, onlyEmojis, otherAttachments } = inputs;
  const [leading] = otherAttachments;
  // With attachment actions a message counts as unquoted, even if it has a quote.
  const isQuoted = Boolean(message.quoted_message) && !hasAttachmentActions;
  const isBareEmojis = onlyEmojis && !isQuoted;
  const isLedByCard = !isQuoted && leading !== undefined && isAnimatedCard(leading);
  const fill = isMyMessage ? semantics.chatBgOutgoing : semantics.chatBgIncoming;
  // Another person's leading card is transparent but keeps its border; one's own loses both. Any
  // other leading attachment keeps the fill and has no border.
  return {
    backgroundColor: isBareEmojis || isLedByCard ? 'transparent' : fill,
    noBorder: leading ? isMyMessage || !isLedByCard : isBareEmojis,
  };
}
