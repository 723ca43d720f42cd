import { useState } from 'react';
import type { ChatChannel, DravelChat } from '../../clients/chat';
import { useWhileShown } from '../../common';
import { useAction } from '../useAction';
import { useOtherPeople } from './useOtherPeople';

const newGroupId = () =>
  `g${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;

/** The id lasts as long as the choice: a second try after a lost answer must not make a second group. */
const choiceOf = (tickedIds: string[], name: string) => ({ tickedIds, name, groupId: newGroupId() });

export function useNewChat(client: DravelChat, myId: string, open: (channel: ChatChannel) => void) {
  const { busy, error, act } = useAction();
  const others = useOtherPeople(client, myId);
  const [{ name, groupId, ...choice }, setChoice] = useState(() => choiceOf([], ''));
  // Whoever has meanwhile been removed from Vinto has no row left in which to untick them.
  const tickedIds = choice.tickedIds.filter((ticked) => others.people?.some(({ id }) => id === ticked));
  const openIfShown = useWhileShown(open);
  const isGroup = tickedIds.length > 1;

  const setName = (next: string) => setChoice((before) => choiceOf(before.tickedIds, next));
  const toggle = (id: string) =>
    setChoice(({ tickedIds: ids, name }) =>
      choiceOf(ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id], name),
    );

  const start = () =>
    act(async () => {
      const members = [myId, ...tickedIds].map((user_id) => ({ user_id }));
      const channel = isGroup
        ? client.channel('messaging', groupId, { members, custom: { name: name.trim() } })
        : client.channel('messaging', undefined, { members });
      await channel.watch();
      openIfShown(channel);
    });

  const canStart = isGroup ? name.trim() !== '' : tickedIds.length === 1;
  return {
    people: others.people,
    tickedIds,
    toggle,
    isGroup,
    name,
    setName,
    canStart,
    start,
    busy,
    error: error || others.error,
  };
}
