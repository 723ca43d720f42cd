/*
 * Keeps the read positions of a channel's members on this phone and turns them into the state that
 * is shown. Records from the service enter through merge and messages of other people through
 * note. The own record and count live in the counter, those of other members in a map. A reading
 * goes out through the marker, or stays here as a held message. Both the marker's changes and the
 * merges end in one scheduled publish, which takes the values as they are when it runs.
 */
import type { MessageRecord, ReadRecord, Whole } from '../../protocol';
import { compact } from '../../shared';
import type { DravelChat } from '../DravelChat';
import type { UnreadSnapshot } from '../messages/MessagePaginator';
import type { Message } from '../records';
import { publishContent } from '../store/publish';
import type { ChatChannel } from './ChatChannel';
import type { ReadState } from './channelState';
import { ReadMarker } from './ReadMarker';
import { UnreadCounter } from './UnreadCounter';

/** How far each member has read a channel, and the own unread count. */
export class ChannelReads {
  readonly counter = new UnreadCounter();
  readonly marker: ReadMarker;
  private readonly client: DravelChat;
  private readonly others = new Map<string, ReadRecord>();
  /** The newest message that was read on this phone only. */
  private readHere?: Message;

  constructor(private readonly channel: ChatChannel) {
    this.client = channel.getClient();
    this.marker = new ReadMarker({
      client: this.client,
      counter: this.counter,
      send: async (message_id) =>
        this.client.api.write('markRead', { cid: channel.requireCid(), message_id }),
      onChange: () => this.changed(),
    });
  }

  get own(): ReadRecord | undefined {
    return this.counter.record;
  }

  get readUntil(): number {
    // The furthest of three times wins: with a last_read of 100, a dueUntil of 120 and nothing
    // read here only, the answer is 120.
    return Math.max(this.own?.last_read ?? 0, this.marker.dueUntil, this.readHere?.created_at ?? 0);
  }

  ofOthers(): ReadRecord[] {
    return [...this.others.values()];
  }

  unreadSnapshot(): UnreadSnapshot {
    const { own, readHere } = this;
    // A local reading stands in for the service's only while it is newer, so a later reading that
    // the service reports takes over by itself.
    const isReadHere = readHere && readHere.created_at > (own?.last_read ?? 0);
    return {
      firstUnreadMessageId: own?.first_unread_message_id ?? null,
      lastReadAt: isReadHere ? readHere.created_at : own?.last_read,
      lastReadMessageId: isReadHere ? readHere.id : own?.last_read_message_id,
      unreadCount: this.counter.count,
    };
  }

  markRead(): void {
    const { initialized, messagePaginator } = this.channel;
    const latest = messagePaginator.latestStored;
    // A count of zero is not enough, because a local reading gives that too without the service
    // knowing. Its own last_read must also have reached the newest stored message.
    const isKnownRead =
      this.counter.count === 0 && (this.own?.last_read ?? 0) >= (latest?.message.created_at ?? 0);
    if (initialized && !isKnownRead) this.marker.mark(latest);
  }

  markReadLocally(): void {
    const latest = this.channel.messagePaginator.latestStored;
    this.readHere = latest?.message;
    // The counter gets the position of the newest message, so that later arrivals still count. The
    // own record stays as the service gave it.
    this.counter.assumeRead(latest?.position ?? 0);
    this.changed();
  }

  /** The newest message, unless the service knows that it has arrived here. */
  undeliveredMessageId(): string | undefined {
    const latest = this.channel.messagePaginator.latestStored?.message;
    if (!latest || !this.own || latest.user?.id === this.client.userId) return undefined;
    // Having read a message implies having received it, so the later of both times counts. With
    // last_read 50 and last_delivered_at 80, a message of 90 is undelivered and one of 80 is not.
    const known = Math.max(this.own.last_read, this.own.last_delivered_at ?? 0);
    return latest.created_at > known ? latest.id : undefined;
  }

  merge(record: ReadRecord): void {
    // The counter judges the own record by itself. For others an equal version is taken again, and
    // an older one is dropped.
    if (record.user_id === this.client.userId) this.mergeOwn(record);
    else if (record.version >= (this.others.get(record.user_id)?.version ?? 0))
      this.others.set(record.user_id, record);
    this.changed();
  }

  /** Takes any change of a message by someone else. */
  note(record: MessageRecord, isNew: boolean): void {
    const { unreadStateSnapshot: snapshot, isViewingLive } = this.channel.messagePaginator;
    const { unreadCount, firstUnreadMessageId } = snapshot.getLatestValue();
    // After marking unread, what is seen live is not marked read either.
    const staysUnread = !isViewingLive || firstUnreadMessageId !== null;
    // One that came live may not have been seen after all, and was left out until now.
    if (this.counter.note(record, isNew) && staysUnread)
      snapshot.partialNext({ unreadCount: Math.max(unreadCount + 1, this.counter.count) });
    this.changed();
  }

  distrust(): void {
    this.readHere = undefined;
    this.counter.distrust();
    // The positions stay on show, but with version 0 they give way to the next record that
    // arrives. Setting a key that exists does not disturb the loop.
    for (const [id, record] of this.others) this.others.set(id, { ...record, version: 0 });
  }

  changed(): void {
    this.client.batch.schedule(this.publish);
  }

  private mergeOwn(record: ReadRecord): void {
    // Taken before the merge, because the own record is read from the counter that the merge
    // changes. The snapshot is replaced only when the mark has moved to another message.
    const markedBefore = this.own?.first_unread_message_id;
    const marked = record.first_unread_message_id;
    if (this.counter.merge(record) && marked && marked !== markedBefore) {
      this.readHere = undefined;
      this.channel.messagePaginator.unreadStateSnapshot.next(this.unreadSnapshot());
    }
  }

  private readonly publish = (): void => {
    const read: Record<string, ReadState> = {};
    for (const id of this.channel.replica.memberIds) {
      const isOwn = id === this.client.userId;
      const record = isOwn ? this.own : this.others.get(id);
      // A member without a record is left out of the state, and a record of someone who is no
      // member is held but not shown.
      if (!record) continue;
      const { last_read, last_read_message_id, last_delivered_at } = record;
      const unread_messages = isOwn ? this.counter.count : 0;
      read[id] = compact<Whole<ReadState>>({
        last_read,
        last_read_message_id,
        last_delivered_at,
        unread_messages,
      });
    }
    publishContent(this.channel.state, { read });
  };
}
