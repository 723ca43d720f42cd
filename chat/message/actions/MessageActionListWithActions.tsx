/*
 * Works out the entries of a message's menu and hands them to the MessageActionList in use. The
 * app's messageActions come before the default chooser, and a chooser that is a function gets the
 * ready entries together with the message's situation.
 */
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useMessagesContext } from '../../root/contexts/MessagesContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { isErrorMessage } from '../helpers/messageTraits';
import { useMessageOperations } from '../useMessageOperations';
import { messageActions, useMessageActions } from './messageActions';

function useChosenActions() {
  const choose = useMessagesContext().messageActions ?? messageActions;
  const { dismissOverlay, isMyMessage, message } = useMessageContext();
  const { thread } = useThreadContext();
  const { updateMessage } = useMessageOperations();
  const ownCapabilities = useOwnCapabilitiesContext();
  const entries = useMessageActions();

  // An array is taken as it stands, without looking at the situation. The check comes after the
  // hooks, so that switching between array and function does not change their order.
  if (Array.isArray(choose)) return choose;
  return choose({
    ...entries,
    dismissOverlay,
    error: isErrorMessage(message),
    isMyMessage,
    isThreadMessage: Boolean(thread || message.parent_id),
    message,
    ownCapabilities,
    updateMessage,
  });
}

/** The menu of the nearest message. */
export function MessageActionListWithActions() {
  const { MessageActionList } = useComponentsContext();
  return <MessageActionList messageActions={useChosenActions()} />;
}
