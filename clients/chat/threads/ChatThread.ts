/*
 * Holds what one client knows of a thread: its replies, its unread count, its draft and the state
 * that views follow. Snapshots from the service, whether asked for by `reload` or brought by the
 * list of threads, pass through `applySnapshot`; single changes come in through the `note`,
 * `merge` and `on` methods. After a lost connection `distrust` must come first, as `recover`
 * reloads only a thread that is stale and in use.
 */
import {
  type MessageRecord,
  nowNs,
  type ReadRecord,
  type Seq,
  type ThreadSnapshot,
  type TimestampNS,
} from '../../protocol';
import { type DraftStore, mergeSnapshotDraft } from '../channels/ChannelReplica';
import type { ChatChannel } from '../channels/ChatChannel';
import { ReadMarker } from '../channels/ReadMarker';
import { UnreadCounter } from '../channels/UnreadCounter';
import { MessageComposer } from '../composer/MessageComposer';
import type { DravelChat } from '../DravelChat';
import type { MessageOperations } from '../messages/MessageOperations';
import { MessagePaginator } from '../messages/MessagePaginator';
import type { Message } from '../records';
import { publish, publishContent } from '../store/publish';
import { StateStore, type Unsubscribe } from '../store/StateStore';
import { UseCount } from '../store/UseCount';

/**
 * `isStateStale` is true until a snapshot has been applied. `replyCount` and `deletedAt` are
 * copied from the parent message, and `read` holds an entry for the own user alone.
 */
export interface ThreadState {
  isStateStale: boolean;
  isLoading: boolean;
  channel: ChatChannel;
  parentMessage?: Message;
  replyCount?: number;
  deletedAt?: TimestampNS;
  read: Record<string, { unreadMessageCount?: number }>;
}

/** The replies to one message. */
export class ChatThread {
  readonly id: string;
  readonly state: StateStore<ThreadState>;
  readonly messagePaginator: MessagePaginator;
  /** The channel's own, so that replies and messages keep their common order. */
  readonly messageOperations: MessageOperations;
  readonly draft: DraftStore = new StateStore({});

  private readonly client: DravelChat;
  private readonly counter = new UnreadCounter();
  private readonly marker: ReadMarker;
  /**
   * Nothing happens when the last user leaves; `recover` merely looks whether there is one.
   */
  private readonly activations = new UseCount(() => {});
  private reloading?: Promise<void>;
  private composer?: MessageComposer;

  constructor(
    readonly channel: ChatChannel,
    parentMessage: Message,
  ) {
    const { id } = parentMessage;
    this.id = id;
    this.client = channel.getClient();
    this.state = new StateStore<ThreadState>({ isStateStale: true, isLoading: false, channel, read: {} });
    this.messagePaginator = new MessagePaginator(channel, id);
    this.messageOperations = channel.messageOperations;
    this.marker = new ReadMarker({
      client: this.client,
      counter: this.counter,
      send: async (message_id) =>
        this.client.api.write('markRead', { cid: channel.requireCid(), parent_id: id, message_id }),
      onChange: () => this.readChanged(),
    });
    // Fills in the parent's fields, and so has to come after `state` is made.
    this.onParentChanged(parentMessage);
  }

  /** Made when it is first asked for, and the same from then on. */
  get messageComposer(): MessageComposer {
    const compositionContext = { channel: this.channel, thread: this };
    this.composer ??= new MessageComposer({ client: this.client, compositionContext });
    return this.composer;
  }

  /** The thread is on screen until the result is called, and is loaded again after a lost connection. */
  activate(): Unsubscribe {
    return this.activations.add();
  }

  get readUntil(): TimestampNS {
    // The later of the recorded read and what the marker has due; without a record the first
    // counts as 0.
    return Math.max(this.counter.record?.last_read ?? 0, this.marker.dueUntil);
  }

  countUnread(): number {
    return this.counter.count;
  }

  markRead(): void {
    const latest = this.messagePaginator.latestStored;
    // For someone who only reads along, the service counts nothing until their first mark.
    const hasUnread = this.counter.count > 0 || !this.counter.record;
    if (latest && hasUnread) this.marker.mark(latest);
  }

  /**
   * Calls made while a load is under way share its promise, so two views that open together cause
   * one request. The `finally` step runs later than this method, so `isLoading` cannot turn false
   * before it has turned true.
   */
  reload(): Promise<void> {
    const query = { parent_id: this.id, message_limit: this.messagePaginator.pageSize };
    const loading =
      this.reloading ??
      this.client.api
        .read('getThread', query, (snapshot) => this.applySnapshot(snapshot, snapshot.seq))
        .finally(() => {
          this.reloading = undefined;
          publish(this.state, { isLoading: false });
        });
    this.reloading = loading;
    publish(this.state, { isLoading: true });
    return loading;
  }

  /**
   * The list of threads calls this too, which is why a listed thread is fresh without a reload of
   * its own.
   */
  applySnapshot({ parent, page, read, draft }: ThreadSnapshot, seq: Seq): void {
    this.channel.messages.merge(parent);
    this.messagePaginator.applyPage(page);
    if (read) this.counter.merge(read);
    this.readChanged();
    mergeSnapshotDraft(this.draft, draft, seq);
    publish(this.state, { isStateStale: false });
  }

  /**
   * Other people's reads are ignored, and so is a record that changes nothing in the counter.
   */
  mergeRead(read: ReadRecord): void {
    if (read.user_id === this.client.userId && this.counter.merge(read)) this.readChanged();
  }

  /** Takes any change of a reply by someone else. */
  noteReply(record: MessageRecord, isNew: boolean): void {
    this.counter.note(record, isNew);
    this.readChanged();
  }

  forgetReply(id: string): void {
    this.counter.forget(id);
    this.readChanged();
  }

  onParentChanged(parentMessage: Message): void {
    const { reply_count: replyCount = 0, deleted_at: deletedAt } = parentMessage;
    publish(this.state, { parentMessage, replyCount, deletedAt });
  }

  /**
   * Keeps a deletion time that is already known; otherwise the local clock gives one, so that
   * views see the thread as deleted.
   */
  onParentRemoved(): void {
    publish(this.state, { deletedAt: this.state.getLatestValue().deletedAt ?? nowNs() });
    this.client.threads.unlist(this);
  }

  /**
   * Loads nothing: what is held stays readable, marked as stale, until `recover` or a view reloads
   * it.
   */
  distrust(): void {
    this.counter.distrust();
    this.messagePaginator.distrust();
    publish(this.state, { isStateStale: true });
  }

  /**
   * A failed reload is swallowed here and leaves the state stale, so the next `recover` tries
   * again.
   */
  recover(): void {
    void this.marker.flush();
    // The screen asks only once, and that may have been without a connection.
    if (this.activations.isUsed && this.state.getLatestValue().isStateStale) this.reload().catch(() => {});
  }

  private readChanged(): void {
    this.client.batch.schedule(this.publishRead);
  }

  /**
   * A field and not a method, so that the batch is handed the same function each time. Without a
   * user there is no key to publish under, and the state stays as it is.
   */
  private readonly publishRead = (): void => {
    const { userId } = this.client;
    if (userId)
      publishContent(this.state, { read: { [userId]: { unreadMessageCount: this.counter.count } } });
  };
}
