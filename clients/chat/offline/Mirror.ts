import pLimit from 'p-limit';
import type { Cursor } from '../../protocol';
import { type Cancel, sameItems } from '../../shared';
import { idOfCid } from '../channels/channelIds';
import type { DravelChat } from '../DravelChat';
import type { AbstractOfflineDB } from './AbstractOfflineDB';
import { type ChannelImage, ChannelWriter, imageOf, restoreChannel } from './ChannelImage';
import { type Circle, circleOf, circleWrites, readCircle, restoreCircle } from './circle';
import { toKeptChannel } from './entries';
import type { ChannelEntry } from './storedRecords';

/** The chats at the top of the list are stored as a query, so that they show before the others are read. */
const TOP_QUERY = { sort: [{ field: 'last_message_at', direction: -1 }] };
const TOP_COUNT = 30;
/** Few enough for a statement's parameters, and for the screen to go on between two reads. */
const CHANNELS_IN_A_READ = 50;

interface Image {
  cursor?: Cursor;
  circle?: Circle;
  top?: string[];
  /** A channel without an image has rows of which nothing is known. */
  channels: Map<string, ChannelImage | undefined>;
}

/**
 * Keeps the store a copy of what the client holds. The client does all the merging; a little later the difference is
 * written in one transaction with the cursor, so whenever the app ends, catching up from there makes all of it true.
 */
export class Mirror {
  private readonly client: DravelChat;
  private readonly writer: ChannelWriter;
  private readonly inTurn = pLimit(1);
  private stored: Image = { channels: new Map() };
  /** The newest image that is not written yet. */
  private due?: Image;
  private cancelPause?: Cancel;
  /** Before that, an image would lack the chats that are still to be read, and writing it would delete them. */
  private isRestored = false;
  private isStopped = false;

  constructor(
    private readonly db: AbstractOfflineDB,
    private readonly userId: string,
  ) {
    this.client = db.client;
    this.writer = new ChannelWriter(db, userId, (id) => this.client.users.profile(id));
  }

  /** Settles once the top of the list and these chats are in the client. The others follow. */
  restore(urgentCids: string[]): Promise<unknown> {
    const first = this.safely('restore', () => this.restoreFirst(urgentCids));
    void this.safely('restore', async () => {
      try {
        await this.restoreOthers();
      } finally {
        this.isRestored = true;
        this.noteChange();
      }
    });
    return first;
  }

  noteChange(): void {
    const { timers } = this.client;
    if (this.isRestored && !this.isStopped)
      this.cancelPause ??= timers.after(timers.timing.storeDelay, () => void this.flush());
  }

  async flush(): Promise<void> {
    if (!this.isRestored) await this.inTurn(async () => {});
    this.capture();
    await this.safely('write', () => this.write());
  }

  /** Writes what the client holds at this moment, and nothing of what comes after. */
  async stop(): Promise<void> {
    this.capture();
    this.isStopped = true;
    await this.safely('write', () => this.write());
  }

  /** Ends it with `reset`, once all stored chats are in the client: a difference to what is gone would be half a chat. */
  endBy(reset: () => Promise<void>): Promise<void> {
    return this.inTurn(() => {
      this.isStopped = true;
      this.due = undefined;
      return reset();
    });
  }

  private safely(method: string, run: () => Promise<void>): Promise<unknown> {
    return this.inTurn(() => this.db.executeQuerySafely(run, { method }));
  }

  private async restoreFirst(urgentCids: string[]): Promise<void> {
    const { db, client, userId } = this;
    const [cids, syncedAt, circle] = await Promise.all([
      db.getAllChannelCids(),
      db.getLastSyncedAt({ userId }),
      readCircle(db),
    ]);
    this.stored.channels = new Map(cids.map((cid) => [cid, undefined]));
    if (!syncedAt || !circle || this.isStopped) return;
    this.stored.cursor = JSON.parse(syncedAt);
    // A client that is connected already knows better.
    if (!client.sync.cursor) restoreCircle(client, circle);
    const top = (await db.getChannelsForQuery({ userId, options: TOP_QUERY }))?.channels ?? [];
    const urgent = urgentCids.length > 0 ? await db.getChannels({ cids: urgentCids, userId }) : [];
    this.take([...top, ...urgent]);
  }

  private async restoreOthers(): Promise<void> {
    const { db, client, userId, stored } = this;
    const cids = [...stored.channels].flatMap(([cid, image]) => (image ? [] : cid));
    while (cids.length > 0 && stored.cursor && !this.isStopped) {
      await client.timers.sleep(0);
      this.take(await db.getChannels({ cids: cids.splice(0, CHANNELS_IN_A_READ), userId }));
    }
  }

  private take(entries: ChannelEntry[]): void {
    const { batch, channelManager, sync } = this.client;
    const { cursor, channels } = this.stored;
    if (!cursor || this.isStopped) return;
    batch.run(() => {
      for (const entry of entries) {
        const kept = toKeptChannel(entry, this.userId, cursor.seq);
        const channel = channelManager.obtain(idOfCid(entry.channel.cid));
        if (channel.initialized) continue;
        // First, so that a failure further down leaves no chat behind the cursor.
        sync.resumeFrom(cursor);
        restoreChannel(channel, kept, cursor.seq);
        channels.set(entry.channel.cid, imageOf(channel));
      }
    });
    if (entries.length > 0) channelManager.showStored();
  }

  private capture(): void {
    const { client } = this;
    const { cursor } = client.sync;
    this.cancelPause?.();
    this.cancelPause = undefined;
    if (!cursor || !this.isRestored || this.isStopped) return;
    const loaded = client.channelManager
      .loaded()
      .sort((a, b) => b.replica.lastActivityAt - a.replica.lastActivityAt);
    this.due = {
      cursor,
      circle: circleOf(client),
      top: loaded.slice(0, TOP_COUNT).map((channel) => channel.requireCid()),
      channels: new Map(loaded.map((channel) => [channel.requireCid(), imageOf(channel)])),
    };
  }

  /** After a failure the store is as it was, and the next write makes up for it. */
  private async write(): Promise<void> {
    const { db, due, stored, userId, writer } = this;
    if (!due) return;
    this.due = undefined;
    const { cursor, circle, top = [], channels } = due;
    const lists = [
      ...[...stored.channels].flatMap(([cid, image]) =>
        image && channels.get(cid) ? [] : writer.removal(cid),
      ),
      ...[...channels].flatMap(([cid, image]) =>
        image ? writer.changes(stored.channels.get(cid), image) : [],
      ),
      circle && circleWrites(db, stored.circle, circle),
      !sameItems(stored.top, top) && db.upsertCidsForQuery({ ...TOP_QUERY, cids: top, execute: false }),
      cursor !== stored.cursor &&
        db.upsertUserSyncStatus({ userId, lastSyncedAt: JSON.stringify(cursor), execute: false }),
    ];
    await db.executeSqlBatch((await Promise.all(lists)).flatMap((queries) => queries || []));
    this.stored = due;
  }
}
