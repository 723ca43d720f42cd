/*
 * Sums up the raw reactions of a message for display. Each reaction group becomes one summary if
 * it has a count and a supported type; the latest reactions add names to it, and the user's own
 * ones mark it. The summaries are then sorted and counted, and the result is remembered until an
 * input changes.
 */
import { useMemo } from 'react';
import type { Message } from '../../clients/chat';
import { useChatContext } from '../root/contexts/ChatContext';
import type { ReactionSummary } from '../root/contexts/MessageContext';
import { type MessagesContextValue, useMessagesContext } from '../root/contexts/MessagesContext';
import { convertTimestampToDate } from '../root/i18n/dates';

type Reactions = Pick<Message, 'latest_reactions' | 'own_reactions' | 'reaction_groups'>;
type SupportedReactions = MessagesContextValue['supportedReactions'];

export interface ProcessedReactions {
  existingReactions: ReactionSummary[];
  hasReactions: boolean;
  totalReactionCount: number;
}

/** The type that was given first stands first. */
export function defaultReactionsSort(a: ReactionSummary, b: ReactionSummary): number {
  if (a.firstReactionAt && b.firstReactionAt)
    return a.firstReactionAt.getTime() - b.firstReactionAt.getTime();
  // Without both dates the names of the types decide. The fixed locale keeps that order
  // independent of the phone's language.
  return a.type.localeCompare(b.type, 'en');
}

function summarize(
  { latest_reactions = [], own_reactions = [], reaction_groups = {} }: Reactions,
  supportedReactions: SupportedReactions,
  userId?: string,
): ReactionSummary[] {
  // The flatMap lets a type vanish by returning an empty array, while a summary is kept as it is.
  return Object.entries(reaction_groups).flatMap(([type, { count, first_reaction_at, last_reaction_at }]) => {
    const supported = supportedReactions?.find((reaction) => reaction.type === type);
    if (!count || !supported) return [];
    const latest = latest_reactions.filter((reaction) => reaction.type === type);
    // A user without a name is listed by id. Whoever has neither is left out, and so counts as
    // unlisted below.
    const latestReactedUserNames = latest.map(({ user }) => user.name || user.id).filter(Boolean);
    return {
      count,
      firstReactionAt: convertTimestampToDate(first_reaction_at) ?? null,
      Icon: supported.Icon,
      lastReactionAt: convertTimestampToDate(last_reaction_at) ?? null,
      latestReactedUserNames,
      own: own_reactions.some((own) => own.type === type) || latest.some(({ user }) => user.id === userId),
      type,
      unlistedReactedUserCount: count - latestReactedUserNames.length,
    };
  });
}

/** The reactions of a message that can be shown, one summary for each type. */
export function useProcessReactions({
  latest_reactions,
  own_reactions,
  reaction_groups,
  sortReactions = defaultReactionsSort,
  supportedReactions,
}: Reactions & {
  /**
   * Should keep its identity: a new function on each draw would sum up and sort anew each time.
   */
  sortReactions?: typeof defaultReactionsSort;
  supportedReactions?: SupportedReactions;
}): ProcessedReactions {
  const { userId } = useChatContext().client;
  const offered = useMessagesContext().supportedReactions;
  // A list given by the caller replaces the one of the messages context; the two are not merged.
  const supported = supportedReactions ?? offered;
  return useMemo(() => {
    // The array is new, so sorting it in place below changes no record of the message. The total
    // covers only the types that are shown.
    const summaries = summarize({ latest_reactions, own_reactions, reaction_groups }, supported, userId);
    return {
      existingReactions: summaries.sort(sortReactions),
      hasReactions: summaries.length > 0,
      totalReactionCount: summaries.reduce((sum, { count }) => sum + count, 0),
    };
  }, [latest_reactions, own_reactions, reaction_groups, sortReactions, supported, userId]);
}
