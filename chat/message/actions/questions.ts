import type { ChatUser } from '../../../clients/chat';
import { type AlertButton, showAlert } from '../../../platform';
import type { Translator } from '../../root/i18n/translator';

function ask(t: Translator, title: string, text: string, confirm: AlertButton) {
  showAlert(title, text, [{ style: 'cancel', text: t('common.cancel.label', 'Cancel') }, confirm]);
}

export const askToDelete = (t: Translator, onPress: () => unknown) =>
  ask(
    t,
    t('message.deleteMessage.label', 'Delete Message'),
    t('message.deleteMessageConfirm.text', 'Are you sure you want to permanently delete this message?'),
    { onPress, style: 'destructive', text: t('message.deleteMessageConfirm.label', 'Delete') },
  );

export const askToFlag = (t: Translator, onPress: () => unknown) =>
  ask(
    t,
    t('message.flagMessage.label', 'Flag Message'),
    t(
      'message.flagMessageConfirm.text',
      'Do you want to send a copy of this message to a moderator for further investigation?',
    ),
    { onPress, style: 'default', text: t('message.flagMessageConfirm.label', 'Flag') },
  );

export const askToBlock = (t: Translator, user: ChatUser | undefined, onPress: () => unknown) =>
  ask(
    t,
    t('message.blockUserConfirm.title', 'Block {{ name }}', { name: user?.name || user?.id || '' }),
    t(
      'message.blockUserConfirm.text',
      "They won't be able to message or call you. You can unblock them later.",
    ),
    { onPress, style: 'destructive', text: t('message.blockUserConfirm.label', 'Block') },
  );
