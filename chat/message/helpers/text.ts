const KEYCAP = /[#*0-9]\uFE0F?\u20E3/gu;
const PICTURE = /\p{Extended_Pictographic}|\p{Regional_Indicator}|\p{Emoji_Modifier}/gu;
/** Joins, varies or tags the pictures beside it. */
const GLUE = /\u200D|\uFE0F|[\u{E0020}-\u{E007F}]/gu;

/** At least one emoji, and beside emojis only white space. */
export function hasOnlyEmojis(text: string): boolean {
  const withoutPictures = text.replace(KEYCAP, '').replace(PICTURE, '');
  return withoutPictures !== text && !withoutPictures.replace(GLUE, '').trim();
}

/** At most `length` characters, `omission` included. */
export function truncateText(text: string, length: number, omission = '...'): string {
  const characters = [...text];
  if (characters.length <= length) return text;
  return characters.slice(0, length - omission.length).join('') + omission;
}
