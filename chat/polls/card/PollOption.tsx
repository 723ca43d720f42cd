/*
 * Draws one option of a poll as a row: a vote button, the text, the faces of recent voters, the
 * count and a bar for its share. The numbers, votes and rules come from the poll state, keyed by
 * the option's id, so the row holds no state of its own and follows the poll. A press on the
 * button goes through usePollPress to the vote toggle. The card and the page of all options share
 * this row, and `forceIncoming` passes down to the button so that both parts take their colours
 * from the same side.
 */
import { useMemo } from 'react';
import { PixelRatio, Pressable, Text } from 'react-native';
import type { PollOptionRecord } from '../../../clients/chat';
import { spaceKeyProps } from '../../../platform';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useOwnCapabilitiesContext } from '../../root/contexts/OwnCapabilitiesContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { UserAvatarStack } from '../../ui/avatar/AvatarStack';
import { Box } from '../../ui/box/Box';
import { Reach } from '../../ui/Reach';
import { finePrint } from '../../ui/textStyles';
import { row, startAligned, tightText } from '../look';
import { type PollPressProps, usePollPress } from '../state/PollContext';
import { useVoteCountText } from '../state/pollTexts';
import {
  ignoreFailure,
  usePollState,
  usePollTextTranslation,
  usePollVoteToggle,
} from '../state/usePollState';
import { ProgressBar } from './ProgressBar';
import { useAuthorColors } from './useAuthorColors';

/**
 * With the reach of 10 on both sides the area that takes a press is 24 + 2 × 10 = 44 wide and
 * high.
 */
const BUTTON_SIZE = 24;
/** Up to the neighbouring rows' share of the gap. */
const BUTTON_REACH = 10;
/**
 * Multiplied by the font scale in the styles: at a scale of 1.5 the text keeps at least 84, and
 * the votes wrap under it if the rest is too narrow.
 */
const LEAST_TEXT_WIDTH = 56;

interface OptionProps {
  /** Draws in the colours of an incoming bubble, whoever made the poll. */
  forceIncoming?: boolean;
  option: PollOptionRecord;
}

export interface VoteButtonProps extends OptionProps, PollPressProps {}

export interface PollOptionProps extends OptionProps {
  showProgressBar?: boolean;
}

/** Casts the user's vote or takes it back. It is not drawn where the user cannot vote. */
export function VoteButton({ forceIncoming, onPress, option }: VoteButtonProps) {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const { semantics } = useTheme().theme;
  const { border } = useAuthorColors(forceIncoming);
  const { castPollVote } = useOwnCapabilitiesContext();
  const { enforceUniqueVote, isClosed, ownVotesByOptionId } = usePollState();
  const translate = usePollTextTranslation();
  const toggle = usePollVoteToggle();
  // One handler serves both directions. It passes just the option's id, and the toggle settles
  // whether a vote is cast or taken back.
  const press = usePollPress(onPress, () => ignoreFailure(toggle(option.id)));
  // Has to come after the hooks above: the poll can close while the row is shown, and a return
  // before them would change how many hooks run.
  if (!castPollVote || isClosed) return null;

  // An option without a vote of the user has no entry, which reads as false. A voted button loses
  // its border but keeps its size, since width and height are fixed. The theme's slot style stands
  // last in the array and so overrides the border colour and the pressed look too.
  const isVoted = Boolean(ownVotesByOptionId[option.id]);
  return (
    <Pressable
      {...spaceKeyProps}
      accessibilityState={{ selected: isVoted }}
      aria-checked={isVoted}
      aria-label={translate(option.text, option.text_i18n)}
      hitSlop={BUTTON_REACH}
      onPress={press}
      role={enforceUniqueVote ? 'radio' : 'checkbox'}
      style={({ pressed }) => [
        styles.button,
        isVoted && styles.voted,
        { borderColor: border },
        pressed && styles.pressed,
        styles.buttonSlot,
      ]}
      testID={isVoted ? 'poll-vote-button-checked' : 'poll-vote-button'}
    >
      <Reach x={BUTTON_REACH} />
      {isVoted && <icons.Check height={20} stroke={semantics.textOnAccent} width={20} />}
    </Pressable>
  );
}

