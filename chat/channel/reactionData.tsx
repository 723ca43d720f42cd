import type { SupportedReaction } from '../root/contexts/MessagesContext';
import { Emoji } from '../ui/emoji/Emoji';
import { emojis } from '../ui/emoji/emojis';
import { toUnicodeScalarString } from '../ui/emoji/toUnicodeScalarString';

const MAIN_REACTIONS = { like: '👍', haha: '😂', love: '❤️', wow: '😮', sad: '😢' };

const reaction = (type: string, emoji: string): SupportedReaction => ({
  // biome-ignore lint/correctness/noComponentHookFactories: called only while the module loads
  Icon: ({ size = 12, style, testID }) => <Emoji item={emoji} size={size} style={style} testID={testID} />,
  type,
});

/** The reactions that are offered and shown by default: the five of the quick row, then the picker's grid. */
export const reactionData: SupportedReaction[] = [
  ...Object.entries(MAIN_REACTIONS).map(([type, emoji]) => ({ ...reaction(type, emoji), isMain: true })),
  ...emojis.map((emoji) => reaction(toUnicodeScalarString(emoji), emoji)),
];
