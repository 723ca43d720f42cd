/*
 * A single pill sums up all reactions of a message: icons for the leading types, then the total.
 * The outer component gathers list and press handlers from the contexts and combines them with its
 * props, and the inner one draws from props alone. A press goes through getPillHandlers without a
 * reaction type, so its default opens the sheet on all of them.
 */
import { Fragment } from 'react';
import { type StyleProp, Text, type ViewStyle } from 'react-native';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { withInputs } from '../../root/contexts/withInputs';
import { useTheme } from '../../theme/ThemeContext';
import { Reach } from '../../ui/Reach';
import { ReactionIcon, useCountStyles, YouReacted } from './pillContent';
import { ReactionListItemWrapper } from './ReactionListItemWrapper';
import {
  getPillHandlers,
  hasShownReactions,
  MAX_SHOWN_TYPES,
  type ReactionListProps,
  useReactionList,
} from './reactionList';

/**
 * From this total on, the number gets a plus in front: 98 reads "98", 99 reads "+99".
 */
const LARGE_TOTAL = 99;

/**
 * A long press is left out of the props because the pill doesn't handle one itself.
 */
export interface ReactionListClusteredProps extends Omit<ReactionListProps, 'onLongPress'> {
  accessibilityLabel?: string;
  containerStyle?: StyleProp<ViewStyle>;
}

/**
 * Reads no message context, so the caller must pass `hasReactions`, `reactions` and
 * `supportedReactions`; without them nothing is drawn.
 */
export function ReactionListClusteredWithContext(props: ReactionListClusteredProps) {
  const { accessibilityLabel, containerStyle, reactions = [], supportedReactions } = props;
  const counts = useCountStyles();
  const { icon, iconStyle } = useTheme().theme.messageItemView.reactionListClustered;
  // The sum runs over every type, also those past the first four that get no icon. Counts of 1, 2,
  // 3, 1, 1 and 1 show four icons and a total of 9.
  const total = reactions.reduce((sum, { count }) => sum + count, 0);
  const hint = useA11yLabel('message.reactionList.viewHint.accessibilityLabel');
  const totalLabel = useA11yLabel('message.reactionList.total.accessibilityLabel', { count: total });
  // This return has to stay below the hooks, which must run in the same order on each render. The
  // empty default for `reactions` lets the sum above run before this check.
  if (!hasShownReactions(props)) return null;

  // The undefined `onLongPress` must follow the spread, or the handler from getPillHandlers would
  // stay in place. A total of 1 shows no number, since the icon alone says as much.
  return (
    <ReactionListItemWrapper
      {...getPillHandlers(props)}
      accessibilityHint={hint}
      aria-label={accessibilityLabel}
      onLongPress={undefined}
      role="button"
      style={containerStyle}
    >
      {/* Upwards, since the pill may stand right above a link. */}
      <Reach x={8} y={14} bottom={4} />
      {reactions.slice(0, MAX_SHOWN_TYPES).map(({ own, type }) => (
        <Fragment key={type}>
          <ReactionIcon
            size={icon.size}
            style={[iconStyle, icon.style]}
            supportedReactions={supportedReactions}
            testID={`reaction-list-item-${type}`}
            type={type}
          />
          {own && <YouReacted />}
        </Fragment>
      ))}
      {total > 1 && (
        <Text aria-label={totalLabel} style={counts.clustered}>
          {total < LARGE_TOTAL ? total : `+${total}`}
        </Text>
      )}
    </ReactionListItemWrapper>
  );
}

/** One pill with the first few reaction types and the total. */
export function ReactionListClustered(props: ReactionListClusteredProps) {
  // The empty argument makes the hook take everything from the contexts. `presses` is then
  // flattened, because the inner component expects `onPress` and the others beside the list's
  // values.
  const { presses, ...list } = useReactionList({});
  return <ReactionListClusteredWithContext {...withInputs({ ...list, ...presses }, props)} />;
}
