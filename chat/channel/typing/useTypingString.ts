import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useTypingUsers } from '../../ui/channel-state/typingUsers';

/** One line that says who is typing here; empty when nobody is. */
export function useTypingString(): string {
  const { t } = useTranslationContext();
  const [first, ...others] = useTypingUsers();
  if (!first) return '';
  const name = first.name || first.id;
  if (others.length === 0)
    return t('channelPreview.typing.withUser.label', '{{ user }} is typing', { user: name });
  return t(
    'messageList.typing.withMoreUsers.label',
    '{{ firstUser }} and {{ nonSelfUserLength }} more are typing',
    {
      firstUser: name,
      nonSelfUserLength: others.length,
    },
  );
}
