/*
 * Draws the row for a reminder that has a time: a bell, whether the reminder is set or overdue,
 * and the duration. The time left is read from the state of the context message's reminder, and a
 * prop can replace it. The wording then follows from whichever time was chosen.
 */
import { Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageContext } from '../../root/contexts/MessageContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useMessageReminder } from '../../root/state-hooks/useMessageReminder';
import { useStateStore } from '../../root/useStateStore';
import { finePrint, strongFinePrint } from '../../ui/textStyles';
import { META_ICON_SIZE, metaLine } from '../metaLine';
import { createLiftableStyles } from '../overlayStyles';

export interface MessageReminderHeaderProps {
  /** With false the reminder is overdue. */
  isReminderTimeLeft?: boolean;
  /**
   * In milliseconds, and negative once the reminder's time has passed.
   */
  timeLeftMs?: number;
}

export function MessageReminderHeader(props: MessageReminderHeaderProps) {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const { t } = useTranslationContext();
  const reminder = useMessageReminder(useMessageContext().message.id);
  // Without a reminder or a known time this is 0, which reads as overdue unless the props say
  // otherwise.
  const known = useStateStore(reminder?.state, (state) => state.timeLeftMs) ?? 0;
  // The order matters: the second default reads the time settled by the first. Given 7,200,000
  // alone, the row says that the reminder is set although the message may have none; 0 or less
  // makes it overdue.
  const { timeLeftMs = known, isReminderTimeLeft = timeLeftMs > 0 } = props;

  return (
    <View aria-label="Message Reminder Header" style={styles.container}>
      <icons.Bell size={META_ICON_SIZE} stroke={styles.time.color} />
      <Text style={styles.label}>
        {isReminderTimeLeft
          ? t('message.reminderSet.text', 'Reminder set')
          : t('message.reminderOverdue.text', 'Reminder overdue')}
      </Text>
      <Text aria-hidden style={styles.dot}>
        ·
      </Text>
      <Text style={styles.time}>{t('duration.messageReminder', { milliseconds: timeLeftMs })}</Text>
    </View>
  );
}

const useStyles = createLiftableStyles(({ messageItemView: { reminderHeader }, semantics }, ink) => {
  // Worked out once and shared by the three texts; the bell takes the colour of the time, after
  // the theme's changes.
  const color = ink(semantics.textPrimary);
  return {
    container: { ...metaLine, ...reminderHeader.container },
    label: { ...strongFinePrint, color, flexShrink: 1, ...reminderHeader.label },
    dot: { ...finePrint, color, ...reminderHeader.dot },
    time: { ...finePrint, color, flexShrink: 1, ...reminderHeader.time },
  };
});
