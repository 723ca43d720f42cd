/*
 * Draws the card that limits how many votes one person may give: a switch and, while it is on, a
 * stepper of two buttons around a number field. The limit itself is text in the poll composer's
 * state under `max_votes_allowed`; the switch, the buttons and the field all read and write it
 * through `useLimit`, so a change made by one shows in the others. Only whether the switch is on
 * is kept here. Leaving the field tells the composer, through `handleFieldBlur`.
 */
import { useEffect, useRef, useState } from 'react';
import { Platform, TextInput } from 'react-native';
import Animated, { css, StretchOutY } from 'react-native-reanimated';
import { type PollComposerState, VOTE_LIMIT_RANGE } from '../../../clients/chat';
import { textBox } from '../../../platform';
import { useAnimationsContext } from '../../root/animations/AnimationsContext';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { useStateStore } from '../../root/useStateStore';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Button } from '../../ui/button/Button';
import { row, textField } from '../look';
import { useCreatePollContentContext, usePollComposer } from './CreatePollContentContext';
import { SwitchRow } from './SwitchRow';

// Not an entering animation: a browser hides the view until that begins, and a hidden field takes no focus.
const animations = css.create({
  stretchIn: {
    animationDuration: 200,
    animationName: css.keyframes({
      from: { transform: [{ scaleY: 0 }] },
      to: { transform: [{ scaleY: 1 }] },
    }),
  },
});

// In a browser the runtime leaves a copy behind, over the cards that move up.
const STRETCH_OUT = Platform.OS === 'web' ? undefined : StretchOutY.duration(200);

/**
 * Gives text, not a number, with an empty string standing for no limit. It is defined outside the
 * components so that `useStateStore` gets the same function at each render.
 */
const selectLimit = ({ data }: PollComposerState) => data.max_votes_allowed;

const selectIsClosing = ({ isClosing }: { isClosing: boolean }) => isClosing;

/**
 * `setLimit` starts the composer's update and drops the result, so a caller cannot wait for it;
 * the new text comes back through the subscription instead.
 */
function useLimit() {
  const pollComposer = usePollComposer();
  const limit = useStateStore(pollComposer.state, selectLimit);
  const setLimit = (max_votes_allowed: string) =>
    void pollComposer.updateFields({ data: { max_votes_allowed } });
  return { limit, setLimit };
}

/**
 * Holds no copy of the text: what is typed goes to the composer and returns as `value`.
 */
function MaxVotesTextInput() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const pollComposer = usePollComposer();
  const { limit, setLimit } = useLimit();
  const input = useRef<TextInput>(null);
  // Makes the second focus request a single one. Without it, going from "1" to "10", or refilling
  // an emptied field, would change the length and ask for the focus again in the middle of typing.
  const hasAskedAgain = useRef(false);

  // The focus that comes with mounting finds no text yet to select.
  useEffect(() => {
    // An empty text returns before the mark is set, so the first text that arrives is what uses up
    // the request.
    if (limit.length === 0 || hasAskedAgain.current) return;
    hasAskedAgain.current = true;
    const frame = requestAnimationFrame(() => input.current?.focus());
    // Also runs when the field unmounts, so a switch turned off at once leaves no request pending.
    return () => cancelAnimationFrame(frame);
  }, [limit.length]);

  return (
    <TextInput
      aria-label={t('poll.createPoll.maxVotes.label', 'Limit votes per person')}
      autoFocus
      inputMode="numeric"
      onBlur={() => pollComposer.handleFieldBlur('max_votes_allowed')}
      onChangeText={setLimit}
      ref={input}
      selectTextOnFocus
      style={styles.input}
      testID="max-votes-input"
      value={limit}
    />
  );
}

/**
 * `by` is both the amount to add and the choice of icon, label, test id and bound. With the limit
 * at "4", the button with 1 writes "5" and the one with -1 writes "3".
 */
