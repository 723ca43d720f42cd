/*
 * Follows the client's reminder for one message, undefined while there is none.
 */
import { useChatContext } from '../contexts/ChatContext';
import { useStateStore } from '../useStateStore';

export function useMessageReminder(messageId: string) {
  return useStateStore(useChatContext().client.reminders.state, ({ reminders }) => reminders.get(messageId));
}
