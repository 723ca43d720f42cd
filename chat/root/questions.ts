/*
 * Puts a yes-or-no question to the user as a system alert: `askToBlock` words it for one user and
 * leaves the showing to `ask`.
 */
import type { ChatUser } from '../../clients/chat';
import { type AlertButton, showAlert } from '../../platform';
import type { Translator } from './i18n/translator';

/** The system alert with "Cancel" and one button that goes ahead. */
export function ask(t: Translator, title: string, text: string, confirm: AlertButton) {
  showAlert(title, text, [{ style: 'cancel', text: t('common.cancel.label', 'Cancel') }, confirm]);
}

/**
 * An empty or missing name gives way to the id, and a missing user to an empty text, so the title
 * then ends after "Block".
 */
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
