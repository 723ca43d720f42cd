/*
 * Draws the pill that marks a new day between messages. One date gives two strings: the short one
 * on the screen, formatted under its own translation key, and a full calendar date as the label
 * for screen readers.
 */
import { Text, View } from 'react-native';
import { getCalendarDateStringForA11y, getDateString } from '../../root/i18n/dates';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useRedrawEachDay } from '../../root/view-hooks/useRedrawEachDay';
import { createStyles } from '../../theme/createStyles';
import { captionText, datePill } from './captionStyles';

export interface InlineDateSeparatorProps {
  /** A moment of the day that begins here. */
  date: Date;
}

export function InlineDateSeparator({ date: messageCreatedAt }: InlineDateSeparatorProps) {
  const styles = useStyles();
  const { t, tDateTimeParser, userLanguage } = useTranslationContext();
  // The date stays the same while its wording can depend on today, so the row must draw again when
  // the day changes even though no prop has.
  useRedrawEachDay();
  const spoken = getCalendarDateStringForA11y({ messageCreatedAt, tDateTimeParser, userLanguage });
  return (
    <View style={styles.container} testID="date-separator">
      <Text aria-label={spoken} style={styles.text}>
        {getDateString({
          messageCreatedAt,
          t,
          tDateTimeParser,
          timestampTranslationKey: 'timestamp.InlineDateSeparator',
        })}
      </Text>
    </View>
  );
}

const useStyles = createStyles(({ inlineDateSeparator, semantics }) => ({
  container: { ...datePill(semantics), ...inlineDateSeparator.container },
  text: { ...captionText(semantics), ...inlineDateSeparator.text },
}));
