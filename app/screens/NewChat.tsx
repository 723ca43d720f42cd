import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import type { ChatChannel, DravelChat } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { spaceKeyProps } from '../../platform';
import { TEXTS } from '../texts';
import { Bar } from '../ui/Bar';
import { Button } from '../ui/Button';
import { Lift } from '../ui/layout';
import { C } from '../ui/palette';
import { s } from '../ui/styles';
import { Err, P } from '../ui/text';
import { GroupNameField } from './GroupNameField';
import { useNewChat } from './useNewChat';

const texts = TEXTS.newChat;

interface NewChatProps {
  client: DravelChat;
  me: MeRecord;
  onBack: () => void;
  open: (channel: ChatChannel) => void;
}

/** One ticked person gives a direct chat, two or more a named group. */
export function NewChat({ client, me, onBack, open }: NewChatProps) {
  const chat = useNewChat(client, me.id, open);
  return (
    <Lift>
      <Bar title={texts.title} onBack={onBack} />
      <Err>{chat.error}</Err>
      <ScrollView keyboardShouldPersistTaps="handled">
        {chat.people?.map(({ id, name }) => (
          <TickRow
            key={id}
            name={name}
            ticked={chat.tickedIds.includes(id)}
            onPress={() => chat.toggle(id)}
          />
        ))}
        {chat.people?.length === 0 && (
          <View style={s.column}>
            <P center>{texts.nobody}</P>
          </View>
        )}
      </ScrollView>
      <View style={s.column}>
        {chat.isGroup && <GroupNameField name={chat.name} onChange={chat.setName} />}
        <Button
          label={chat.isGroup ? texts.makeGroup : texts.start}
          disabled={!chat.canStart}
          busy={chat.busy}
          onPress={chat.start}
        />
      </View>
    </Lift>
  );
}

function TickRow({ name, ticked, onPress }: { name?: string; ticked: boolean; onPress: () => void }) {
  return (
    <Pressable
      {...spaceKeyProps}
      role="checkbox"
      aria-label={name}
      aria-checked={ticked}
      onPress={onPress}
      style={s.row}
    >
      <Text style={[s.name, s.fill]}>{name}</Text>
      <Text style={styles.mark}>{ticked ? '✓' : '○'}</Text>
    </Pressable>
  );
}

const styles = StyleSheet.create({
  // The two characters may come from different fonts: a line of their own height keeps the row still. The box has no
  // height, or a phone with large text cuts them.
  mark: { minWidth: 32, fontSize: 22, lineHeight: 32, textAlign: 'center', color: C.maroon },
});
