import type { LinkRecord } from '../../clients/protocol';
import type { Context } from '../context';
import { Refused } from '../core/errors';
import { Workers } from '../core/FairQueue';
import type { Files } from '../files/Files';
import { resizePicture } from '../files/media';
import { describePage } from './describePage';
import { type AddressRule, type Fetched, isPublicAddress, publicFetch } from './publicFetch';

const MAX_BYTES = 4 * 1024 * 1024;
const MAX_PAGE_BYTES = 1024 * 1024;
/** Of one person, since each may be held whole in memory. */
const MAX_AT_ONCE = 8;
const PICTURE_SIZE = { w: 1024, h: 1024, resize: 'clip' } as const;

export interface LinkOptions {
  isAllowed?: AddressRule;
  timeoutMs?: number;
}

// One sentence for every cause, so that nobody can map the server's network by the answers.
const unreadable = () => new Refused(422, 'That link could not be read.');

/** The picture becomes a file of ours: the site never learns who reads the message, or when. */
async function keepPicture(files: Files, userId: string, { body }: Fetched) {
  const picture = await resizePicture(body, PICTURE_SIZE, [userId], (make) => make());
  const store = () => files.store(userId, 'preview.webp', [picture]);
  return (await files.withRoomFor(userId, picture.length, store)).file;
}

type Parts = Pick<Context, 'files' | 'shares'>;

async function read(
  { files, shares }: Parts,
  userId: string,
  address: string,
  options: LinkOptions,
): Promise<LinkRecord> {
  const { isAllowed = isPublicAddress, timeoutMs = 8000 } = options;
  const limits = { isAllowed, maxBytes: MAX_BYTES, signal: AbortSignal.timeout(timeoutMs) };
  const page = await publicFetch(new URL(address), limits);
  if (page.contentType.startsWith('image/'))
    return { og_scrape_url: address, image_url: await keepPicture(files, userId, page) };
  if (!/html/i.test(page.contentType)) throw unreadable();

  const { title, text, image } = await describePage(
    page.body.subarray(0, MAX_PAGE_BYTES),
    page.contentType,
    () => shares.takeTurn(userId),
  );
  const fetchPicture = async (link: string) =>
    keepPicture(files, userId, await publicFetch(new URL(link, page.url), limits));
  const image_url = image ? await fetchPicture(image).catch(() => undefined) : undefined;
  if (!title && !text && !image_url) throw unreadable();
  return { og_scrape_url: address, title, text, image_url };
}

const readers = new Map<string, Workers>();

function readerOf(userId: string) {
  const reader = readers.get(userId) ?? new Workers(MAX_AT_ONCE);
  readers.set(userId, reader);
  return reader;
}

/** Title, text and picture of a public web page. */
export const readLink = (
  parts: Parts,
  userId: string,
  address: string,
  options: LinkOptions = {},
): Promise<LinkRecord> =>
  readerOf(userId)
    .do([userId], () => read(parts, userId, address, options))
    .catch(() => {
      throw unreadable();
    });
