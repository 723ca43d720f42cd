import { parseLinksFromText } from '../../../clients/chat';
import { truncateText } from '../helpers/text';
import { CODE_SPAN } from './syntax';

const MAX_LINK_LABEL = 200;
const CODE = new RegExp(`(${CODE_SPAN})`);
const WRITTEN_LINK = /(\[[^[\]\n]+\]\((?:[^\s()]|\([^\s()]*\))+\))/;
const PHONE_ADDRESS = /^(?:tel|sms):\+?[\d(]/i;
/** Linkifying costs more than everything else, and most stretches can't hold an address. */
export const MAY_HOLD_ADDRESS = /\.[^\s.]|\/\/|@/;

/** People type backslashes to be seen, as in ¯\_(ツ)_/¯, so theirs are escaped too. */
const escapeText = (text: string) => text.replace(/[\\`[<"']/g, '\\$&');

function toLink(label: string, url: string) {
  return `[${escapeText(label).replaceAll(']', '\\]')}](${escapeText(url).replaceAll(')', '\\)')})`;
}

/** Cuts `text` at a pattern that is one group, and converts the matches and what lies between them. */
function convert(
  text: string,
  pattern: RegExp,
  match: (part: string) => string,
  rest: (part: string) => string,
) {
  return text
    .split(pattern)
    .map((part, index) => (index % 2 ? match(part) : rest(part)))
    .join('');
}

function linkAddresses(text: string) {
  let result = '';
  let done = 0;
  for (const { index, raw, url } of MAY_HOLD_ADDRESS.test(text) ? parseLinksFromText(text) : []) {
    if (text[index - 1] === '@') continue;
    result += escapeText(text.slice(done, index)) + toLink(truncateText(raw, MAX_LINK_LABEL), url);
    done = index + raw.length;
  }
  return result + escapeText(text.slice(done));
}

/** "[label](address)" is a link only with a real address: "seats[2](left)" must keep its words. */
function keepWrittenLink(written: string) {
  const middle = written.indexOf('](');
  const label = written.slice(1, middle);
  const target = written.slice(middle + 2, -1);
  const [link] = parseLinksFromText(target);
  const url = PHONE_ADDRESS.test(target) ? target : link?.raw === target && link.url;
  return url && label.trim() ? toLink(label, url) : linkAddresses(written);
}

const prepareProse = (text: string) =>
  convert(text, WRITTEN_LINK, keepWrittenLink, linkAddresses).replace(/\n {2,}/g, '\n');

/** Turns what a person typed into markdown: addresses become links, and what is no markup is escaped. */
export function generateMarkdownText(text?: string): string | undefined {
  if (!text) return undefined;
  const tidy = text
    .replace(/[\uFFFC\f]/g, ' ')
    .replace(/\r\n?/g, '\n')
    .trim();
  return convert(tidy, CODE, (code) => code, prepareProse).replaceAll('\n```', '\n\n```');
}
