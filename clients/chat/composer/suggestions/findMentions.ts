import type { ChatUser } from '../../records';
import type { MentionSuggestion, UserSuggestion } from './types';

const BROADCASTS = ['channel', 'here'] as const;

/** Without case and accents, and with one kind of apostrophe. Every offset stays where it was. */
const fold = (text: string) =>
  text
    .replace(/[’‘ʼ]/g, "'")
    .replace(/[\u00c0-\u1fff]/g, (letter) => letter.normalize('NFD').charAt(0))
    .toLowerCase();

export const displayName = (user: ChatUser): string => user.name?.trim() || user.id;

// A script without capitals may have no blanks either, so there a word can begin at any letter.
const WITHIN_WORD = /[\p{Ll}\p{N}]/u;

/** Where the first word begins with the query, or -1. */
function indexOfWord(text: string, query: string): number {
  let at = text.indexOf(query);
  while (at > 0 && WITHIN_WORD.test(text.charAt(at - 1))) at = text.indexOf(query, at + 1);
  return at;
}

function matchUser(user: ChatUser, query: string) {
  const name = displayName(user);
  const at = indexOfWord(fold(name), fold(query));
  const token = name.slice(at, at + query.length);
  const parts = [name.slice(0, at), token, name.slice(at + query.length)].filter(Boolean);
  const suggestion: UserSuggestion = { ...user, mentionType: 'user', tokenizedDisplayName: { token, parts } };
  // Compared as plain text: the first use of `localeCompare` takes several frames.
  return { at, suggestion, rank: `${Math.sign(at)}${fold(name)}` };
}

/** People with a name that begins with the query, first names before others; then "@channel" and "@here". */
export function findMentions(
  query: string,
  people: ChatUser[],
  withBroadcasts: boolean,
): MentionSuggestion[] {
  const users = people
    .map((user) => matchUser(user, query))
    .filter(({ at }) => at >= 0)
    .sort((a, b) => (a.rank < b.rank ? -1 : 1))
    .map(({ suggestion }) => suggestion);
  const broadcasts = withBroadcasts ? BROADCASTS.filter((word) => word.startsWith(fold(query))) : [];
  return [...users, ...broadcasts.map((mentionType) => ({ id: `@${mentionType}`, mentionType }))];
}
