import { StyleSheet, View } from 'react-native';
import type { Reminder } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { type MessageContextValue, useMessageContext } from '../../root/contexts/MessageContext';
import { useMessageReminder } from '../../root/stateHooks/useMessageReminder';
import { useStateStore } from '../../root/useStateStore';

export type MessageHeaderProps = Partial<Pick<MessageContextValue, 'alignment' | 'message'>>;

/** The rows above a bubble: its reminder, who pinned it, and the thread that it also stands in. */
export function MessageHeader(props: MessageHeaderProps) {
  const context = useMessageContext();
  const { alignment = context.alignment, message = context.message } = props;
  const { MessagePinnedHeader, SentToChannelHeader } = useComponentsContext();
  const reminder = useMessageReminder(message.id);
  if (!reminder && !message.pinned && !message.show_in_channel) return null;

  return (
    <View style={styles[alignment]}>
      {reminder && <MessageReminderHeaderSwitch reminder={reminder} />}
      {message.pinned && <MessagePinnedHeader message={message} />}
      {message.show_in_channel && <SentToChannelHeader />}
    </View>
  );
}

function MessageReminderHeaderSwitch({ reminder }: { reminder: Reminder }) {
  const { MessageReminderHeader, MessageSavedForLaterHeader } = useComponentsContext();
  const hasTime = useStateStore(reminder.state, ({ remind_at }) => typeof remind_at === 'number');
  return hasTime ? <MessageReminderHeader /> : <MessageSavedForLaterHeader />;
}

const styles = StyleSheet.create({ left: { alignItems: 'flex-start' }, right: { alignItems: 'flex-end' } });
