import { signsOf } from '../../../common';

/** The first letters of the first and the last word, or of the first word alone for a `count` of 1. */
export function getInitialsFromName(name: string, count = 2) {
  const [first, ...others] = name.trim().split(/\s+/);
  const words = count > 1 ? [first, others.at(-1)] : [first];
  return words.map((word) => signsOf(word ?? '')[0] ?? '').join('');
}
