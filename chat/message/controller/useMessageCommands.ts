/*
 * Builds the callbacks that the parts of a message use for attachment actions, threads, quotes and
 * reactions. They are made together in one memo that depends only on `getInputs`, and each asks it
 * for the message, settings and handlers when it is called, not when it was rendered. So the
 * callbacks keep their identity for as long as `getInputs` does. The reaction callback is taken
 * out of the set, because it alone is withheld from some messages.
 */
import { useMemo } from 'react';
import type { ChatChannel, ChatThread, Message } from '../../../clients/chat';
import { useChatContext } from '../../root/contexts/ChatContext';
import type { MessageActionHandlers, MessageContextValue } from '../../root/contexts/MessageContext';
import type { MessagesContextValue } from '../../root/contexts/MessagesContext';
import { useSceneOfMessage } from '../actions/useSceneOfMessage';
import { isErrorMessage } from '../helpers/messageTraits';
import type { MessageOperations } from '../useMessageOperations';

interface Inputs {
  handlers: MessageActionHandlers;
  message: Message;
  onThreadSelect?: (thread: ChatThread) => void;
  settings: MessageOperations &
    Pick<MessageContextValue, 'setQuotedMessage'> &
    Pick<MessagesContextValue, 'handleReaction' | 'selectReaction'> & { channel: ChatChannel };
}

/** What the parts of a message ask of its controller, apart from presses. */
export function useMessageCommands(inputs: Inputs) {
  const { client } = useChatContext();
  const getInputs = useSceneOfMessage({ ...inputs, client });

  const { toggleReaction, ...commands } = useMemo(
    () => ({
      // The name becomes the key of the data sent: `handleAction('choice', 'yes')` sends `{
      // choice: 'yes' }`. An answer with a message replaces the record, and one without removes
      // it.
      async handleAction(name: string, value: string) {
        const { message, settings } = getInputs();
        if (!message.id) return;
        const answer = await settings.channel.sendAction(message.id, { [name]: value });
        if (answer.message) settings.updateMessage(answer.message);
        else await settings.removeMessage({ id: message.id, parent_id: message.parent_id });
      },
      onOpenThread() {
        const { client, message, onThreadSelect, settings } = getInputs();
        onThreadSelect?.(client.threads.ensure({ channel: settings.channel, parentMessage: message }));
      },
      setQuotedMessage: (message: Message) => getInputs().settings.setQuotedMessage(message),
      async toggleReaction(type: string) {
        const { handlers, message, settings } = getInputs();
        // A `selectReaction` in the settings takes over completely: neither `handleReaction` nor
        // the toggle below runs then.
        if (settings.selectReaction) return settings.selectReaction(message)(type);
        settings.handleReaction?.(message, type);
        await handlers.handleToggleReaction(type);
      },
    }),
    [getInputs],
  );

  // Decided on every render and outside the memo, so a message that turns into an error loses its
  // reactions without new callbacks for the rest.
  const handleReaction = isErrorMessage(inputs.message) ? undefined : toggleReaction;
  return { ...commands, handleReaction };
}
