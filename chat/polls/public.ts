export { Poll, PollContent, PollHeader, type PollProps } from './card/Poll';
export {
  PollAllOptions,
  PollAllOptionsContent,
  type PollAllOptionsContentProps,
  type PollAllOptionsProps,
} from './card/PollAllOptions';
export {
  AddCommentButton,
  EndVoteButton,
  PollButtons,
  ShowAllCommentsButton,
  ShowAllOptionsButton,
  SuggestOptionButton,
  ViewResultsButton,
} from './card/PollButtons';
export { PollOption, type PollOptionProps, VoteButton, type VoteButtonProps } from './card/PollOption';
export { AnswerListAddCommentButton, PollAnswerListItem } from './comments/PollAnswerListItem';
export {
  PollAnswersList,
  PollAnswersListContent,
  type PollAnswersListContentProps,
  type PollAnswersListProps,
} from './comments/PollAnswersList';
export { CreatePoll, type CreatePollProps } from './create/CreatePoll';
export { CreatePollContent } from './create/CreatePollContent';
export {
  type CreatePollContentContextValue,
  CreatePollContentProvider,
  useCreatePollContentContext,
} from './create/CreatePollContentContext';
export { CreatePollOption, type CreatePollOptionProps } from './create/CreatePollOption';
export { CreatePollOptions, type CreatePollOptionsProps } from './create/CreatePollOptions';
export { MultipleVotesSettings } from './create/MultipleVotesSettings';
export { PollInputDialog, type PollInputDialogProps } from './dialogs/PollInputDialog';
export { PollModal, type PollModalProps } from './dialogs/PollModal';
export { PollModalHeader, type PollModalHeaderProps } from './dialogs/PollModalHeader';
export { GenericPollButton, type GenericPollButtonProps } from './GenericPollButton';
export {
  PollOptionFullResults,
  PollOptionFullResultsContent,
  type PollOptionFullResultsContentProps,
  type PollOptionFullResultsProps,
  renderPollOptionFullResultsItem,
} from './results/PollOptionFullResults';
export {
  PollResults,
  PollResultsContent,
  type PollResultsContentProps,
  type PollResultsProps,
} from './results/PollResults';
export {
  PollResultsItem,
  type PollResultsItemProps,
  ShowAllVotesButton,
  type ShowAllVotesButtonProps,
} from './results/PollResultsItem';
export {
  PollContextProvider,
  type PollContextValue,
  type PollPressProps,
  usePollContext,
} from './state/PollContext';
export {
  type PollPaginationOptions,
  usePollAnswersPagination,
  usePollOptionVotesPagination,
} from './state/pagination';
export { usePollState, usePollStateStore, usePollTextTranslation } from './state/usePollState';
