import { useMemo } from 'react';
import { useRedrawEachDay } from '../../root/view-hooks/useRedrawEachDay';
import { type DateSeparatorParams, getDateSeparatorValue } from './separators';

export function useMessageDateSeparator({
  hideDateSeparators,
  message,
  previousMessage,
}: DateSeparatorParams) {
  const today = useRedrawEachDay();
  // biome-ignore lint/correctness/useExhaustiveDependencies: in another time zone a day begins at another message
  return useMemo(
    () => getDateSeparatorValue({ hideDateSeparators, message, previousMessage }),
    [hideDateSeparators, message, previousMessage, today],
  );
}
