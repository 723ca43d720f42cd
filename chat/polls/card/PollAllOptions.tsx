/*
 * Draws the page that lists a poll's options without the card's cut-off, under the question, in a
 * scroll view. PollAllOptions turns its message and poll props into a context, and the content,
 * taken from the components context, reads the poll from there. Voting works through the same
 * PollOption row as in the card.
 */
import { ScrollView, type ScrollViewProps, Text, View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { given } from '../../root/contexts/withInputs';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { card, cardLabel, cardTitle, page } from '../look';
import { PollContextProvider, type PollContextValue } from '../state/PollContext';
import { usePollState, usePollTextTranslation } from '../state/usePollState';
import { PollOption } from './PollOption';

export interface PollAllOptionsContentProps {
  /** Applied last to the scroll view. */
  additionalScrollViewProps?: ScrollViewProps;
}

export interface PollAllOptionsProps extends PollAllOptionsContentProps, PollContextValue {}

/**
 * The rows stand on a page here and not in the creator's outgoing bubble, so `forceIncoming` gives
 * them the incoming colours even for the creator. The extra props are spread after the defaults: a
 * `style` or `contentContainerStyle` among them replaces the one set here and is not merged with
 * it.
 */
export function PollAllOptionsContent({ additionalScrollViewProps }: PollAllOptionsContentProps) {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const translate = usePollTextTranslation();
  const { name, nameI18n, options } = usePollState();
  return (
    <ScrollView
      contentContainerStyle={styles.content}
      style={styles.wrapper}
      {...given(additionalScrollViewProps)}
    >
      <View style={styles.question}>
        <Text style={styles.label}>{t('poll.question.label', 'Question')}</Text>
        <Text style={styles.title}>{translate(name, nameI18n)}</Text>
      </View>
      <View style={styles.list}>
        {options.map((option) => (
          <View key={option.id} style={styles.option}>
            <PollOption forceIncoming option={option} />
          </View>
        ))}
      </View>
    </ScrollView>
  );
}

/** Every option of a poll, to vote on. */
export function PollAllOptions({ additionalScrollViewProps, message, poll }: PollAllOptionsProps) {
  // The provider is built from the props, so this needs no Poll around it. It adds no state for
  // the poll's dialogs, which a replaced content should not expect from here.
  const slots = useComponentsContext();
  return (
    <PollContextProvider value={{ message, poll }}>
      <slots.PollAllOptionsContent additionalScrollViewProps={additionalScrollViewProps} />
    </PollContextProvider>
  );
}

/**
 * Later spreads win: the padding set here overrides one from `card`, and the theme's own entries
 * override both.
 */
const useStyles = createStyles(({ poll: { allOptions }, semantics }) => ({
  wrapper: { ...page(semantics), ...allOptions.wrapper },
  content: { padding: primitives.spacingMd },
  question: { ...card(semantics), padding: primitives.spacingMd, ...allOptions.titleContainer },
  label: cardLabel(semantics),
  title: { ...cardTitle(semantics), marginTop: primitives.spacingXs, ...allOptions.titleText },
  list: {
    ...card(semantics),
    marginTop: primitives.spacing2xl,
    padding: primitives.spacingMd,
    ...allOptions.listContainer,
  },
  option: { paddingVertical: primitives.spacingMd },
}));