/** One option with its voters, its count and its share of all votes. */
export function PollOption({ forceIncoming, option, showProgressBar = true }: PollOptionProps) {
  const styles = useStyles();
  const { fill, text: color, track } = useAuthorColors(forceIncoming);
  const translate = usePollTextTranslation();
  // The bar shows `count / voteCount`: 3 of 12 votes give 0.25. Before the first vote the total is
  // 0, and the check on it yields 0 where the division would give NaN.
  const { latestVotesByOption, voteCount, voteCountsByOption, votingVisibility } = usePollState();
  // An option that nobody has chosen may have no entry, and counts as 0.
  const count = voteCountsByOption[option.id] ?? 0;
  const countLabel = useVoteCountText(count);
  // Not even the user's own face: it would tell whoever looks at the screen.
  const votes = votingVisibility === 'anonymous' ? undefined : latestVotesByOption[option.id];
  // Votes that carry no user are dropped, as flatMap flattens the empty array away: three votes,
  // one of them without a user, give two faces. The faces stem from the latest votes, so their
  // number may be lower than the count beside them; take the count from `voteCountsByOption`. The
  // memo keeps one array for as long as the votes are the same object.
  const voters = useMemo(() => votes?.flatMap(({ user }) => user ?? []) ?? [], [votes]);

  return (
    <Box style={styles.container} testID="poll-option">
      <VoteButton forceIncoming={forceIncoming} option={option} />
      <Box style={styles.info}>
        <Box style={styles.header}>
          <Text numberOfLines={2} style={[{ color }, styles.text]}>
            {translate(option.text, option.text_i18n)}
          </Text>
          <Box style={styles.votes}>
            {voters.length > 0 && (
              <UserAvatarStack avatarSize="xs" maxVisible={3} overlap={0.2} users={voters} />
            )}
            <Text aria-label={countLabel} style={[{ color }, styles.count]} testID="poll-option-count">
              {count}
            </Text>
          </Box>
        </Box>
        {showProgressBar && (
          <Box style={styles.bar}>
            <ProgressBar emptyColor={track} filledColor={fill} progress={voteCount ? count / voteCount : 0} />
          </Box>
        )}
      </Box>
    </Box>
  );
}

/**
 * Theme entries are spread last in each style and win. `info` needs its `minWidth` of 0 in a
 * browser, where a flex item otherwise refuses to become narrower than its content. `voted` and
 * `pressed` take no theme entry of their own; `buttonSlot` is the place to override the button.
 */
const useStyles = createStyles(({ poll: { message }, semantics }) => ({
  container: { ...row, gap: primitives.spacingXs, ...message.option.container },
  info: { flex: 1, gap: primitives.spacingXs, minWidth: 0, ...message.option.info },
  header: {
    alignItems: 'flex-start',
    flexDirection: 'row',
    // On a zoomed page the votes go under the text before they squeeze it.
    flexWrap: 'wrap',
    gap: primitives.spacingXs,
    justifyContent: 'flex-end',
    ...message.option.header,
  },
  text: {
    ...tightText,
    ...startAligned(),
    flex: 1,
    // In a browser a long word would push the votes out of the card.
    minWidth: LEAST_TEXT_WIDTH * PixelRatio.getFontScale(),
    paddingTop: 2,
    ...message.option.text,
  },
  votes: {
    ...row,
    flexShrink: 0,
    gap: primitives.spacingXs,
    minHeight: 20,
    ...message.option.votesContainer,
  },
  count: { ...finePrint, ...message.option.votesText },
  bar: { width: '100%', ...message.option.progressBarContainer },
  button: {
    alignItems: 'center',
    borderRadius: primitives.radiusMax,
    borderWidth: 1,
    height: BUTTON_SIZE,
    justifyContent: 'center',
    width: BUTTON_SIZE,
  },
  voted: { backgroundColor: semantics.accentPrimary, borderWidth: 0 },
  pressed: { opacity: 0.5 },
  buttonSlot: message.option.voteButtonContainer,
}));
