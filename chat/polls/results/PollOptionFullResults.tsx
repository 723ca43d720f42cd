/*
 * Lists the voters of a single option under a header with its text and count, loading further
 * pages as the list is scrolled. The outer component puts the message and poll into context and
 * leaves the drawing to the content slot, so an app's own content can read the same poll. Rows
 * come from the pagination hook and the count from the poll's state, which is why the two may
 * differ while pages are outstanding.
 */
import { FlatList, type FlatListProps, Text, View } from 'react-native';
import type { PollOptionRecord, PollVoteRecord } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';
import { card, cardTitle, page, spreadRow } from '../look';
import { PollContextProvider, type PollContextValue } from '../state/PollContext';
import { usePollOptionVotesPagination } from '../state/pagination';
import { useVoteCountText } from '../state/pollTexts';
import { usePollState, usePollTextTranslation } from '../state/usePollState';
import { PollVote } from './PollVote';

export interface PollOptionFullResultsContentProps {
  /** Applied last to the list. */
  additionalFlatListProps?: Partial<FlatListProps<PollVoteRecord>>;
  option: PollOptionRecord;
}

export interface PollOptionFullResultsProps extends PollOptionFullResultsContentProps, PollContextValue {}

/**
 * The key follows the vote and not its position, so rows keep their identity when a new vote
 * enters at the top.
 */
const keyOf = ({ id }: PollVoteRecord) => `option_full_results_${id}`;

/**
 * Defined outside the component, so the list gets the same function at each draw.
 */
export const renderPollOptionFullResultsItem = ({ item }: { item: PollVoteRecord }) => (
  <PollVote vote={item} />
);

function Header({ option }: { option: PollOptionRecord }) {
  const styles = useStyles();
  const translate = usePollTextTranslation();
  // The total for the option and not the number of rows loaded so far.
  const count = useVoteCountText(usePollState().voteCountsByOption[option.id]);
  return (
    <View style={styles.header}>
      <Text style={styles.title}>{translate(option.text, option.text_i18n)}</Text>
      <Text style={styles.count}>{count}</Text>
    </View>
  );
}

export function PollOptionFullResultsContent({
  additionalFlatListProps,
  option,
}: PollOptionFullResultsContentProps) {
  const styles = useStyles();
  // The end of the list asks for more only while `hasNextPage` holds. An `onEndReached` or `data`
  // among the additional props replaces the one set here, and with it this paging.
  const { hasNextPage, loadMore, votes } = usePollOptionVotesPagination({ option });
  return (
    <View style={styles.container}>
      <FlatList
        contentContainerStyle={styles.content}
        data={votes}
        keyExtractor={keyOf}
        ListHeaderComponent={<Header option={option} />}
        onEndReached={() => hasNextPage && loadMore()}
        renderItem={renderPollOptionFullResultsItem}
        {...given(additionalFlatListProps)}
      />
    </View>
  );
}

/** Every vote for one option. */
export function PollOptionFullResults({ message, poll, ...content }: PollOptionFullResultsProps) {
  const slots = useComponentsContext();
  return (
    <PollContextProvider value={{ message, poll }}>
      <slots.PollOptionFullResultsContent {...content} />
    </PollContextProvider>
  );
}

/**
 * The theme's entries are spread last and so win over the defaults. `flex: 1` makes a long title
 * wrap in the room that the count leaves.
 */
const useStyles = createStyles(({ poll: { fullResults }, semantics }) => ({
  container: { ...page(semantics), ...fullResults.container },
  content: {
    ...card(semantics),
    margin: primitives.spacingMd,
    paddingBottom: primitives.spacingXs,
    ...fullResults.contentContainer,
  },
  header: {
    ...spreadRow,
    padding: primitives.spacingMd,
    paddingBottom: primitives.spacingXs,
    ...fullResults.headerContainer,
  },
  title: { ...cardTitle(semantics), flex: 1, ...fullResults.headerTitle },
  count: { ...strongText, color: semantics.textPrimary, ...fullResults.headerText },
}));
