import { type PropsWithChildren, useContext, useMemo } from 'react';
import type { ClientPoll, Message } from '../../../clients/chat';
import { createScopedContext } from '../../root/contexts/scopedContext';

export interface PollContextValue {
  /** The message that carries the poll. */
  message: Message;
  poll: ClientPoll;
}

export interface PollPressProps {
  /** Takes the place of what a press would do. */
  onPress?: (press: PollContextValue) => void;
}

const PollContext = createScopedContext<PollContextValue>('PollContext');

export function PollContextProvider({ children, value }: PropsWithChildren<{ value: PollContextValue }>) {
  const { message, poll } = value;
  const steady = useMemo(() => ({ message, poll }), [message, poll]);
  return <PollContext value={steady}>{children}</PollContext>;
}

/** Never fails: outside a poll every field is absent. */
export const usePollContext = () => useContext(PollContext);

/** What a button does when pressed: the caller's handler, or else its own. */
export function usePollPress(onPress: PollPressProps['onPress'], ownHandler: () => void) {
  const context = usePollContext();
  return () => (onPress ? onPress(context) : ownHandler());
}
