import type { ChatChannel } from '../../clients/chat';
import { NOTICE_DURATION_MS } from '../root/constants';
import { useTranslationContext } from '../root/i18n/TranslationContext';
import { getNotificationErrorOptions } from '../root/notifications/getNotificationErrorOptions';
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
        options: {
          ...getNotificationErrorOptions(error),
          duration: NOTICE_DURATION_MS,
          severity: 'error',
          type: 'channel:jumpToFirstUnread:failed',
        },
        origin: { context: { feature: 'jumpToFirstUnread' }, emitter },
      });
      return false;
    }
  };
}
