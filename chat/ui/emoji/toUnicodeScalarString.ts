const toScalar = (character: string) =>
  `U+${character.codePointAt(0)?.toString(16).toUpperCase().padStart(4, '0')}`;

/** The reaction type of an emoji, such as "U+2639-U+FE0F". */
export const toUnicodeScalarString = (emoji: string) => Array.from(emoji, toScalar).join('-');
