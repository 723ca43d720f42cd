import { useEffect, useRef, useState } from 'react';
import type { ChatChannel, DravelChat } from '../../clients/chat';
import { useAction } from '../useAction';
import { useOtherPeople } from './useOtherPeople';

const newGroupId = () =>
  `g${Date.now().toString(36)}${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;

export function useNewChat(client: DravelChat, myId: string, open: (channel: ChatChannel) => void) {
  const { busy, error, act, showFailure } = useAction();
  const people = useOtherPeople(client, myId, showFailure);
  const [tickedIds, setTickedIds] = useState<string[]>([]);
  const [name, setName] = useState('');
  const isGroup = tickedIds.length > 1;

  // On a slow line the member may have gone elsewhere by the time the chat exists.
  const isShown = useRef(true);
  useEffect(() => {
    isShown.current = true;
    return () => {
      isShown.current = false;
    };
  }, []);

  const toggle = (id: string) =>
    setTickedIds((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]));

  const start = () =>
    act(async () => {
      const members = [myId, ...tickedIds].map((user_id) => ({ user_id }));
      const channel = isGroup
        ? client.channel('messaging', newGroupId(), { members, custom: { name: name.trim() } })
        : client.channel('messaging', undefined, { members });
      await channel.watch();
      if (isShown.current) open(channel);
    });

  const canStart = isGroup ? name.trim() !== '' : tickedIds.length === 1;
  return { people, tickedIds, toggle, isGroup, name, setName, canStart, start, busy, error };
}
