import type { Reaction } from '../../../clients/chat';

interface Change {
  prevReactions: Reaction[];
  reaction: Reaction;
  /** The one type that the list shows, if it is filtered. */
  reactionType?: string;
}

const isFilteredOut = ({ reaction, reactionType }: Change) =>
  reactionType !== undefined && reaction.type !== reactionType;

/** In a filtered list a person has one row at most; in a whole one, a row for each type. */
const withoutItsRow = ({ prevReactions, reaction, reactionType }: Change) =>
  prevReactions.filter(
    ({ type, user_id }) =>
      user_id !== reaction.user_id || (reactionType === undefined && type !== reaction.type),
  );

export const upsertReactionInList = (change: Change) =>
  isFilteredOut(change) ? change.prevReactions : [change.reaction, ...withoutItsRow(change)];

export const reconcileUpdatedReactionInList = (change: Change) =>
  isFilteredOut(change) ? withoutItsRow(change) : upsertReactionInList(change);

export const removeReactionFromList = (change: Change) =>
  isFilteredOut(change) ? change.prevReactions : withoutItsRow(change);
