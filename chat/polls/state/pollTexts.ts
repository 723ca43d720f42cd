/*
 * Turns a vote count or a message's timestamp into the text to draw, through the translator and
 * date parser of the translation context.
 */
import { useMemo } from 'react';
import type { TimestampNS } from '../../../clients/chat';
import { getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';

/**
 * A missing count reads as 0, which takes the plural default in English: "0 votes".
 */
export function useVoteCountText(count = 0): string {
  const { t } = useTranslationContext();
  return t('poll.votes.text', {
    count,
    defaultValue_one: '{{count}} vote',
    defaultValue_other: '{{count}} votes',
  });
}

export function useVoteDate(messageCreatedAt: TimestampNS) {
  const { t, tDateTimeParser } = useTranslationContext();
  return useMemo(
    () =>
      getDateString({ messageCreatedAt, t, tDateTimeParser, timestampTranslationKey: 'timestamp.PollVote' }),
    [messageCreatedAt, t, tDateTimeParser],
  );
}
