import type { Message } from '../../../clients/chat';

/** A fingerprint: messages with equal ones draw the same. */
export function stringifyMessage({
  includeReactions = true,
  message,
}: {
  includeReactions?: boolean;
  message: Message;
}): string {
  const { latest_reactions, own_reactions, reaction_groups, ...withoutReactions } = message;
  return JSON.stringify(includeReactions ? message : withoutReactions);
}

// The client keeps an unchanged message the identical object, so fingerprints are seldom taken.
const drawsTheSame = (includeReactions: boolean) => (previous?: Message, next?: Message) => {
  if (previous === next) return true;
  if (!previous || !next) return false;
  return (
    stringifyMessage({ includeReactions, message: previous }) ===
    stringifyMessage({ includeReactions, message: next })
  );
};

export const checkMessageEquality = drawsTheSame(true);

/** A quote shows no reactions. */
export const checkQuotedMessageEquality = drawsTheSame(false);
