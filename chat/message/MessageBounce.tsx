import { useEffect, useEffectEvent } from 'react';
import type { Message } from '../../clients/chat';
import { showAlert } from '../../platform';
import { useMessageComposerAPIContext } from '../root/contexts/MessageComposerContext';
import { useMessageContext } from '../root/contexts/MessageContext';
import { withInputs } from '../root/contexts/withInputs';
import { useTranslationContext } from '../root/i18n/TranslationContext';
import { type MessageOperations, useMessageOperations } from './useMessageOperations';

export interface MessageBounceWithContextProps
  extends Pick<MessageOperations, 'removeMessage' | 'retrySendMessage'> {
  message: Message;
  setEditingState: (message: Message) => void;
  /** Is told false however the dialog ends, so that the next press can open it again. */
  setIsBounceDialogOpen?: (isOpen: boolean) => void;
}

export type MessageBounceProps = Partial<MessageBounceWithContextProps>;

/** Asks, in a system alert, what is to become of a message that the service bounced. */
export function MessageBounceWithContext(props: MessageBounceWithContextProps) {
  const { message, removeMessage, retrySendMessage, setEditingState, setIsBounceDialogOpen } = props;
  const { t } = useTranslationContext();

  const close = () => setIsBounceDialogOpen?.(false);
  const choose = (action: (message: Message) => unknown) => async () => {
    close();
    try {
      await action(message);
    } catch (error) {
      console.warn('The choice for a bounced message failed:', error);
    }
  };

  const ask = useEffectEvent(() =>
    showAlert(
      t('message.bounce.title', 'Are you sure?'),
      t(
        'message.bounce.text',
        'Consider how your comment might make others feel and be sure to follow our Community Guidelines',
      ),
      [
        { onPress: choose(retrySendMessage), text: t('message.bounce.sendAnyway.label', 'Send Anyway') },
        { onPress: choose(setEditingState), text: t('message.editMessage.label', 'Edit Message') },
        { onPress: choose(removeMessage), text: t('message.deleteMessage.label', 'Delete Message') },
      ],
      { cancelable: true, onDismiss: close },
    ),
  );
  // Strict mode starts an effect twice, and a system alert cannot be taken back: so only the start that stays asks.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another wording is asked about anew
  useEffect(() => {
    const timer = setTimeout(ask);
    return () => clearTimeout(timer);
  }, [message.cid, message.text, message.type]);
  return null;
}

export function MessageBounce(props: MessageBounceProps) {
  const { message } = useMessageContext();
  const { removeMessage, retrySendMessage } = useMessageOperations();
  const { setEditingState } = useMessageComposerAPIContext();
  const context = { message, removeMessage, retrySendMessage, setEditingState };
  return <MessageBounceWithContext {...withInputs(context, props)} />;
}
