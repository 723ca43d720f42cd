/*
 * Shows what can be done with a chat: blocking the other person in a direct one; renaming, adding
 * people and leaving in a group. `ChatInfo` picks the view by the channel, and each view passes
 * its server calls through `useAction`, from which it takes `busy` and `error`. Blocking and
 * leaving are confirmed first and call `onLeft` only once the server call has succeeded.
 */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { UserAvatar, useChannelMembersState, useChannelName } from '../../chat';
import type { ChatChannel, DravelChat } from '../../clients/chat';
import type { MeRecord } from '../../clients/protocol';
import { useWhileShown } from '../../common';
import { TEXTS } from '../texts';
import { Bar } from '../ui/Bar';
import { Button } from '../ui/Button';
import { confirm } from '../ui/confirm';
import { List } from '../ui/List';
import { CentredPage, Lift } from '../ui/layout';
import { s } from '../ui/styles';
import { Err, Heading, P, Title } from '../ui/text';
import { useAction } from '../useAction';
import { leavingQuestion } from './askBeforeLeaving';
import { isDirect, useOtherPerson } from './directChat';
import { GroupNameField } from './GroupNameField';
import { NameRow } from './NameRow';
import { useOtherPeople } from './useOtherPeople';

interface ChatInfoProps {
  channel: ChatChannel;
  client: DravelChat;
  me: MeRecord;
  onBack: () => void;
  /** Called after blocking or leaving. */
  onLeft: () => void;
}

/** The page behind a chat's title. */
export function ChatInfo(props: ChatInfoProps) {
  const onLeft = useWhileShown(props.onLeft);
  // Two components rather than one with branches, since each view calls hooks of its own, and
  // hooks must run in the same order on every render.
  const Info = isDirect(props.channel) ? DirectChatInfo : GroupInfo;
  // `onLeft` has to stand after the spread: before it, the one in `props` would win.
  return <Info {...props} onLeft={onLeft} />;
}

/**
 * Until the other person is known, a general word stands for the name, and neither portrait nor
 * block button appears. A deactivated person keeps the portrait but cannot be blocked.
 */
function DirectChatInfo({ channel, client, onBack, onLeft }: ChatInfoProps) {
  const texts = TEXTS.about;
  const { busy, error, act } = useAction();
  const other = useOtherPerson(channel);
  const name = other?.name || TEXTS.someone;

  const askToBlock = (id: string) =>
    confirm({
      title: texts.blockTitle(name),
      message: texts.blockText,
      action: texts.block,
      // When blocking fails, `then` is skipped, so the page stays open.
      onConfirm: () => act(() => client.blockUser(id).then(onLeft)),
    });

  return (
    <View style={s.fill}>
      <Bar title={texts.title} onBack={onBack} />
      <CentredPage>
        <View style={s.portrait}>
          {other && <UserAvatar user={other} size="2xl" />}
          <Title>{name}</Title>
        </View>
        {other?.deactivated_at && <P center>{TEXTS.chat.lost}</P>}
        <Err>{error}</Err>
        {other && !other.deactivated_at && (
          <View style={s.apart}>
            <Button kind="danger" label={texts.block} busy={busy} onPress={() => askToBlock(other.id)} />
          </View>
        )}
      </CentredPage>
    </View>
  );
}

function useGroup({ channel, client, me, onLeft }: ChatInfoProps) {
  // Saving, adding and leaving share this one `useAction`, so a `busy` set by any of them disables
  // every add button.
  const { busy, error, act } = useAction();
  const members = useChannelMembersState(channel) ?? {};
  const savedName = useChannelName(channel) ?? '';
  const [typedName, setTypedName] = useState<string>();
  // Undefined means that nothing was typed, and the field follows the saved name. An emptied field
  // is '' and counts as typed, so the saved name does not spring back.
  const name = typedName ?? savedName;

  // Sends ' Trip ' as 'Trip'. A name of spaces alone does not get here, as the save button is
  // disabled for it.
  async function saveName() {
    await channel.updatePartial({ set: { name: name.trim() } });
    // Typing may go on during the save. If 'Trip' was sent and the field now holds 'Trip 2', the
    // newer text stays; otherwise the field goes back to following the saved name. A failed save
    // never reaches this line, so the typed text is kept.
    setTypedName((typed) => (typed === name ? undefined : typed));
  }

  // `addable` is checked against the whole member record, not the filtered list, so a deactivated
  // member is not offered again under the same id. It is empty while `people` is undefined.
  return {
    busy,
    error,
    name,
    setName: setTypedName,
    // Whoever was removed from Vinto stays in the record, and after joining again would be listed twice.
    members: Object.entries(members)
      .filter(([, { user }]) => !user?.deactivated_at)
      .map(([id, { user }]) => ({ id, name: id === me.id ? TEXTS.group.you : user?.name })),
    addable: useOtherPeople(client, me.id).people?.filter(({ id }) => !(id in members)) ?? [],
    saveName: () => act(saveName),
    add: (id: string) => act(() => channel.addMembers({ members: [id] })),
    askToLeave: () =>
      confirm({
        ...leavingQuestion(channel),
        // Leaving is removing one's own id from the channel.
        onConfirm: () => act(() => channel.removeMembers({ members: [me.id] }).then(onLeft)),
      }),
  };
}

function GroupInfo(props: ChatInfoProps) {
  const texts = TEXTS.group;
  const { busy, error, name, setName, members, addable, saveName, add, askToLeave } = useGroup(props);
  return (
    <Lift>
      <Bar title={texts.title} onBack={props.onBack} />
      <ScrollView contentContainerStyle={s.column} keyboardShouldPersistTaps="handled">
        <GroupNameField name={name} onChange={setName} />
        <Button kind="plain" label={texts.saveName} busy={busy} disabled={!name.trim()} onPress={saveName} />
        <Err>{error}</Err>
        <Heading>{texts.members}</Heading>
        <List label={texts.members}>
          {members.map((member) => (
            <NameRow key={member.id} name={member.name} />
          ))}
        </List>
        {addable.length > 0 && (
          <>
            <Heading>{texts.addSomeone}</Heading>
            <List label={texts.addSomeone}>
              {addable.map((person) => (
                <NameRow key={person.id} name={person.name}>
                  <Button kind="plain" label={texts.add} disabled={busy} onPress={() => add(person.id)} />
                </NameRow>
              ))}
            </List>
          </>
        )}
        <View style={s.apart}>
          <Button kind="danger" label={texts.leaveGroup} onPress={askToLeave} />
        </View>
      </ScrollView>
    </Lift>
  );
}
