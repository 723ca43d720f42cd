/*
 * Ties the poll form to the message-input context: the modal's own close request and the form
 * share one `closePollCreationDialog`, and the form is also handed that context's `sendMessage`.
 */
import { CreatePoll } from '../polls/create/CreatePoll';
import { PollModal } from '../polls/dialogs/PollModal';
import { useMessageInputContext } from '../root/contexts/MessageInputContext';
import { useTranslationContext } from '../root/i18n/TranslationContext';

/** The form of a new poll, while the message-input context asks for it. */
export function PollCreationDialog() {
  const { t } = useTranslationContext();
  const { closePollCreationDialog, createPollOptionGap, sendMessage, showPollCreationDialog } =
    useMessageInputContext();
  // Comes after both hooks, so their order is the same whether the dialog shows or not.
  if (!showPollCreationDialog) return null;
  return (
    <PollModal
      aria-label={t('attachmentPicker.poll.label', 'Create Poll')}
      onRequestClose={closePollCreationDialog}
      visible
    >
      <CreatePoll {...{ closePollCreationDialog, createPollOptionGap, sendMessage }} />
    </PollModal>
  );
}
