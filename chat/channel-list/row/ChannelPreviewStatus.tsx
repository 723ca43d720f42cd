/*
 * Shows when a row's last message was written, with a separate wording for screen readers. Both
 * texts start from the same converted date. The visible one comes from the caller's formatter if
 * there is one, and otherwise from the translated date format.
 */
import { Text } from 'react-native';
import type { ChatChannel, Message } from '../../../clients/chat';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { convertTimestampToDate, getCalendarDateStringForA11y, getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useRedrawEachDay } from '../../root/view-hooks/useRedrawEachDay';
import { createStyles } from '../../theme/createStyles';
import { smallText } from '../../ui/textStyles';

export interface ChannelPreviewStatusProps {
  /** For an app's own piece. */
  channel?: ChatChannel;
  /**
   * Only `toString` is needed of the result, so a formatter may return a string or a date
   * library's object.
   */
  formatLatestMessageDate?: (date: Date) => { toString(): string };
  lastMessage?: Pick<Message, 'created_at'>;
}

/** When the last message was written. */
export function ChannelPreviewStatus({ formatLatestMessageDate, lastMessage }: ChannelPreviewStatusProps) {
  const styles = useStyles();
  const { t, tDateTimeParser, userLanguage } = useTranslationContext();
  // Wording such as "Yesterday" goes out of date at midnight although no prop changes.
  useRedrawEachDay();
  const date = convertTimestampToDate(lastMessage?.created_at);
  const time = { messageCreatedAt: date, tDateTimeParser };
  // `LT` is the locale's short time, so a message from today is read out by its time.
  const spoken = getCalendarDateStringForA11y({
    ...time,
    calendarFormatOverrides: { sameDay: 'LT' },
    userLanguage,
  });
  const label = useA11yLabel('channelPreview.lastMessage.accessibilityLabel', { date: spoken });

  // Stands after the hooks, which have to run without a message too.
  if (!date) return null;
  return (
    <Text accessibilityLabel={label} style={styles.date} testID="channel-preview-timestamp">
      {formatLatestMessageDate?.(date).toString() ??
        getDateString({ ...time, t, timestampTranslationKey: 'timestamp.ChannelPreviewStatus' })}
    </Text>
  );
}

const useStyles = createStyles(({ channelPreview, semantics }) => ({
  date: { ...smallText, color: semantics.textTertiary, ...channelPreview.date },
}));
