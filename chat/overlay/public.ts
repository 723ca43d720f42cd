export type { MessageActionsProps } from './layer/LiftedHosts';
export * from './menu/MessageActionList';
export * from './menu/MessageActionListItem';
export * from './reactions/MessageReactionPicker';
export * from './who-reacted/MessageUserReactions';
export * from './who-reacted/MessageUserReactionsAvatar';
export * from './who-reacted/MessageUserReactionsItem';
export { MessageUserReactionsSelectorItem } from './who-reacted/ReactionSelector';
export {
  reconcileUpdatedReactionInList,
  removeReactionFromList,
  upsertReactionInList,
} from './who-reacted/reactionListRules';
export { useFetchReactions } from './who-reacted/useFetchReactions';
