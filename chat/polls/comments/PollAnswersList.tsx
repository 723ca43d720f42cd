/*
 * Lists the comments of a poll page by page. PollAnswersList turns its message and poll props into
 * a context; the content, taken from the components context, gets its rows and the paging
 * functions from a hook and feeds them to a FlatList. Each row then reads the rules of the poll
 * from that same context.
 */
import { FlatList, type FlatListProps, View } from 'react-native';
import type { PollVoteRecord } from '../../../clients/chat';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { page } from '../look';
import { PollContextProvider, type PollContextValue } from '../state/PollContext';
import { usePollAnswersPagination } from '../state/pagination';
import { PollAnswerListItem } from './PollAnswerListItem';

export interface PollAnswersListContentProps {
  /** Applied last to the list. */
  additionalFlatListProps?: Partial<FlatListProps<PollVoteRecord>>;
}

export interface PollAnswersListProps extends PollAnswersListContentProps, PollContextValue {}

const keyOf = ({ id }: PollVoteRecord) => `poll_answer_${id}`;

/**
 * Defined outside the component, like `keyOf`, so FlatList gets the same function on each render
 * and has no reason to redraw its rows for it.
 */
const renderPollAnswerListItem = ({ item }: { item: PollVoteRecord }) => <PollAnswerListItem answer={item} />;

export function PollAnswersListContent({ additionalFlatListProps }: PollAnswersListContentProps) {
  const styles = useStyles();
  // Reaching the end calls `loadMore` just while a next page exists. The caller's props follow
  // these defaults, so an `onEndReached` or a `data` among them takes over completely, paging
  // included.
  const { hasNextPage, loadMore, pollAnswers } = usePollAnswersPagination();
  return (
    <View style={styles.container}>
      <FlatList
        contentContainerStyle={styles.content}
        data={pollAnswers}
        // Or the first press in the comment dialog, which stands in a row, would only close the keyboard.
        keyboardShouldPersistTaps="handled"
        keyExtractor={keyOf}
        onEndReached={() => hasNextPage && loadMore()}
        renderItem={renderPollAnswerListItem}
        {...given(additionalFlatListProps)}
      />
    </View>
  );
}

/** The comments of a poll. */
export function PollAnswersList({ additionalFlatListProps, message, poll }: PollAnswersListProps) {
  // Needs no Poll around it, since the provider is made from the props.
  const slots = useComponentsContext();
  return (
    <PollContextProvider value={{ message, poll }}>
      <slots.PollAnswersListContent additionalFlatListProps={additionalFlatListProps} />
    </PollContextProvider>
  );
}

const useStyles = createStyles(({ poll: { answersList }, semantics }) => ({
  container: { ...page(semantics), ...answersList.container },
  content: { gap: primitives.spacingMd, padding: primitives.spacingMd, ...answersList.contentContainer },
}));
