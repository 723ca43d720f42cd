// Each word is looked for in every message of a chat, so their number needs a bound.
const MAX_TERMS = 20;

/** Leaves no difference of letter case, accent or emoji style. Upper case last: it has one sigma, and "SS" for "ß". */
export const foldText = (text: string): string =>
  text
    .normalize('NFKD')
    .toLowerCase()
    .toUpperCase()
    .replace(/[\u0300-\u036f]|\ufe0f/g, '');

/** The test for a folded text: it must hold every word of the query, anywhere. No sign has a meaning of its own. */
export function matcherOf(query = ''): (folded: string) => boolean {
  const terms = [...new Set(foldText(query).match(/\S+/g))].slice(0, MAX_TERMS);
  // The word that one text lacks is mostly lacking in the next: tried first, it makes many words as quick as one.
  let rare = '';
  return (folded) => {
    if (!folded.includes(rare)) return false;
    const lacking = terms.find((term) => !folded.includes(term));
    rare = lacking ?? rare;
    return lacking === undefined;
  };
}

/** One page of people, by name. */
export interface PeopleSearch {
  name?: string;
  descending?: boolean;
  limit: number;
  offset?: number;
}

/** A message must meet every condition that is given. */
export interface MessageSearch {
  /** Without it, all chats of the caller. */
  cids?: string[];
  /** Only chats that one of these people is in. */
  member_ids?: string[];
  text?: string;
  type?: string;
  pinned?: boolean;
  /** It carries an attachment of one of these types. The card of a link is none. */
  attachment_types?: string[];
  oldest_first?: boolean;
  limit: number;
  next?: string;
}
