/*
 * Lays out the form for a new poll: a header, the question, the option rows and a column of cards
 * with switches. The question and the switches write straight into the poll composer, so the
 * submit handler taken from the context is called without any values. A switch keeps its own
 * position as well, because it is drawn from local state and not from the composer. The places of
 * the option rows live in one shared value, which is created here, realigned whenever the options
 * change, and handed to the list that draws the rows.
 */
import { useLayoutEffect, useState } from 'react';
import { KeyboardAvoidingView, ScrollView, View } from 'react-native';
import Animated, { useSharedValue } from 'react-native-reanimated';
import type { PollComposerState, PollDraft } from '../../../clients/chat';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Input } from '../../ui/inputs/Input';
import { card, page } from '../look';
import { useCreatePollContentContext, useOptionGap, usePollComposer } from './CreatePollContentContext';
import { CreatePollHeader } from './CreatePollHeader';
import { CreatePollOptions } from './CreatePollOptions';
import { MultipleVotesSettings } from './MultipleVotesSettings';
import { NO_POSITIONS, withOrder } from './optionLayout';
import { SwitchRow, type SwitchRowProps } from './SwitchRow';

/**
 * Leaves the texts out, as only the ids and their order matter for the layout: options a and b
 * give ['a', 'b']. Being declared outside the hook, it stays the same function from render to
 * render.
 */
const selectOptionIds = ({ data }: PollComposerState) => data.options.map(({ id }) => id);

/** Where the option rows stand, kept in step with the poll's options. */
function useOptionPositions() {
  // One shared value for as long as the form is mounted. Later orders are worked out from what it
  // holds, not from NO_POSITIONS again.
  const positions = useSharedValue(NO_POSITIONS);
  const ids = useStateStore(usePollComposer().state, selectOptionIds);
  // Also a dependency of the effect, so a changed gap runs the layout again even when the options
  // stay the same.
  const gap = useOptionGap();
  // Before a new row first looks for its place.
  useLayoutEffect(() => positions.set(withOrder(positions.get(), ids, gap)), [gap, ids, positions]);
  return positions;
}

/** A switch that starts off, and writes `fieldsFor` its position into the poll. */
function useSetting(fieldsFor: (isOn: boolean) => Partial<PollDraft>) {
  const pollComposer = usePollComposer();
  // Starting at false without asking the composer is right only for a fresh form. CreatePoll keys
  // the form by the composer's id, so another composer gets new switches.
  const [value, setValue] = useState(false);
  function onValueChange(isOn: boolean) {
    setValue(isOn);
    // The switch has already been told to move by now; it does not wait for the composer to take
    // the fields in.
    void pollComposer.updateFields({ data: fieldsFor(isOn) });
  }
  return { onValueChange, value };
}

/**
 * Hands no value to the input, so text goes one way here, from the field to the composer. Leaving
 * the field is reported separately from typing.
 */
function NameField() {
  const { t } = useTranslationContext();
  const pollComposer = usePollComposer();
  return (
    <Input
      helperText={false}
      onBlur={() => pollComposer.handleFieldBlur('name')}
      onChangeText={(name) => pollComposer.updateFields({ data: { name } })}
      placeholder={t('poll.createPoll.question.placeholder', 'Ask a question')}
      testID="create-poll-question"
      title={t('poll.createPoll.question.label', 'Questions')}
      variant="outline"
    />
  );
}

/**
 * The switch and the field it writes are opposites: on gives enforce_unique_vote false, off gives
 * true. The settings for the limit are mounted only while the switch is on, so their own state is
 * lost each time it goes off.
 */
function MultipleAnswersField() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const slots = useTheme().theme.poll.createContent.multipleAnswers;
  const { layout } = useAnimationsContext().transitions.pollComposer;
  // The limit's switch comes back off, so no limit may outlast it.
  const setting = useSetting((isOn) => ({ enforce_unique_vote: !isOn, max_votes_allowed: '' }));
  return (
    <Animated.View layout={layout} style={[styles.card, slots.wrapper]}>
      <SwitchRow
        {...setting}
        description={t('poll.createPoll.multipleVotes.description', 'Select more than one option')}
        slots={slots}
        style={slots.optionCard}
        testID="multiple-votes-switch"
        title={t('poll.createPoll.multipleVotes.label', 'Multiple votes')}
      />
      {setting.value && <MultipleVotesSettings />}
    </Animated.View>
  );
}

