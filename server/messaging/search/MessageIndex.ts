import { foldText, type MessageSearch, matcherOf, type Seq } from '../../../clients/protocol';
import type { Database } from '../../core/Database';
import { bodyOf, type MessageRow } from '../messages/records';

type Indexed = Pick<MessageRow, 'cid' | 'position' | 'deleted_at' | 'body'>;

interface Entry {
  position: Seq;
  folded: string;
  isPinned: boolean;
  attachmentTypes?: (string | undefined)[];
}

type Test = (entry: Entry) => boolean;
type Course = Pick<MessageSearch, 'next' | 'oldest_first' | 'limit'>;

interface Found {
  positions: Seq[];
  next?: string;
}

/** Looking at the clock takes longer than looking through a short text. */
const LETTERS_BETWEEN_LOOKS = 20_000;

function toEntry(row: Indexed): Entry {
  const { text = '', pinned_at, attachments } = bodyOf(row);
  return {
    position: row.position,
    folded: foldText(text),
    isPinned: pinned_at !== undefined,
    attachmentTypes: attachments
      ?.filter(({ og_scrape_url, title_link }) => !og_scrape_url && !title_link)
      .map(({ type }) => type),
  };
}

/** Where the entry of `position` stands, or would stand. */
function placeOf(entries: Entry[], position: Seq) {
  let [low, high] = [0, entries.length];
  while (low < high) {
    const middle = (low + high) >>> 1;
    if ((entries[middle] as Entry).position < position) low = middle + 1;
    else high = middle;
  }
  return low;
}

export function testOf({ text, pinned, attachment_types: types }: Partial<MessageSearch>): Test {
  const matches = matcherOf(text);
  const isWanted = (type = '') => types?.includes(type);
  return ({ attachmentTypes, folded, isPinned }: Entry) =>
    (pinned === undefined || isPinned === pinned) &&
    (!types || Boolean(attachmentTypes?.some(isWanted))) &&
    matches(folded);
}

/**
 * What messages can be found by. It lives in memory and is read anew at every start: so no word reaches the disk a
 * second time, where deleting would have to find it, and sending writes nothing more.
 */
export class MessageIndex {
  /** The entries of each chat, oldest first. */
  private readonly chats = new Map<string, Entry[]>();

  constructor(private readonly db: Pick<Database, 'afterCommit'>) {}

  /** At the start, oldest first. */
  load(rows: Iterable<Indexed>) {
    for (const row of rows) this.entriesOf(row.cid).push(toEntry(row));
  }

  /** Inside a write, for a new or changed message. */
  note(row: Indexed) {
    this.db.afterCommit(() => this.replace(row, row.deleted_at ? [] : [toEntry(row)]));
  }

  forget(row: Indexed) {
    this.db.afterCommit(() => this.replace(row, []));
  }

  forgetChat(cid: string) {
    this.db.afterCommit(() => this.chats.delete(cid));
  }

  /**
   * The positions of the messages beyond `next` that pass the test, in the order asked for, until `limit` are found or
   * `endsAt` has come: then `next` says where to go on. It knows nothing of rights.
   */
  find(cid: string, meets: Test, { next, oldest_first, limit }: Course, endsAt: number): Found {
    const entries = this.chats.get(cid) ?? [];
    const step = oldest_first ? 1 : -1;
    const start = oldest_first
      ? placeOf(entries, Number(next ?? 0) + 1)
      : placeOf(entries, Number(next ?? Infinity)) - 1;
    const positions: Seq[] = [];
    let letters = 0;
    for (let at = start; at >= 0 && at < entries.length; at += step) {
      const entry = entries[at] as Entry;
      if (meets(entry)) positions.push(entry.position);
      letters += entry.folded.length;
      const isOver = letters > LETTERS_BETWEEN_LOOKS && performance.now() > endsAt;
      if (letters > LETTERS_BETWEEN_LOOKS) letters = 0;
      if (isOver || positions.length === limit) return { positions, next: String(entry.position) };
    }
    return { positions };
  }

  private entriesOf(cid: string) {
    const entries = this.chats.get(cid) ?? [];
    this.chats.set(cid, entries);
    return entries;
  }

  private replace({ cid, position }: Indexed, by: Entry[]) {
    const entries = this.entriesOf(cid);
    const at = placeOf(entries, position);
    entries.splice(at, entries[at]?.position === position ? 1 : 0, ...by);
  }
}
