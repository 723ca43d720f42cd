import { useMemo } from 'react';
import { type GroupStyleParams, getGroupStyle, type MessageGroupStyle } from './groupStyles';
import { getDateSeparatorValue } from './separators';

interface Params extends Omit<GroupStyleParams, 'nextMessageDateSeparatorDate'> {
  getMessageGroupStyle?: (params: GroupStyleParams) => MessageGroupStyle[];
  noGroupByUser?: boolean;
}

/** The list keeps its identity while it says the same, so a new neighbour alone redraws no message. */
export function useMessageGroupStyles({ getMessageGroupStyle, noGroupByUser, ...params }: Params) {
  const nextMessageDateSeparatorDate = getDateSeparatorValue({
    message: params.nextMessage,
    previousMessage: params.message,
  });
  const getStyle = getMessageGroupStyle ?? getGroupStyle;
  const names = noGroupByUser ? '' : getStyle({ ...params, nextMessageDateSeparatorDate }).join();
  return useMemo(() => (names ? (names.split(',') as MessageGroupStyle[]) : []), [names]);
}
