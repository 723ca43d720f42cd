/*
 * Holds the actions of a poll, most of them a button paired with the dialog it opens. A press runs
 * through usePollPress, which gets the caller's `onPress` and the function that raises the
 * dialog's flag in the poll's UI state; the raised flag mounts the dialog next to the button, and
 * the dialog's close function comes from that same state. Whether a button is drawn is decided
 * apart from that, by the poll's rules, counts and owner. Ending the vote opens no dialog and
 * calls the poll directly.
 */
import { StyleSheet } from 'react-native';
import { defaultPollOptionCount } from '../../root/constants';
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';
import { CommentDialog } from '../comments/CommentDialog';
import { PollAnswersList } from '../comments/PollAnswersList';
import { PollInputDialog } from '../dialogs/PollInputDialog';
import {
  useAddCommentOpen,
  useAllCommentsOpen,
  useAllOptionsOpen,
  usePollUIStateContext,
  useSuggestOptionOpen,
  useViewResultsOpen,
} from '../dialogs/PollUIStateContext';
import { TitledModal } from '../dialogs/TitledModal';
import { GenericPollButton, type GenericPollButtonProps } from '../GenericPollButton';
import { PollResults } from '../results/PollResults';
import { type PollPressProps, usePollContext, usePollPress } from '../state/PollContext';
import { ignoreFailure, useIsPollCreatedByCurrentUser, usePollState } from '../state/usePollState';
import { PollAllOptions } from './PollAllOptions';
import { useAuthorColors } from './useAuthorColors';

// A dialog depends on its flag alone: one that is open when the poll ends stays, though its button goes.

function OutlinedButton(props: GenericPollButtonProps) {
  // `style` and `type` follow the spread, so they replace whatever the caller passes for them.
  return <GenericPollButton {...props} style={{ borderColor: useAuthorColors().border }} type="outline" />;
}

/**
 * This button has no condition: it is drawn for open and ended polls, with or without votes, and
 * for whoever looks at them.
 */
export function ViewResultsButton({ onPress }: PollPressProps) {
  const { t } = useTranslationContext();
  const context = usePollContext();
  const { closeViewResults, openViewResults } = usePollUIStateContext();
  const press = usePollPress(onPress, openViewResults);
  const isOpen = useViewResultsOpen();
  return (
    <>
      <OutlinedButton
        label={t('poll.viewResults.label', 'View Results')}
        onPress={press}
        testID="poll-view-results-button"
      />
      {isOpen && (
        <TitledModal close={closeViewResults} title={t('poll.results.title', 'Poll Results')}>
          <PollResults {...context} />
        </TitledModal>
      )}
    </>
  );
}

export function ShowAllOptionsButton({ onPress }: PollPressProps) {
  const { t } = useTranslationContext();
  // The message and the poll are handed on as props, because PollAllOptions sets up a provider of
  // its own from them.
  const context = usePollContext();
  const { closeAllOptions, openAllOptions } = usePollUIStateContext();
  const press = usePollPress(onPress, openAllOptions);
  const isOpen = useAllOptionsOpen();
  // How many options the card leaves out. It is zero or negative when they fit, and then the
  // button is not drawn. If the constant were 5, a poll of 6 options would give "+1 More Option"
  // and one of 12 "+7 More Options", while one of 3 would give -2 and no button.
  const count = usePollState().options.length - defaultPollOptionCount;
  return (
    <>
      {count > 0 && (
        <GenericPollButton
          label={t('poll.moreOptions.label', {
            count,
            defaultValue_one: '+{{count}} More Option',
            defaultValue_other: '+{{count}} More Options',
          })}
          onPress={press}
          testID="poll-show-all-options-button"
        />
      )}
      {isOpen && (
        <TitledModal close={closeAllOptions} title={t('poll.allOptions.title', 'Poll Options')}>
          <PollAllOptions {...context} />
        </TitledModal>
      )}
    </>
  );
}

