import { useState } from 'react';
import type { Message } from '../../../clients/chat';
import { useStableCallback } from '../../root/useStableCallback';
import { dateOf, isSameDay } from './separators';

export interface TopOfScreen {
  /** The very first message of the chat is on screen. */
  isAtOldestMessage: boolean;
  topVisibleMessage?: Message;
}

/** The day of the topmost message; none at the oldest one, whose own day separator is on screen. */
export function useStickyHeaderDate() {
  const [stickyHeaderDate, setDate] = useState<Date>();

  const updateStickyHeaderDate = useStableCallback(
    ({ isAtOldestMessage, topVisibleMessage }: TopOfScreen) => {
      const date = topVisibleMessage?.type === 'deleted' ? undefined : dateOf(topVisibleMessage);
      if (isAtOldestMessage) setDate(undefined);
      else if (date && !isSameDay(date, stickyHeaderDate)) setDate(date);
    },
  );

  return { stickyHeaderDate, updateStickyHeaderDate };
}
