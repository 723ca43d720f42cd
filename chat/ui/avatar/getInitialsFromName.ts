/** A flag, or one character with its accents, skin tone, tags and whatever is joined to it. */
const FIRST_SIGN =
  /^(?:\p{Regional_Indicator}{2}|.(?:\p{M}|\p{Emoji_Modifier}|[\u{E0020}-\u{E007F}]|\u200d.)*)/u;

/** The first letters of the first and the last word, or of the first word alone for a `count` of 1. */
export function getInitialsFromName(name: string, count = 2) {
  const [first, ...others] = name.trim().split(/\s+/);
  const words = count > 1 ? [first, others.at(-1)] : [first];
  return words.map((word) => word?.match(FIRST_SIGN)?.[0] ?? '').join('');
}
