/*
 * Reactions are resolved against the contexts first, and nothing is drawn unless one of their
 * types is supported. A `type` other than 'segmented', an omitted one included, hands the
 * untouched props to the clustered pill, which resolves them itself. A segmented list is cut into
 * rows that TypePills fills, with a separator between rows.
 */
import { Fragment } from 'react';
import { View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { hasShownReactions, type ReactionListProps, useReactionList } from './reactionList';
import { TypePills } from './TypePills';

const LABEL = 'Reaction List Bottom';

/**
 * An index divisible by `columns` starts a row and the others add nothing. Six items in five
 * columns start rows at 0 and 5, giving five items and one; an empty list gives no rows.
 */
const inRowsOf = <T,>(columns: number, items: T[]) =>
  items.flatMap((_, index) => (index % columns ? [] : [items.slice(index, index + columns)]));

/** The reactions of a message, under its bubble. */
export function ReactionListBottom(props: ReactionListProps) {
  const styles = useStyles();
  const { ReactionListClustered } = useComponentsContext();
  const list = useReactionList(props);
  if (!hasShownReactions(list)) return null;
  if (props.type !== 'segmented') return <ReactionListClustered accessibilityLabel={LABEL} {...props} />;

  // Pills without a count are narrower, so a row then takes six instead of five.
  const { alignment, reactions, showCount } = list;
  return (
    <View aria-label={LABEL} style={styles.grid}>
      {inRowsOf(showCount ? 5 : 6, reactions).map((row, index) => (
        <Fragment key={row[0]?.type}>
          {index > 0 && <View style={styles.separator} />}
          <View style={styles[alignment]}>
            <TypePills list={list} reactions={row} />
          </View>
        </Fragment>
      ))}
    </View>
  );
}

/**
 * Theme slots are spread last so that they win over the defaults. `left` and `right` must keep
 * these names, because the row style is looked up by `alignment`.
 */
const useStyles = createStyles(({ messageItemView: { reactionListBottom: slot } }) => {
  const row = { flexDirection: 'row', gap: primitives.spacingXxs } as const;
  return {
    grid: slot.contentContainer,
    left: { ...row, justifyContent: 'flex-start', ...slot.columnWrapper },
    right: { ...row, justifyContent: 'flex-end', ...slot.columnWrapper },
    separator: { height: primitives.spacingXxs, ...slot.rowSeparator },
  };
});
