import type { Message } from '../../../clients/chat';
import { Poll } from '../../polls/card/Poll';
import { useChatContext } from '../../root/contexts/ChatContext';

/** Draws nothing for a poll that the client does not hold. */
export function PollBlock({ message }: { message: Message }) {
  const poll = useChatContext().client.polls.fromState(message.poll_id);
  // The key keeps a reused row from handing an open dialog to another poll.
  return poll ? <Poll key={poll.id} message={message} poll={poll} /> : null;
}
