/*
 * Two pills serve a segmented list: one for a single reaction type and one that counts the types
 * left over. Both pass their press props through getPillHandlers and draw inside
 * ReactionListItemWrapper. They differ in the type they hand over: the first names its own, so the
 * sheet opens on it, while the second names none and opens the sheet on all.
 */
import { Text } from 'react-native';
import type { ReactionSummary } from '../../root/contexts/MessageContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useTheme } from '../../theme/ThemeContext';
import { ReactionIcon, useCountStyles, YouReacted } from './pillContent';
import { ReactionListItemWrapper } from './ReactionListItemWrapper';
import { getPillHandlers, type PillPressProps, type SupportedReactionsProps } from './reactionList';

/**
 * The press props are optional, and a press whose handler is missing does nothing.
 */
export interface ReactionListItemProps extends PillPressProps, SupportedReactionsProps {
  reaction: ReactionSummary;
  /** Marks the user's own reaction. */
  selected?: boolean;
  showCount?: boolean;
}

/** The pill of one reaction type. */
export function ReactionListItem({
  reaction,
  selected = false,
  showCount = true,
  supportedReactions,
  ...presses
}: ReactionListItemProps) {
  // The same text style serves the count of a type and the "+2" of the leftover pill, so both look
  // alike in a row.
  const counts = useCountStyles();
  const { icon } = useTheme().theme.messageItemView.reactionListItem;
  return (
    <ReactionListItemWrapper
      {...getPillHandlers(presses, reaction.type)}
      accessibilityState={{ selected }}
      role="button"
      selected={selected}
      testID="reaction-list-item"
    >
      <ReactionIcon {...icon} supportedReactions={supportedReactions} type={reaction.type} />
      {showCount && <Text style={counts.segmented}>{reaction.count}</Text>}
      {selected && <YouReacted />}
    </ReactionListItemWrapper>
  );
}

/**
 * It takes no `reaction`, as it stands for several types at once.
 */
export interface ReactionListCountItemProps extends PillPressProps {
  /** The number of reaction types that have no pill of their own. */
  count?: number;
  selected?: boolean;
}

export function ReactionListCountItem({ count, selected, ...presses }: ReactionListCountItemProps) {
  const counts = useCountStyles();
  const { t } = useTranslationContext();
  // Zero and undefined both draw nothing, so a list can render this pill without checking whether
  // types are left over. It comes after the hooks to keep their order stable.
  if (!count) return null;
  // The label replaces the bare number for screen readers, which would otherwise read only
  // something like "+2".
  return (
    <ReactionListItemWrapper
      {...getPillHandlers(presses)}
      aria-label={t('message.reactionList.more.accessibilityLabel', 'Reaction List Item')}
      selected={selected}
    >
      <Text style={counts.segmented}>+{count}</Text>
    </ReactionListItemWrapper>
  );
}
