/*
 * Draws the scrolling row of reaction types above the people, led by the button for more
 * reactions. It holds no selection itself: the selected type comes in through the props, a press
 * reports a type to the caller, and a changed selection makes the row scroll towards its entry.
 */
import { useEffect, useRef } from 'react';
import { ScrollView, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import type { SupportedReaction } from '../../root/contexts/MessagesContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../../ui/button/Button';
import { ReactionButton } from '../reactions/ReactionButton';

/**
 * Both the width of the button for more and the distance that the scroll counts for each entry, so
 * a change here affects the two together.
 */
const ENTRY_LENGTH = 60;

export interface SelectorEntry extends SupportedReaction {
  /**
   * Kept as text because the button hides an empty count: '0' is shown, where the number 0 would
   * be taken for no count.
   */
  count: string;
}

interface Selection {
  onSelectReaction: (type: string) => void;
  selectedReaction?: string;
}

export function MessageUserReactionsSelectorItem({
  count,
  Icon,
  onSelectReaction,
  selectedReaction,
  type,
}: SelectorEntry & Selection) {
  return (
    <ReactionButton
      count={count}
      Icon={Icon}
      iconSize={16}
      onPress={onSelectReaction}
      selected={type === selectedReaction}
      size="sm"
      type={type}
    />
  );
}

interface ReactionSelectorProps extends Selection {
  entries: SelectorEntry[];
  onMore: () => void;
}

export function ReactionSelector({ entries, onMore, ...selection }: ReactionSelectorProps) {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const scroller = useRef<ScrollView>(null);
  // Is -1 when nothing is selected or the selected type has no entry; the row then stays where it
  // is.
  const selectedIndex = entries.findIndex(({ type }) => type === selection.selectedReaction);

  // Depends on the index alone, so a changed count does not pull back a row that the user has
  // scrolled by hand.
  useEffect(() => {
    // Index 2 gives x = 120. Index 0 gives x = 0, which also brings the button for more back into
    // view.
    if (selectedIndex >= 0) scroller.current?.scrollTo({ animated: true, x: selectedIndex * ENTRY_LENGTH });
  }, [selectedIndex]);

  return (
    <View style={styles.selector}>
      <ScrollView
        contentContainerStyle={styles.entries}
        horizontal
        ref={scroller}
        showsHorizontalScrollIndicator={false}
      >
        <Button
          accessibilityLabel="more-reactions-button"
          accessibilityLabelKey="messageMenu.reactionPicker.moreReactions.accessibilityLabel"
          iconOnly
          LeadingIcon={icons.MoreEmojis}
          onPress={onMore}
          size="sm"
          style={styles.more}
          type="outline"
          variant="secondary"
        />
        {entries.map((entry) => (
          <MessageUserReactionsSelectorItem {...entry} {...selection} key={entry.type} />
        ))}
      </ScrollView>
    </View>
  );
}

const useStyles = createStyles(({ messageMenu: { userReactions } }) => ({
  entries: {
    flexGrow: 1,
    gap: primitives.spacingXs,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingSm,
    ...userReactions.contentContainer,
  },
  more: { width: ENTRY_LENGTH },
  selector: { flexDirection: 'row', ...userReactions.reactionSelectorContainer },
}));
