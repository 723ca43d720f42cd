import type { MessageContextValue } from '../../root/contexts/MessageContext';
import { isAnimatedCard } from '../helpers/messageTraits';

type Inputs = Pick<
  MessageContextValue,
  'files' | 'images' | 'message' | 'messageContentOrder' | 'otherAttachments' | 'videos'
>;

export interface HiddenInsets {
  hidePaddingBottom: boolean;
  hidePaddingHorizontal: boolean;
  hidePaddingTop: boolean;
}

/** A lone picture, file or card fills its bubble to the edge, and text brings its own room above and below. */
export function getHiddenInsets(inputs: Inputs): HiddenInsets {
  const { files, images, message, messageContentOrder: order, otherAttachments, videos } = inputs;
  const onlyBlock = order.length === 1 ? order[0] : undefined;
  const fillsBubble =
    order.includes('poll') ||
    (onlyBlock === 'gallery' && images.length + videos.length === 1) ||
    (onlyBlock === 'files' && files.length === 1) ||
    (!message.quoted_message && otherAttachments.some(isAnimatedCard));
  return {
    hidePaddingBottom: fillsBubble || order.at(-1) === 'text',
    hidePaddingHorizontal: fillsBubble,
    hidePaddingTop: fillsBubble || onlyBlock === 'text',
  };
}