/**
 * Only `fieldsFor` and `slot` are used up by the card itself; the rest is passed on to the row. A
 * slot has to be a key of the theme's createContent, since the card's styles are looked up by it.
 */
interface SettingCardProps extends Pick<SwitchRowProps, 'description' | 'testID' | 'title'> {
  fieldsFor: (isOn: boolean) => Partial<PollDraft>;
  slot: 'addComment' | 'anonymousPoll' | 'suggestOption';
}

/**
 * The result of useSetting is spread after the row's props, and the theme's wrapper comes after
 * the card style, so in both cases the later one wins.
 */
function SettingCard({ fieldsFor, slot, ...row }: SettingCardProps) {
  const styles = useStyles();
  const slots = useTheme().theme.poll.createContent[slot];
  return <SwitchRow {...row} {...useSetting(fieldsFor)} slots={slots} style={[styles.card, slots.wrapper]} />;
}

/**
 * Nothing is written for a switch that is never touched, so the composer's initial fields stand
 * for it. The three plain cards sit in an animated group of their own: when the card above them
 * grows or shrinks with its extra settings, they move as one block.
 */
function Settings() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const { layout } = useAnimationsContext().transitions.pollComposer;
  return (
    <Animated.View layout={layout} style={styles.cards}>
      <MultipleAnswersField />
      <Animated.View layout={layout} style={styles.cards}>
        <SettingCard
          description={t('poll.createPoll.anonymousVoting.description', 'Hide who voted')}
          fieldsFor={(isOn) => ({ voting_visibility: isOn ? 'anonymous' : 'public' })}
          slot="anonymousPoll"
          testID="anonymous-voting-switch"
          title={t('poll.createPoll.anonymousVoting.label', 'Anonymous voting')}
        />
        <SettingCard
          description={t('poll.suggestOption.description', 'Let others add options')}
          fieldsFor={(isOn) => ({ allow_user_suggested_options: isOn })}
          slot="suggestOption"
          testID="suggest-option-switch"
          title={t('poll.suggestOption.label', 'Suggest an option')}
        />
        <SettingCard
          description={t('poll.addComment.description', 'Add a comment to the poll')}
          fieldsFor={(isOn) => ({ allow_answers: isOn })}
          slot="addComment"
          testID="add-comment-switch"
          title={t('poll.addComment.label', 'Add a comment')}
        />
      </Animated.View>
    </Animated.View>
  );
}

/** The question, the options and the rules of a new poll. */
export function CreatePollContent() {
  const styles = useStyles();
  // Read from the context because CreatePoll renders its content without props, whether it is this
  // component or one supplied through the components context.
  const { closePollCreationDialog, createAndSendPoll } = useCreatePollContentContext();
  const positions = useOptionPositions();
  // The header stays outside the scroll view, so closing and submitting remain in reach however
  // many options there are. With taps set to "handled", a press on a switch or a remove button
  // works at once while the keyboard is up, instead of only dismissing it.
  return (
    <View style={styles.fill}>
      <CreatePollHeader
        onBackPressHandler={closePollCreationDialog}
        onCreatePollPressHandler={createAndSendPoll}
      />
      <KeyboardAvoidingView behavior="padding" style={styles.fill}>
        <ScrollView
          contentContainerStyle={styles.content}
          keyboardShouldPersistTaps="handled"
          style={styles.scrollView}
        >
          <NameField />
          <CreatePollOptions currentOptionPositions={positions} />
          <Settings />
        </ScrollView>
      </KeyboardAvoidingView>
    </View>
  );
}

/**
 * Where a theme slot is spread in, it comes last and overrides the defaults. `cards` serves both
 * nested groups of the settings, so a theme's optionCardWrapper applies to each of them.
 */
const useStyles = createStyles(({ poll: { createContent }, semantics }) => ({
  fill: { flex: 1 },
  scrollView: { ...page(semantics), ...createContent.scrollView },
  content: { padding: primitives.spacingMd, paddingBottom: 70 },
  cards: { gap: primitives.spacingMd, ...createContent.optionCardWrapper },
  card: { ...card(semantics), gap: primitives.spacingMd, padding: primitives.spacingMd },
}));
