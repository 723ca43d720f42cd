export type { MessageActionsProps } from './layer/LiftedHosts';
export { MessageActionList, type MessageActionListProps } from './menu/MessageActionList';
export { MessageActionListItem, type MessageActionListItemProps } from './menu/MessageActionListItem';
export {
  EmojiViewerButton,
  MessageReactionPicker,
  MessageReactionPickerList,
  type MessageReactionPickerProps,
} from './reactions/MessageReactionPicker';
export { MessageUserReactions, type MessageUserReactionsProps } from './who-reacted/MessageUserReactions';
export {
  MessageUserReactionsAvatar,
  type MessageUserReactionsAvatarProps,
  type ReactionRow,
} from './who-reacted/MessageUserReactionsAvatar';
export type { MessageUserReactionsItemProps } from './who-reacted/MessageUserReactionsItem';
export { MessageUserReactionsSelectorItem } from './who-reacted/ReactionSelector';
export {
  reconcileUpdatedReactionInList,
  removeReactionFromList,
  upsertReactionInList,
} from './who-reacted/reactionListRules';
export { useFetchReactions } from './who-reacted/useFetchReactions';