export function ShowAllCommentsButton({ onPress }: PollPressProps) {
  const { t } = useTranslationContext();
  const context = usePollContext();
  const { closeAllComments, openAllComments } = usePollUIStateContext();
  const press = usePollPress(onPress, openAllComments);
  const isOpen = useAllCommentsOpen();
  // Chooses the plural form as well as the visibility: 0 draws no button, 1 reads "View 1 comment"
  // and 4 reads "View 4 comments".
  const count = usePollState().answersCount;
  return (
    <>
      {count > 0 && (
        <GenericPollButton
          label={t('poll.viewComments.label', {
            count,
            defaultValue_one: 'View {{count}} comment',
            defaultValue_other: 'View {{count}} comments',
          })}
          onPress={press}
          testID="poll-show-all-comments-button"
        />
      )}
      {isOpen && (
        <TitledModal close={closeAllComments} title={t('poll.comments.title', 'Poll Comments')}>
          <PollAnswersList {...context} />
        </TitledModal>
      )}
    </>
  );
}

export function SuggestOptionButton({ onPress }: PollPressProps) {
  const { t } = useTranslationContext();
  // The button needs an open poll that also allows suggestions. The dialog checks neither, so a
  // text may still be submitted after the poll has ended; a request that fails then goes to
  // `ignoreFailure`.
  const { addOption, allowUserSuggestedOptions, isClosed } = usePollState();
  const { closeSuggestOption, openSuggestOption } = usePollUIStateContext();
  const press = usePollPress(onPress, openSuggestOption);
  const isOpen = useSuggestOptionOpen();
  // Shared by the button and the title of its dialog, so the two cannot drift apart.
  const label = t('poll.suggestOption.label', 'Suggest an option');
  return (
    <>
      {!isClosed && allowUserSuggestedOptions && (
        <GenericPollButton label={label} onPress={press} testID="poll-suggest-option-button" />
      )}
      {isOpen && (
        <PollInputDialog
          closeDialog={closeSuggestOption}
          onSubmit={(text) => ignoreFailure(addOption(text))}
          placeholder={t('poll.suggestOption.placeholder', 'Enter a new option')}
          title={label}
          visible
        />
      )}
    </>
  );
}

/**
 * Unlike the dialog for suggestions, CommentDialog takes nothing but a close function: it reads
 * the user's earlier comment and the call that saves from the poll state. That lets the list of
 * comments open the same dialog for a change.
 */
export function AddCommentButton({ onPress }: PollPressProps) {
  const { t } = useTranslationContext();
  const { allowAnswers, isClosed } = usePollState();
  const { closeAddComment, openAddComment } = usePollUIStateContext();
  const press = usePollPress(onPress, openAddComment);
  const isOpen = useAddCommentOpen();
  return (
    <>
      {!isClosed && allowAnswers && (
        <GenericPollButton
          label={t('poll.addComment.label', 'Add a comment')}
          onPress={press}
          testID="poll-add-comment-button"
        />
      )}
      {isOpen && <CommentDialog close={closeAddComment} />}
    </>
  );
}

export function EndVoteButton() {
  const { t } = useTranslationContext();
  const { endVote, isClosed } = usePollState();
  // The hook has to stay on the left of `||`. Were `isClosed` tested first, the hook would be
  // skipped once the poll closes, and React requires the same hooks on each render.
  if (!useIsPollCreatedByCurrentUser() || isClosed) return null;
  return (
    <OutlinedButton
      label={t('poll.endVote.label', 'End Vote')}
      onPress={() => ignoreFailure(endVote())}
      testID="poll-end-vote-button"
    />
  );
}

/** The actions under a poll's options. */
export function PollButtons() {
  // Each part decides for itself whether it draws a button, so a condition belongs in the part and
  // not here. ShowAllOptionsButton is missing on purpose of layout: PollContent places it directly
  // under the options.
  return (
    <Box style={styles.column}>
      <ViewResultsButton />
      <EndVoteButton />
      <SuggestOptionButton />
      <AddCommentButton />
      <ShowAllCommentsButton />
    </Box>
  );
}

const styles = StyleSheet.create({ column: { gap: primitives.spacingXs } });
