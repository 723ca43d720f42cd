/*
 * Shows a poll's question and below it one card for each option, the most voted first. The outer
 * component provides the message and poll as context and draws the content slot. The content reads
 * the poll's state from there, so a new vote can change both counts and order while the screen is
 * open.
 */
import { useMemo } from 'react';
import { ScrollView, type ScrollViewProps, Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { card, cardLabel, cardTitle, page } from '../look';
import { PollContextProvider, type PollContextValue } from '../state/PollContext';
import { usePollState, usePollTextTranslation } from '../state/usePollState';
import { PollResultsItem } from './PollResultsItem';

export interface PollResultsContentProps {
  /** Applied last to the scroll view. */
  additionalScrollViewProps?: ScrollViewProps;
}

export interface PollResultsProps extends PollResultsContentProps, PollContextValue {}

export function PollResultsContent({ additionalScrollViewProps }: PollResultsContentProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const translate = usePollTextTranslation();
  const { name, nameI18n, options, voteCountsByOption: counts } = usePollState();
  // Sorts a copy, because `sort` works in place and `options` belongs to the poll's state. A
  // missing count must become 0, or the subtraction would give NaN. Counts of none, 30 and 5 put
  // the second option first, then the third, then the first; equal counts keep the poll's own
  // order.
  const mostVotedFirst = useMemo(
    () => [...options].sort((a, b) => (counts[b.id] ?? 0) - (counts[a.id] ?? 0)),
    [counts, options],
  );
  // The index passed on is the place after sorting. The key is the option's id, so a card keeps
  // its state, such as an open list of votes, when the order changes.
  return (
    <ScrollView
      contentContainerStyle={styles.content}
      style={styles.scrollView}
      {...given(additionalScrollViewProps)}
    >
      <View style={styles.question}>
        <Text style={styles.label}>{t('poll.question.label', 'Question')}</Text>
        <Text style={styles.title}>{translate(name, nameI18n)}</Text>
      </View>
      <View style={styles.options}>
        {mostVotedFirst.map((option, index) => (
          <PollResultsItem index={index} key={`results_${option.id}`} option={option} />
        ))}
      </View>
    </ScrollView>
  );
}

/** The options of a poll by their votes, each with its latest voters. */
export function PollResults({ additionalScrollViewProps, message, poll }: PollResultsProps) {
  const slots = useComponentsContext();
  return (
    <PollContextProvider value={{ message, poll }}>
      <slots.PollResultsContent additionalScrollViewProps={additionalScrollViewProps} />
    </PollContextProvider>
  );
}

/**
 * Where the theme has an entry for a style it is spread last and overrides the defaults.
 */
const useStyles = createStyles(({ poll: { results }, semantics }) => ({
  scrollView: { ...page(semantics), ...results.scrollView },
  content: { gap: primitives.spacing2xl, padding: primitives.spacingMd },
  question: {
    ...card(semantics),
    gap: primitives.spacingXs,
    padding: primitives.spacingMd,
    ...results.container,
  },
  label: { ...cardLabel(semantics), ...results.titleMeta },
  title: { ...cardTitle(semantics), ...results.title },
  options: { gap: primitives.spacingMd },
}));
