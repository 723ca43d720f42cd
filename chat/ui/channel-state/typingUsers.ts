import { useMemo } from 'react';
import type { ChannelState, ChatChannel, ChatUser, DravelChat } from '../../../clients/chat';
import { useChannelContext } from '../../root/contexts/ChannelContext';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useThreadContext } from '../../root/contexts/ThreadContext';
import { useStateStore } from '../../root/useStateStore';

export interface TypingFilter {
  client?: DravelChat;
  /** Absent for the channel itself. */
  threadId?: string;
  typing?: ChannelState['typing'];
}

/** The other people who are typing in one channel or thread. */
export function filterTypingUsers({ client, threadId, typing = {} }: TypingFilter): ChatUser[] {
  if (!client?.userId) return [];
  return Object.values(typing).flatMap((entry) =>
    entry?.user && entry.user.id !== client.userId && entry.parent_id === threadId ? entry.user : [],
  );
}

const selectTyping = ({ typing }: ChannelState) => typing;

export const useTypingRecord = (channel: ChatChannel) => useStateStore(channel.state, selectTyping);

export function useChannelTypingUsers(channel: ChatChannel, threadId?: string): ChatUser[] {
  const { client } = useChatContext();
  const typing = useTypingRecord(channel);
  return useMemo(() => filterTypingUsers({ client, threadId, typing }), [client, threadId, typing]);
}

/** Who is typing in the open thread, else in the screen's channel. */
export const useTypingUsers = () =>
  useChannelTypingUsers(useChannelContext().channel, useThreadContext().thread?.id);