function StepButton({ by }: { by: -1 | 1 }) {
  const { icons } = useComponentsContext();
  const { semantics } = useTheme().theme;
  const { limit, setLimit } = useLimit();
  // An empty text becomes 0, and one that is no number becomes NaN.
  const count = Number(limit);
  const isUp = by > 0;
  // Each button checks only the bound it moves towards, so a number typed above the maximum can
  // still be stepped down. Comparisons with NaN are false, which leaves both buttons enabled and
  // the refusal to `step`.
  const disabled = isUp ? count >= VOTE_LIMIT_RANGE.max : count <= VOTE_LIMIT_RANGE.min;
  // Drops a press on NaN or a fraction: "2.5" stays as it is instead of becoming "3.5".
  const step = () => Number.isInteger(count) && setLimit(`${count + by}`);

  return (
    <Button
      accessibilityLabelKey={`poll.createPoll.maxVotes.${isUp ? 'increase' : 'decrease'}.accessibilityLabel`}
      disabled={disabled}
      iconOnly
      LeadingIcon={isUp ? icons.Plus : icons.Minus}
      onPress={step}
      size="md"
      style={{
        borderColor: disabled ? semantics.borderUtilityDisabledOnSurface : semantics.borderCoreOnSurface,
      }}
      testID={isUp ? 'max-votes-increment' : 'max-votes-decrement'}
      type="outline"
      variant="secondary"
    />
  );
}

/** Whether there is a limit to one person's votes, and which. */
export function MultipleVotesSettings() {
  const styles = useStyles();
  const { t } = useTranslationContext();
  const slots = useTheme().theme.poll.createContent.multipleAnswers;
  const { layout } = useAnimationsContext().transitions.pollComposer;
  const isClosing = useStateStore(useCreatePollContentContext().modalStateStore, selectIsClosing);
  const { limit, setLimit } = useLimit();
  // Kept apart from the limit's text, because emptying the field to type another number must not
  // turn the switch off and take the stepper away.
  const [isLimited, setIsLimited] = useState(false);
  const exiting = isClosing ? undefined : STRETCH_OUT;

  function switchLimit(isOn: boolean) {
    setIsLimited(isOn);
    // Turning on keeps a text that the composer already has and otherwise starts at the minimum.
    // Turning off empties it, so the next time on starts at the minimum again.
    setLimit(isOn ? limit || `${VOTE_LIMIT_RANGE.min}` : '');
  }

  return (
    <Animated.View exiting={exiting} layout={layout} style={[styles.settings, animations.stretchIn]}>
      <SwitchRow
        description={t('poll.createPoll.maxVotes.description', 'Choose between 2–10 options')}
        onValueChange={switchLimit}
        slots={slots}
        style={slots.optionCard}
        testID="max-votes-switch"
        title={t('poll.createPoll.maxVotes.label', 'Limit votes per person')}
        value={isLimited}
      />
      {isLimited && (
        // Leaving the field would correct its number before the press counts on.
        <Animated.View
          exiting={exiting}
          style={[styles.stepper, animations.stretchIn]}
          {...textBox.keepsFocus}
        >
          <StepButton by={-1} />
          <MaxVotesTextInput />
          <StepButton by={1} />
        </Animated.View>
      )}
    </Animated.View>
  );
}

/**
 * The theme's own styles are spread last in each entry, so they win over the defaults before them.
 */
const useStyles = createStyles(({ poll: { createContent }, semantics }) => ({
  settings: { gap: primitives.spacingMd, ...createContent.multipleAnswers.settingsWrapper },
  stepper: { ...row, gap: primitives.spacingXs, ...createContent.multipleAnswers.row },
  input: {
    ...textField(),
    color: semantics.textPrimary,
    minWidth: 32,
    paddingVertical: primitives.spacingMd,
    textAlign: 'center',
    // A browser's field does not take the width of its text.
    width: Platform.OS === 'web' ? 40 : undefined,
    ...createContent.multipleAnswers.input,
  },
}));
