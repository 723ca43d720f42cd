import type { Message } from '../../../clients/chat';
import { useAnnounceOnShow } from '../../root/accessibility/useAnnounceOnShow';
import { type TranslationContextValue, useTranslationContext } from '../../root/i18n/TranslationContext';
import type { ReplyMode } from './ReplyBlock';

export interface ReplyComposerAnnouncerProps {
  message: Message;
  mode: ReplyMode;
}

const LONGEST = 120;

function shortened(text: string) {
  const characters = [...text];
  return characters.length > LONGEST ? `${characters.slice(0, LONGEST).join('').trimEnd()}…` : text;
}

function getAnnouncement({ message, mode }: ReplyComposerAnnouncerProps, t: TranslationContextValue['t']) {
  const text = shortened(message.text?.trim() ?? '');
  const user = message.user?.name;
  if (mode === 'edit') {
    return text
      ? t('reply.editingMessage.withText.accessibilityLabel', 'Editing message: {{text}}', { text })
      : t('reply.editingMessage.accessibilityLabel', 'Editing message');
  }
  if (!user) return undefined;
  return text
    ? t('reply.replying.withUserAndText.accessibilityLabel', 'Replying to {{user}}: {{text}}', { text, user })
    : t('reply.replying.withUser.accessibilityLabel', 'Replying to {{user}}', { user });
}

/** Tells a screen reader, once, what is being answered or edited. */
export function ReplyComposerAnnouncer(props: ReplyComposerAnnouncerProps) {
  const { t } = useTranslationContext();
  useAnnounceOnShow(true, getAnnouncement(props, t));
  return null;
}
