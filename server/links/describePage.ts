import { Parser } from 'htmlparser2';

const MAX_TITLE = 200;
const MAX_TEXT = 400;
// Each tag costs the parser as much as its depth, so a page of nothing but open tags would take half a minute.
const MAX_DEPTH = 100;
// Of one tag. The parser collects them all, and each costs more than the one before.
const MAX_ATTRIBUTES = 1000;
/** In bytes. */
const STRIDE = 16 * 1024;
const CHARSET = /charset\s*=\s*["']?([\w-]+)/i;

function decoderOf(body: Buffer, contentType: string) {
  const named = CHARSET.exec(contentType) ?? CHARSET.exec(body.toString('latin1', 0, 2048));
  try {
    return new TextDecoder(named?.[1]);
  } catch {
    return new TextDecoder();
  }
}

async function readTags(body: Buffer, decoder: TextDecoder, takeTurn: () => Promise<void>) {
  const meta = new Map<string, string>();
  let title = '';
  let titleState: 'before' | 'inside' | 'after' = 'before';
  let depth = 0;
  let attributes = 0;
  const isBearable = () => depth <= MAX_DEPTH && attributes <= MAX_ATTRIBUTES;
  const parser: Parser = new Parser({
    onattribute() {
      attributes += 1;
      if (!isBearable()) parser.pause();
    },
    onopentag(tag, { property, name, content }) {
      attributes = 0;
      depth += 1;
      if (!isBearable()) parser.pause();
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
  for (let at = 0; at < body.length && isBearable(); at += STRIDE) {
    await takeTurn();
    // Only as a stream does Node decode the quotes and dashes of "windows-1252".
    parser.write(decoder.decode(body.subarray(at, at + STRIDE), { stream: true }));
  }
  parser.end();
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

/**
 * What a page says about itself; `image` is the address as the page wrote it. Between the strides of reading it, everybody
 * else gets their turn.
 */
export async function describePage(body: Buffer, contentType: string, takeTurn: () => Promise<void>) {
  const { meta, title } = await readTags(body, decoderOf(body, contentType), takeTurn);
  return {
    title: tidy(meta.get('og:title') ?? title, MAX_TITLE),
    text: tidy(meta.get('og:description') ?? meta.get('description'), MAX_TEXT),
    image: meta.get('og:image')?.trim(),
  };
}
