/*
 * Reactions are laid out in one line above the bubble, pulled down over its edge. Only 'clustered'
 * gives the single pill; any other `type`, also an omitted one, gives a sideways scrolling row of
 * up to four pills and a count of the rest. Both forms share the check for supported reactions and
 * the style for their side.
 */
import { ScrollView, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { hasShownReactions, MAX_SHOWN_TYPES, type ReactionListProps, useReactionList } from './reactionList';
import { TypePills } from './TypePills';

const LABEL = 'Reaction List Top';

/** The reactions of a message, overlapping the upper edge of its bubble. */
export function ReactionListTop(props: ReactionListProps) {
  const styles = useStyles();
  const { ReactionListClustered, ReactionListCountItem } = useComponentsContext();
  const list = useReactionList(props);
  if (!hasShownReactions(list)) return null;

  // The clustered pill gets the original props and resolves them again by itself. The label sits
  // on the view around it, which also carries the offset.
  const { alignment, presses, reactions } = list;
  if (props.type === 'clustered') {
    return (
      <View aria-label={LABEL} style={styles[alignment]}>
        <ReactionListClustered {...props} />
      </View>
    );
  }
  // With six types, four get pills and the last one counts 2. With three, the difference of -1 is
  // raised to 0, and the count pill draws nothing.
  return (
    <ScrollView
      aria-label={LABEL}
      contentContainerStyle={styles.content}
      horizontal
      showsHorizontalScrollIndicator={false}
      style={[styles[alignment], styles.list]}
    >
      <TypePills list={list} reactions={reactions.slice(0, MAX_SHOWN_TYPES)} />
      <ReactionListCountItem {...presses} count={Math.max(0, reactions.length - MAX_SHOWN_TYPES)} />
    </ScrollView>
  );
}

const useStyles = createStyles(({ messageItemView: { reactionListTop: slot } }) => {
  // The negative margin draws the following bubble up under the list, and the `zIndex` keeps the
  // list in front. A `position` of 8 gives an overlap of 8 and an equal inset from the side.
  const overlapping = { marginBottom: -slot.position, zIndex: 1 };
  return {
    left: { ...overlapping, start: slot.position, ...slot.container },
    right: { ...overlapping, end: slot.position, ...slot.container },
    list: { flexGrow: 0, ...slot.list },
    content: { gap: primitives.spacingXxs, ...slot.contentContainer },
  };
});
