import { Parser } from 'htmlparser2';

const MAX_TITLE = 200;
const MAX_TEXT = 400;
// Each tag costs the parser as much as its depth, so a page of nothing but open tags would take half a minute.
const MAX_DEPTH = 100;
const CHARSET = /charset\s*=\s*["']?([\w-]+)/i;

function decode(body: Buffer, contentType: string) {
  const named = CHARSET.exec(contentType) ?? CHARSET.exec(body.toString('latin1', 0, 2048));
  try {
    return new TextDecoder(named?.[1]).decode(body);
  } catch {
    return body.toString();
  }
}

function readTags(html: string) {
  const meta = new Map<string, string>();
  let title = '';
  let titleState: 'before' | 'inside' | 'after' = 'before';
  let depth = 0;
  const parser: Parser = new Parser({
    onopentag(tag, { property, name, content }) {
      if (++depth > MAX_DEPTH) parser.pause();
      const key = (property ?? name)?.toLowerCase();
      if (tag === 'meta' && key && content?.trim() && !meta.has(key)) meta.set(key, content);
      // Drawings further down have titles of their own.
      if (tag === 'title' && titleState === 'before') titleState = 'inside';
    },
    ontext(text) {
      if (titleState === 'inside') title += text;
    },
    onclosetag(tag) {
      depth -= 1;
      if (tag === 'title') titleState = 'after';
    },
  });
  parser.end(html);
  return { meta, title };
}

function tidy(text: string | undefined, maxLength: number) {
  const characters = [
    ...(text ?? '')
      .trim()
      .slice(0, 20 * maxLength)
      .replace(/\s+/g, ' '),
  ];
  const cut = characters.length > maxLength ? [...characters.slice(0, maxLength - 1), '…'] : characters;
  return cut.join('') || undefined;
}

/** What a page says about itself; `image` is the address as the page wrote it. */
export function describePage(body: Buffer, contentType: string) {
  const { meta, title } = readTags(decode(body, contentType));
  return {
    title: tidy(meta.get('og:title') ?? title, MAX_TITLE),
    text: tidy(meta.get('og:description') ?? meta.get('description'), MAX_TEXT),
    image: meta.get('og:image')?.trim(),
  };
}
