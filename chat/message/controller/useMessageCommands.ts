import { useMemo, useState } from 'react';
import type { ChatChannel, ChatThread, Message } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import type { MessageActionHandlers } from '../../root/contexts/MessageContext';
import type { MessagesContextValue } from '../../root/contexts/MessagesContext';
import { useStableCallback } from '../../root/useStableCallback';
import { isErrorMessage } from '../helpers/messageTraits';
import type { MessageOperations } from '../useMessageOperations';

interface Inputs {
  channel: ChatChannel;
  handlers: MessageActionHandlers;
  message: Message;
  onThreadSelect?: (thread: ChatThread) => void;
  operations: MessageOperations;
  settings: Pick<MessagesContextValue, 'handleReaction' | 'selectReaction'>;
}

/** What the parts of a message ask of its controller, apart from presses. */
export function useMessageCommands(inputs: Inputs) {
  const { client } = useChatContext();
  const getInputs = useStableCallback(() => ({ ...inputs, client }));

  const [{ handleAction, onOpenThread, toggleReaction }] = useState(() => ({
    async handleAction(name: string, value: string) {
      const { channel, message, operations } = getInputs();
      if (!message.id) return;
      const answer = await channel.sendAction(message.id, { [name]: value });
      if (answer.message) operations.updateMessage(answer.message);
      else await operations.removeMessage({ id: message.id, parent_id: message.parent_id });
    },
    onOpenThread() {
      const { channel, client, message, onThreadSelect } = getInputs();
      onThreadSelect?.(client.threads.ensure({ channel, parentMessage: message }));
    },
    async toggleReaction(type: string) {
      const { handlers, message, settings } = getInputs();
      settings.handleReaction?.(message, type);
      await handlers.handleToggleReaction(type);
    },
  }));

  const { message } = inputs;
  const { selectReaction } = inputs.settings;
  const handleReaction = useMemo(() => {
    if (isErrorMessage(message)) return undefined;
    return selectReaction ? selectReaction(message) : toggleReaction;
  }, [message, selectReaction, toggleReaction]);

  return { handleAction, handleReaction, onOpenThread };
}
