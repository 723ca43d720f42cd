import type { MessageRecord, ThreadSnapshot } from '../../protocol';
import type { ChatChannel } from '../channels/ChatChannel';
import { idOfCid } from '../channels/channelIds';
import type { DravelChat } from '../DravelChat';
import { DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT } from '../messages/MessagePaginator';
import type { Message } from '../records';
import { PagedQuery } from '../store/PagedQuery';
import { publishContent } from '../store/publish';
import { StateStore } from '../store/StateStore';
import { ChatThread } from './ChatThread';

const PAGE_SIZE = 25;

const lastReplyAt = (thread: ChatThread) => thread.messagePaginator.latestMessageAt ?? 0;

const takesPart = ({ thread_participant_ids: ids = [], user_id }: MessageRecord, userId = '') =>
  user_id === userId || ids.includes(userId);

/** The threads that the user began or answered in, the most recently answered first. */
class ThreadPaginator extends PagedQuery<ChatThread> {
  readonly listed = new Set<ChatThread>();

  constructor(private readonly client: DravelChat) {
    super();
  }

  protected loadPage(next?: string): Promise<string | undefined> {
    const query = { limit: PAGE_SIZE, next, message_limit: DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT };
    const send = async () => {
      const answer = await this.client.api.request('queryThreads', query);
      const channels = new Set(answer.threads.map((snapshot) => this.channelOf(snapshot)));
      await Promise.all([...channels].map((channel) => channel.ensureLoaded()));
      return answer;
    };
    return this.client.sync.query(send, (answer) => {
      // After a gap a listed thread may be gone, and others may belong between the pages.
      if (!next && !this.reached) this.listed.clear();
      for (const snapshot of answer.threads) {
        const parentMessage = this.client.hydrator.message(snapshot.parent);
        const thread = this.client.threads.ensure({ channel: this.channelOf(snapshot), parentMessage });
        thread.applySnapshot(snapshot, answer.seq);
        this.listed.add(thread);
      }
      return answer.next;
    });
  }

  protected collect(): ChatThread[] {
    return [...this.listed].sort((a, b) => lastReplyAt(b) - lastReplyAt(a));
  }

  private channelOf({ parent }: ThreadSnapshot): ChatChannel {
    return this.client.channelManager.obtain(idOfCid(parent.cid));
  }
}

/** Keeps the one object of each thread, and the user's list of threads. */
export class ChatThreadManager {
  /** New threads that are not in the list yet. */
  readonly state = new StateStore<{ unseenThreadIds: string[] }>({ unseenThreadIds: [] });
  readonly paginator: ThreadPaginator;
  private readonly threads = new Map<string, ChatThread>();
  /** Answered messages that are not held. Their update, which follows every reply, tells who takes part. */
  private readonly awaitedParents = new Set<string>();
  private unseen: string[] = [];
  private isRegistered = false;
  private listsShown = 0;

  constructor(private readonly client: DravelChat) {
    this.paginator = new ThreadPaginator(client);
  }

  /** From now on `state` follows the service, beginning with what has come already. */
  registerSubscriptions(): void {
    this.isRegistered = true;
    this.publishUnseen();
  }

  unregisterSubscriptions(): void {
    this.isRegistered = false;
  }

  get(parentMessageId: string): ChatThread | undefined {
    return this.threads.get(parentMessageId);
  }

  ensure({ channel, parentMessage }: { channel: ChatChannel; parentMessage: Message }): ChatThread {
    const { id } = parentMessage;
    const thread =
      this.threads.get(id) ?? new ChatThread(channel, channel.messages.get(id)?.message ?? parentMessage);
    this.threads.set(id, thread);
    if (!thread.channel.threads.has(id)) {
      thread.channel.threads.set(id, thread);
      thread.channel.messages.showLocalReplies(id);
    }
    return thread;
  }

  /** A list is on screen: it is loaded, unless it is complete already. */
  activate(): void {
    this.listsShown += 1;
    const isComplete = this.paginator.isInitialized && this.unseen.length === 0;
    // A failure stands in the paginator's `lastQueryError`.
    if (isComplete) this.paginator.recover();
    else this.reload().catch(() => {});
  }

  deactivate(): void {
    this.listsShown = Math.max(0, this.listsShown - 1);
  }

  async reload(): Promise<void> {
    const { paginator } = this;
    // Asking now would only join the load of a later page.
    if (paginator.isLoading && paginator.isInitialized) await paginator.reload().catch(() => {});
    const known = this.unseen;
    // The first page may not hold all the new ones, so paging begins anew behind it.
    if (known.length > 0) paginator.distrust();
    await paginator.reload();
    this.setUnseen(this.unseen.filter((id) => !known.includes(id) && !this.isListed(id)));
  }

  /** Takes any change of a message, held or not. */
  noteMessage(channel: ChatChannel | undefined, record: MessageRecord, isNew: boolean): void {
    const { userId, batch } = this.client;
    if (this.awaitedParents.delete(record.id) && takesPart(record, userId)) this.noteUnseen(record.id);
    const id = record.parent_id;
    if (!isNew || !id) return;
    const parent = channel?.messages.get(id)?.record;
    if (this.isListed(id)) batch.schedule(this.publishList);
    else if (record.user_id === userId || (parent && takesPart(parent, userId))) this.noteUnseen(id);
    else if (!parent) this.awaitedParents.add(id);
  }

  unlist(thread: ChatThread): void {
    if (this.paginator.listed.delete(thread)) this.client.batch.schedule(this.publishList);
  }

  forgetChannel(channel: ChatChannel): void {
    for (const thread of channel.threads.values()) this.unlist(thread);
  }

  recover(): void {
    if (this.listsShown > 0) this.paginator.recover();
  }

  clear(): void {
    this.threads.clear();
    this.awaitedParents.clear();
    this.paginator.listed.clear();
    this.paginator.clear();
    this.setUnseen([]);
  }

  private isListed(id: string): boolean {
    const thread = this.threads.get(id);
    return thread !== undefined && this.paginator.listed.has(thread);
  }

  private noteUnseen(id: string): void {
    if (!this.isListed(id) && !this.unseen.includes(id)) this.setUnseen([...this.unseen, id]);
  }

  private setUnseen(ids: string[]): void {
    this.unseen = ids;
    this.publishUnseen();
  }

  private publishUnseen(): void {
    if (this.isRegistered) publishContent(this.state, { unseenThreadIds: this.unseen });
  }

  private readonly publishList = (): void => this.paginator.follow();
}
