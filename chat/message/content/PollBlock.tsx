import type { Message } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useChatContext } from '../../root/contexts/ChatContext';

/** Draws nothing for a poll that the client does not hold. */
export function PollBlock({ message }: { message: Message }) {
  const { Poll } = useComponentsContext();
  const poll = useChatContext().client.polls.fromState(message.poll_id);
  return poll ? <Poll message={message} poll={poll} /> : null;
}
