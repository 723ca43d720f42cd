/*
 * Words the two questions that come before deleting and flagging. The given work is attached to
 * the confirming button alone, and that button's style marks deletion as destructive and flagging
 * as ordinary.
 */
import type { Translator } from '../../root/i18n/translator';
import { ask } from '../../root/questions';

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
