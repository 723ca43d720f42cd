import { LinkifyIt } from 'linkify-it';

export interface FoundLink {
  /** Where `raw` begins in the text. */
  index: number;
  /** As it was written. */
  raw: string;
  /** With a scheme. */
  url: string;
}

/** Half the short words of a language are names of countries' addresses, as in "All is well.So come along". */
const FORGOTTEN_SPACE = /^(?!www\.)[^/]*\.\p{Lu}\p{Ll}+$/u;

let linkify: LinkifyIt | undefined;

/** The links and mail addresses of a text, in their order. */
export function parseLinksFromText(text: string): FoundLink[] {
  // Neither a browser nor a phone opens an ftp address any more, so it must not look like a link.
  linkify ??= new LinkifyIt({ fuzzyLink: true, fuzzyEmail: true }).add('ftp:', null);
  return (linkify.match(text) ?? [])
    .filter(({ raw, schema }) => schema || !FORGOTTEN_SPACE.test(raw))
    .map(({ index, raw, url }) => ({ index, raw, url }));
}
