export interface CallReactionOption {
  type: 'reaction' | 'raised-hand';
  /** What travels to the others, who find the option by it. */
  emoji_code: string;
  custom: object;
  /** The emoji that is drawn. */
  icon: string;
}

export const defaultEmojiReactions: readonly CallReactionOption[] = [
  { type: 'reaction', emoji_code: ':rolling_on_the_floor_laughing:', custom: {}, icon: '🤣' },
  { type: 'reaction', emoji_code: ':like:', custom: {}, icon: '👍' },
  { type: 'reaction', emoji_code: ':rocket:', custom: {}, icon: '🚀' },
  { type: 'reaction', emoji_code: ':dislike:', custom: {}, icon: '👎' },
  { type: 'reaction', emoji_code: ':fireworks:', custom: {}, icon: '🎉' },
  { type: 'reaction', emoji_code: ':raised-hands:', custom: {}, icon: '🙌' },
  { type: 'raised-hand', emoji_code: ':raised-hand:', custom: {}, icon: '✋' },
];
