/*
 * Works out which reactions to the nearest message are the current user's, by joining the
 * message's own list with the user's entries among its latest ones.
 */
import { useMemo } from 'react';
import { useChatContext } from '../../root/contexts/ChatContext';
import { useMessageContext } from '../../root/contexts/MessageContext';

/** The types of the user's reactions to the nearest message; none outside a message. */
export function useMessageOwnReactions(): string[] {
  const { userId } = useChatContext().client;
  const { message } = useMessageContext();
  const latest = message?.latest_reactions;
  const own = message?.own_reactions;
  return useMemo(() => {
    const reactions = [...(own ?? []), ...(latest ?? []).filter(({ user }) => user?.id === userId)];
    // A type found in both lists counts once: own like, with latest like and sad from the same
    // user, gives like and sad.
    return [...new Set(reactions.map(({ type }) => type))];
  }, [latest, own, userId]);
}

export const useHasOwnReaction = (type: string) => useMessageOwnReactions().includes(type);
