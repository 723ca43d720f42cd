/*
 * Each given reaction becomes a ReactionListItem taken from the components context, so a
 * replacement set there is used in both the top and the bottom list.
 */
import { useComponentsContext } from '../../root/components/ComponentsContext';
import type { ReactionSummary } from '../../root/contexts/MessageContext';
import type { useReactionList } from './reactionList';

interface TypePillsProps {
  list: ReturnType<typeof useReactionList>;
  /**
   * Kept apart from `list.reactions`, because a caller passes just a part of them: the first four,
   * or one row.
   */
  reactions: ReactionSummary[];
}

/** One row of a segmented list. */
export function TypePills({ list: { presses, showCount, supportedReactions }, reactions }: TypePillsProps) {
  const { ReactionListItem } = useComponentsContext();
  return reactions.map((reaction) => (
    <ReactionListItem
      key={reaction.type}
      {...presses}
      reaction={reaction}
      selected={reaction.own}
      showCount={showCount}
      supportedReactions={supportedReactions}
    />
  ));
}
