import type { ChatChannel } from '../../clients/chat';
import { useTranslationContext } from '../root/i18n/TranslationContext';
import { failureOptions } from '../root/notifications/getNotificationErrorOptions';
import { useNotificationApi } from '../root/notifications/useNotificationApi';
import { DEFAULT_HIGHLIGHT_DURATION } from './useMessageListFocus';

/** The jump never rejects: a failure becomes a notification from `emitter`, and the result false. */
export function useJumpToFirstUnread(emitter: string) {
  const { addNotification } = useNotificationApi();
  const { t } = useTranslationContext();

  return async ({ messagePaginator }: ChatChannel) => {
    try {
      await messagePaginator.jumpToTheFirstUnreadMessage({ focusSignalTtlMs: DEFAULT_HIGHLIGHT_DURATION });
      return true;
    } catch (error) {
      addNotification({
        message: t('channel.jumpToFirstUnreadFailed.error', 'Failed to jump to the first unread message'),
        options: failureOptions('channel:jumpToFirstUnread:failed', error),
        origin: { context: { feature: 'jumpToFirstUnread' }, emitter },
      });
      return false;
    }
  };
}
