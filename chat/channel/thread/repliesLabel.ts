import type { Translator } from '../../root/i18n/translator';

export const repliesLabel = (t: Translator, replyCount = 0) =>
  replyCount === 1
    ? t('message.replies.one.label', '1 Reply')
    : t('message.replies.many.label', '{{ replyCount }} Replies', { replyCount });
