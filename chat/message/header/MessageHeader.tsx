/*
 * Decides which rows stand above a bubble and stacks them on the side to which the message is
 * aligned. Each decision comes from the message in context or from its reminder unless a prop
 * replaces it, and with no row to show nothing is drawn, not even the container. The rows
 * themselves are taken from the components context, so an app can put its own in their place.
 */
import { StyleSheet, View } from 'react-native';
import type { Reminder } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { withInputs } from '../../root/contexts/withInputs';
import { useMessageReminder } from '../../root/state-hooks/useMessageReminder';
import { useStateStore } from '../../root/useStateStore';

export interface MessageHeaderProps extends Partial<Pick<MessageContextValue, 'alignment' | 'message'>> {
  reminder?: Reminder;
  shouldShowPinnedHeader?: boolean;
  shouldShowSentToChannelHeader?: boolean;
}

/** The rows above a bubble: its reminder, who pinned it, and the thread that it also stands in. */
export function MessageHeader(props: MessageHeaderProps) {
  const { alignment, message } = withInputs(useMessageContext(), props);
  const { MessagePinnedHeader, SentToChannelHeader } = useComponentsContext();
  // The reminder is looked up by the id of the message chosen above, so a message given as a prop
  // brings its own reminder and flags.
  const { reminder, shouldShowPinnedHeader, shouldShowSentToChannelHeader } = withInputs(
    {
      reminder: useMessageReminder(message.id),
      shouldShowPinnedHeader: message.pinned,
      shouldShowSentToChannelHeader: message.show_in_channel,
    },
    props,
  );
  // This must stay below the hooks, because React needs them to run in the same order on each
  // draw.
  if (!reminder && !shouldShowPinnedHeader && !shouldShowSentToChannelHeader) return null;

  return (
    <View style={styles[alignment]}>
      {reminder && <MessageReminderHeaderSwitch reminder={reminder} />}
      {shouldShowPinnedHeader && <MessagePinnedHeader message={message} />}
      {shouldShowSentToChannelHeader && <SentToChannelHeader />}
    </View>
  );
}

function MessageReminderHeaderSwitch({ reminder }: { reminder: Reminder }) {
  const { MessageReminderHeader, MessageSavedForLaterHeader } = useComponentsContext();
  // The check is on the type and not on truthiness, so even a time of 0 counts as a time. A
  // reminder without a number is shown as saved for later, and changes over when an update brings
  // a time.
  const hasTime = useStateStore(reminder.state, ({ remind_at }) => typeof remind_at === 'number');
  return hasTime ? <MessageReminderHeader /> : <MessageSavedForLaterHeader />;
}

/**
 * The keys are the values of alignment, which picks its style by name.
 */
const styles = StyleSheet.create({ left: { alignItems: 'flex-start' }, right: { alignItems: 'flex-end' } });
