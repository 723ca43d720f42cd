import { Parser } from 'htmlparser2';

const MAX_TITLE = 200;
const MAX_TEXT = 400;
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
  new Parser({
    onopentag(tag, { property, name, content }) {
      const key = (property ?? name)?.toLowerCase();
      if (tag === 'meta' && key && content?.trim() && !meta.has(key)) meta.set(key, content);
      // Drawings further down have titles of their own.
      if (tag === 'title' && titleState === 'before') titleState = 'inside';
    },
    ontext(text) {
      if (titleState === 'inside') title += text;
    },
    onclosetag(tag) {
      if (tag === 'title') titleState = 'after';
    },
  }).end(html);
  return { meta, title };
}

function tidy(text: string | undefined, maxLength: number) {
  const characters = [...(text ?? '').replace(/\s+/g, ' ').trim()];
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
