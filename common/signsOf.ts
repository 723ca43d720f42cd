/** A flag, or one character with its accents, skin tone, tags and whatever is joined to it. */
const SIGN = /\p{Regional_Indicator}{2}|[\s\S](?:\p{M}|\p{Emoji_Modifier}|[\u{E0020}-\u{E007F}]|\u200d.)*/gu;

/** Splits a text into what a reader sees as single signs. The phone has no `Intl.Segmenter`. */
export const signsOf = (text: string): string[] => text.match(SIGN) ?? [];
