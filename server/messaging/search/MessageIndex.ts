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

/**
 * What messages can be found by. It lives in memory and is read anew at every start: so no word reaches the disk a
 * second time, where deleting would have to find it, and sending writes nothing more.
 */
export class MessageIndex {
  private readonly chats = new Map<string, Map<Seq, Entry>>();

  constructor(private readonly db: Pick<Database, 'afterCommit'>) {}

  load(rows: Iterable<Indexed>) {
    for (const row of rows) this.entriesOf(row.cid).set(row.position, toEntry(row));
  }

  /** Inside a write, for a new or changed message. */
  note(row: Indexed) {
    if (row.deleted_at) this.forget(row);
    else this.db.afterCommit(() => this.load([row]));
  }

  forget({ cid, position }: Indexed) {
    this.db.afterCommit(() => this.chats.get(cid)?.delete(position));
  }

  forgetChat(cid: string) {
    this.db.afterCommit(() => this.chats.delete(cid));
  }

  /** The positions of the matching messages, in no order. It knows nothing of who may see them. */
  find(cids: string[], { text, pinned, attachment_types: types }: Partial<MessageSearch>): Seq[] {
    const matches = matcherOf(text);
    const isWanted = (type?: string) => types?.includes(type ?? '');
    const found: Seq[] = [];
    for (const cid of cids) {
      for (const entry of this.chats.get(cid)?.values() ?? []) {
        if (pinned !== undefined && entry.isPinned !== pinned) continue;
        if (types && !entry.attachmentTypes?.some(isWanted)) continue;
        if (matches(entry.folded)) found.push(entry.position);
      }
    }
    return found;
  }

  private entriesOf(cid: string) {
    const entries = this.chats.get(cid) ?? new Map<Seq, Entry>();
    this.chats.set(cid, entries);
    return entries;
  }
}
