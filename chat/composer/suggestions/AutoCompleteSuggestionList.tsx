import { memo, startTransition, useEffect, useRef, useState } from 'react';
import { FlatList, type LayoutChangeEvent, View } from 'react-native';
import type { Suggestion } from '../../../clients/chat';
import { textBox } from '../../../platform';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { shadowOf } from '../../theme/shadowOf';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { ClippingFadeBottom } from '../../ui/ClippingFadeBottom';
import { ownColors } from '../../ui/ownColors';
import { Zooming } from '../Zooming';
import { type ShownSuggestions, useSuggestionList } from './useSuggestionList';

export const DEFAULT_LIST_HEIGHT = 240;

/** The people, emojis or commands that fit what is being typed. Its host decides where it stands. */
export function AutoCompleteSuggestionList() {
  const shown = useSuggestionList();
  return shown ? <SuggestionCard {...shown} /> : null;
}

AutoCompleteSuggestionList.displayName = 'AutoCompleteSuggestionList{messageComposer{suggestions{List}}}';

const keyOf = ({ id }: Suggestion) => id;

/** A little more than the card shows of the kit's own rows. */
const FIRST_ROWS = 6;
const TYPING_PAUSE_MS = 300;

/** Whether the query has stood for a moment. Rows out of sight wait for that: the next letter would replace them. */
function useIsSettled(query: string) {
  const [settled, setSettled] = useState<string>();
  useEffect(() => {
    const timer = setTimeout(() => startTransition(() => setSettled(query)), TYPING_PAUSE_MS);
    return () => clearTimeout(timer);
  }, [query]);
  return settled === query;
}

const SuggestionCard = memo(function SuggestionCard({
  highlighted,
  items,
  kind,
  loadMore,
  query,
}: ShownSuggestions) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { layout } = useAnimationsContext().transitions.suggestionListContent;
  const { AutoCompleteSuggestionHeader: Header, AutoCompleteSuggestionItem: Item } = useComponentsContext();
  const list = useRef<FlatList<Suggestion>>(null);
  const isScrolled = useRef(false);
  const hasAllRows = useIsSettled(query) || highlighted > 0;
  // An app's rows may be lower, and too few of them would let the card shrink with every letter.
  const [firstRows, setFirstRows] = useState(FIRST_ROWS);
  const measureRow = ({ nativeEvent }: LayoutChangeEvent) =>
    setFirstRows(Math.max(FIRST_ROWS, Math.ceil(DEFAULT_LIST_HEIGHT / nativeEvent.layout.height)));

  // biome-ignore lint/correctness/useExhaustiveDependencies: a new query has its best matches at the top
  useEffect(() => {
    if (highlighted > 0)
      list.current?.scrollToIndex({ animated: false, index: highlighted, viewPosition: 0.5 });
    // Asked only where needed, since a browser lays the page out for it.
    else if (isScrolled.current) list.current?.scrollToOffset({ animated: false, offset: 0 });
  }, [highlighted, query]);

  return (
    <Zooming layout={layout} role="menu" style={styles.card} {...textBox.keepsFocus}>
      <FlatList
        contentContainerStyle={styles.content}
        data={hasAllRows ? items : items.slice(0, firstRows)}
        keyboardShouldPersistTaps="always"
        keyExtractor={keyOf}
        ListHeaderComponent={Header ? <Header queryText={query} triggerType={kind} /> : null}
        onEndReached={hasAllRows ? loadMore : undefined}
        onEndReachedThreshold={0.1}
        onScroll={({ nativeEvent }) => {
          isScrolled.current = nativeEvent.contentOffset.y > 0;
        }}
        onScrollToIndexFailed={() => list.current?.scrollToEnd({ animated: false })}
        ref={list}
        renderItem={({ index, item }) => (
          <View
            onLayout={index === 0 ? measureRow : undefined}
            style={index === highlighted && styles.highlighted}
          >
            {Item && <Item itemProps={item} triggerType={kind} />}
          </View>
        )}
        style={styles.list}
        testID="auto-complete-suggestion-list"
      />
      <ClippingFadeBottom backgroundColor={semantics.backgroundCoreElevation1} />
    </Zooming>
  );
});

const useStyles = createStyles(({ messageComposer: { container, suggestionsListContainer }, semantics }) => ({
  card: {
    ...shadowOf(primitives.lightElevation2),
    backgroundColor: semantics.backgroundCoreElevation1,
    borderRadius: primitives.radiusXl,
    // Above an open keyboard there may be less room than it wants.
    flexShrink: 1,
    margin: primitives.spacingXs,
    maxHeight: DEFAULT_LIST_HEIGHT,
    overflow: 'hidden',
  },
  list: { maxHeight: container.maxHeight, ...suggestionsListContainer.flatlist },
  content: { paddingVertical: primitives.spacingXs, ...suggestionsListContainer.flatlistContentContainer },
  highlighted: { ...ownColors, backgroundColor: semantics.backgroundCoreSurfaceDefault },
}));
