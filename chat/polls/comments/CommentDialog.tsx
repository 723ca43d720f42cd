/*
 * Opens the text dialog for the user's comment on the poll, filled with the earlier comment if
 * there is one, and sends the result through the poll state.
 */
import { useTranslationContext } from '../../root/i18n/TranslationContext';
import { PollInputDialog } from '../dialogs/PollInputDialog';
import { ignoreFailure, usePollState } from '../state/usePollState';

/** Writes the user's comment, or changes it. */
export function CommentDialog({ close }: { close: () => void }) {
  const { t } = useTranslationContext();
  // Without an earlier comment `initialValue` is undefined.
  const { addComment, ownAnswer } = usePollState();
  return (
    <PollInputDialog
      closeDialog={close}
      initialValue={ownAnswer?.answer_text}
      onSubmit={(text) => ignoreFailure(addComment(text))}
      placeholder={t('poll.addComment.placeholder', 'Your comment')}
      title={t('poll.addComment.label', 'Add a comment')}
      visible
    />
  );
}
