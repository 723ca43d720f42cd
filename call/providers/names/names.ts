import { signsOf } from '../../../common';

const TITLE_LENGTH = 15;

/** "A", "A and B", "A, B, and C". Names beyond `max` are dropped without a mark. */
export function generateCallTitle(names: readonly string[], max = names.length + 1): string {
  const taken = names.slice(0, max);
  if (taken.length < Math.max(max, 2)) return taken.join(' and ');
  return `${taken.slice(0, -1).join(', ')}, and ${taken.at(-1)}`;
}

/** Shortens a long name. An emoji that the cut would halve is left out whole. */
export function generateParticipantTitle(name: string): string {
  if (name.length <= TITLE_LENGTH) return name;
  let kept = '';
  for (const sign of signsOf(name)) {
    if (kept.length + sign.length > TITLE_LENGTH) break;
    kept += sign;
  }
  return `${kept}...`;
}

/** The first sign of the first word and of the last. */
export function getInitialsOfName(name: string): string {
  const [first = '', ...others] = name.split(' ');
  return [first, ...others.slice(-1)].map((word) => signsOf(word)[0]?.toUpperCase() ?? '').join('');
}
