import type { SuggestionTrigger } from './types';

export interface TypedTrigger {
  trigger: SuggestionTrigger;
  query: string;
  /** The offset of the trigger character. */
  start: number;
}

// A trigger begins a word, so neither "ann@mail.org" nor "Café:12" opens a list, and ":)" or ":D" stay smileys.
// A name may hold blanks and any punctuation. Where a script writes no blanks, neither does who types "@" within it.
const PATTERNS: [SuggestionTrigger, RegExp][] = [
  ['/', /^\/(\w*)$/],
  [':', /(?:^|[^\p{L}\p{M}\p{N}_:/]):([\w+-]{2,32})$/u],
  ['@', /(?:^|[\s("“„«、。，！？：（「\p{Lo}\p{M}])@((?:[^\s@][^\n@]{0,63})?)$/u],
];

const LONGEST_MATCH = 70;

/** What is being typed just before the caret. The cost does not grow with the text. */
export function findTrigger(text: string, caret: number): TypedTrigger | undefined {
  const tail = text.slice(Math.max(0, caret - LONGEST_MATCH), caret);
  for (const [trigger, pattern] of PATTERNS) {
    const query = pattern.exec(tail)?.[1];
    if (query === undefined) continue;
    const start = caret - query.length - 1;
    if (trigger !== '/' || start === 0) return { trigger, query, start };
  }
  return undefined;
}
