export { type CallReactionOption, defaultEmojiReactions } from './reactions';
