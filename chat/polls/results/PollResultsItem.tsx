/*
 * Draws one option's card in the results: its place, text, count and latest voters, and a button
 * to the full list when there are more. Card and button each read the poll's state from context.
 * The button keeps its modal's open state itself and passes the context on to the full list
 * inside.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import type { PollOptionRecord } from '../../../clients/chat';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { strongText } from '../../ui/textStyles';
import { TitledModal } from '../dialogs/TitledModal';
import { GenericPollButton } from '../GenericPollButton';
import { card, cardFoot, cardLabel, cardTitle, spreadRow } from '../look';
import { type PollContextValue, usePollContext } from '../state/PollContext';
import { useVoteCountText } from '../state/pollTexts';
import { usePollState, usePollTextTranslation } from '../state/usePollState';
import { PollOptionFullResults } from './PollOptionFullResults';
import { PollVote } from './PollVote';

/**
 * Serves both as the length of the short list and as the limit for the button, so the two always
 * agree: five votes are all listed and need no button, the sixth brings it.
 */
const LISTED_VOTES = 5;

export interface ShowAllVotesButtonProps {
  /** Takes the place of the modal. */
  onPress?: (press: PollContextValue & { option: PollOptionRecord }) => void;
  option: PollOptionRecord;
}

/**
 * The modal stands outside the button's condition. If votes are withdrawn while it is open and the
 * count falls to five, the button goes but the list stays until it is closed.
 */
export function ShowAllVotesButton({ onPress, option }: ShowAllVotesButtonProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const context = usePollContext();
  // Without this capability the button is left out however many votes there are, while the short
  // list is still drawn.
  const { queryPollVotes } = useOwnCapabilitiesContext();
  // An option without an entry counts as 0.
  const count = usePollState().voteCountsByOption[option.id] ?? 0;
  // The full list is mounted only while this is true, so closing the modal unmounts it.
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      {queryPollVotes && count > LISTED_VOTES && (
        <View style={styles.foot}>
          <GenericPollButton
            label={t('poll.results.showAll.label', 'Show All')}
            onPress={() => (onPress ? onPress({ ...context, option }) : setIsOpen(true))}
            testID="poll-show-all-votes-button"
          />
        </View>
      )}
      {isOpen && (
        <TitledModal
          animationType="fade"
          close={() => setIsOpen(false)}
          title={t('poll.votes.title', 'Votes')}
        >
          <PollOptionFullResults {...context} option={option} />
        </TitledModal>
      )}
    </>
  );
}

export interface PollResultsItemProps {
  /** The option's place in the results, from 0. */
  index: number;
  option: PollOptionRecord;
}

export function PollResultsItem({ index, option }: PollResultsItemProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const translate = usePollTextTranslation();
  const { latestVotesByOption, voteCountsByOption } = usePollState();
  // The full count, which can exceed the voters shown: 30 votes still list only five. An option
  // without latest votes simply gets no rows.
  const count = useVoteCountText(voteCountsByOption[option.id]);
  return (
    <View style={styles.container} testID="poll-results-item">
      <Text style={styles.number}>
        {t('poll.results.optionNumber.text', 'Option {{count}}', { count: index + 1 })}
      </Text>
      <View style={styles.header}>
        <Text style={styles.title}>{translate(option.text, option.text_i18n)}</Text>
        <Text style={styles.count}>{count}</Text>
      </View>
      <View style={styles.votes}>
        {latestVotesByOption[option.id]?.slice(0, LISTED_VOTES).map((vote) => (
          <PollVote key={`results_vote_${vote.id}`} vote={vote} />
        ))}
      </View>
      <ShowAllVotesButton option={option} />
    </View>
  );
}

/**
 * Theme entries come last and override the defaults. `flex: 1` gives the title the room beside the
 * count, so that long text wraps.
 */
const useStyles = createStyles(({ poll: { results }, semantics }) => ({
  container: { ...card(semantics), paddingTop: primitives.spacingMd, ...results.item.container },
  number: { ...cardLabel(semantics), paddingHorizontal: primitives.spacingMd, ...results.item.titleMeta },
  header: {
    ...spreadRow,
    paddingHorizontal: primitives.spacingMd,
    paddingVertical: primitives.spacingXs,
    ...results.item.headerContainer,
  },
  title: { ...cardTitle(semantics), flex: 1, ...results.item.title },
  count: { ...strongText, color: semantics.textPrimary, ...results.item.voteCount },
  votes: { paddingBottom: primitives.spacingXs },
  foot: { ...cardFoot(semantics), padding: primitives.spacingXs },
}));
