import { type PropsWithChildren, useEffect, useRef } from 'react';
import { type RecyclingListHandle, recyclingList } from '../../../platform';
import { useTypingUsers } from '../../ui/channel-state/typingUsers';

const isAtEnd = (list: RecyclingListHandle<unknown>) =>
  Math.ceil(list.getAbsoluteLastScrollOffset() + list.getWindowSize().height) >=
  list.getChildContainerDimensions().height + list.getFirstItemOffset();

/** The list follows new rows, but not a footer that grows: this brings the typing bubble into view. */
export function FlashListFooterTypingAdapter({ children, enabled }: PropsWithChildren<{ enabled: boolean }>) {
  const context = recyclingList.useListContext();
  const count = useTypingUsers().length;
  const lastCount = useRef(count);

  useEffect(() => {
    const list = enabled && context?.getRef();
    if (!list) return;
    if (lastCount.current === 0 && count > 0 && isAtEnd(list)) list.scrollToEnd({ animated: true });
    lastCount.current = count;
  }, [context, count, enabled]);

  return children;
}
