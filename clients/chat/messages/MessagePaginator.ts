import type { MessagePage, PageAnchor, TimestampNS } from '../../protocol';
import { asError, sameItems } from '../../shared';
import type { MessagePaginatorConfig } from '../ClientConfig';
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import { CORE_NOTIFICATION_TYPE } from '../notifications/types';
import { type Message, MessageStatusTypes } from '../records';
import { publish } from '../store/publish';
import { StateStore } from '../store/StateStore';
import { statusOf } from '../transport/Api';
import type { HeldMessage } from './ChannelMessages';
import { MessageFocus } from './MessageFocus';
import { HEAD, type Placed, START, type Stretch, stretchOf, Timeline } from './Timeline';

export const DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT = 25;
const DEFAULT_FOCUS_LIFETIME_MS = 3000;

export interface MessagePaginatorState {
  /** The shown stretch, oldest first; absent before the first page. */
  items?: Message[];
  isLoading: boolean;
  hasMoreHead: boolean;
  hasMoreTail: boolean;
  lastQueryError?: Error;
}

export interface UnreadSnapshot {
  /** Set only when the member marked messages unread. */
  firstUnreadMessageId: string | null;
  lastReadAt?: TimestampNS;
  lastReadMessageId?: string;
  unreadCount: number;
}

interface JumpOptions {
  focusReason?: string;
  focusSignalTtlMs?: number;
}

const isLocal = (item: HeldMessage) => !item.record;

/** The messages of a channel or of a thread. It holds several stretches of the history and shows one. */
export class MessagePaginator {
  readonly state = new StateStore<MessagePaginatorState>({
    isLoading: false,
    hasMoreHead: false,
    hasMoreTail: true,
  });
  readonly configState: StateStore<{ maxLoadedItems?: number }>;
  readonly aggregateState = new StateStore<{ latestMessage: Message | null }>({ latestMessage: null });
  readonly unreadStateSnapshot = new StateStore<UnreadSnapshot>({
    firstUnreadMessageId: null,
    unreadCount: 0,
  });
  readonly messageFocusSignal: MessageFocus['store'];
  isViewingLive = false;

  private readonly client: DravelChat;
  private readonly timeline = new Timeline();
  private readonly focus: MessageFocus;
  private readonly paging = new Map<string, Promise<unknown>>();
  /** A position inside the shown stretch. */
  private shownAt = HEAD;
  private loads = 0;
  private jumps = 0;
  private lastQueryError?: Error;
  private isPruningSuspended = false;
  private ownPageSize?: number;
  private isStale = false;

  constructor(
    private readonly channel: ChatChannel,
    readonly parentMessageId?: string,
  ) {
    this.client = channel.getClient();
    const { maxLoadedItems } = this.configured;
    this.configState = new StateStore<{ maxLoadedItems?: number }>({ maxLoadedItems });
    this.focus = new MessageFocus(this.client.timers);
    this.messageFocusSignal = this.focus.store;
  }

  /** The configured one, until another is set. Read afresh, since an app may configure it once its chats are there. */
  get pageSize(): number {
    return this.ownPageSize ?? this.configured.pageSize ?? DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT;
  }

  set pageSize(pageSize: number) {
    this.ownPageSize = pageSize;
  }

  get items(): Message[] | undefined {
    return this.state.getLatestValue().items;
  }

  get isLoading(): boolean {
    return this.loads > 0;
  }

  get isActiveIntervalAtHead(): boolean {
    return this.shown?.to === HEAD;
  }

  get hasMoreHead(): boolean {
    return Boolean(this.shown) && !this.isActiveIntervalAtHead;
  }

  get hasMoreTail(): boolean {
    return this.shown?.from !== START;
  }

  get latestMessage(): Message | undefined {
    return this.timeline.newest?.message;
  }

  /** After a restart a message that failed long ago stands last, behind newer ones. */
  get latestMessageAt(): TimestampNS | undefined {
    const { latestMessage, latestStored } = this;
    return latestMessage && Math.max(latestMessage.created_at, latestStored?.message.created_at ?? 0);
  }

  /** The newest message that the service has too. */
  get latestStored(): HeldMessage | undefined {
    const { head, newest } = this.timeline;
    if (newest && !isLocal(newest)) return newest;
    return head && this.timeline.within(head).findLast((item) => !isLocal(item));
  }

  getItem(id: string): Message | undefined {
    return this.timeline.get(id)?.message;
  }

  /** The newest of the service's messages that are held, as the page that the service would give. */
  newestPage(limit: number): MessagePage {
    const { head } = this.timeline;
    const items: HeldMessage[] = head ? this.timeline.within(head) : [];
    const records = items.map(({ record }) => record).filter((record) => record !== undefined);
    const has_older = head?.from !== START || records.length > limit;
    return { messages: records.slice(-limit), has_older, has_newer: false };
  }

  /** Where the unread messages begin; absent while that place is not loaded. */
  getFirstUnread(readUntil: TimestampNS = this.reads.readUntil): Message | undefined {
    const id = this.findFirstUnread(readUntil);
    return id ? this.getItem(id) : undefined;
  }

  reload(): Promise<unknown> {
    const jump = ++this.jumps;
    return this.load(undefined, () => {
      if (jump === this.jumps) this.showAt(HEAD);
    });
  }

  toTail(): Promise<unknown> {
    if (!this.shown) return this.page('first');
    const before = this.shown.from;
    return this.hasMoreTail ? this.page(`before ${before}`, { before }) : Promise.resolve();
  }

  async toHead(): Promise<void> {
    if (!this.shown || !this.hasMoreHead) return;
    const after = this.shown.to;
    await this.page(`after ${after}`, { after });
    this.prune();
  }

  async jumpToTheLatestMessage(): Promise<boolean> {
    this.jumps += 1;
    this.focus.clear();
    try {
      if (this.timeline.head && !this.isStale) {
        // It tells of another page or a jump, and an empty chat would go on showing it.
        this.lastQueryError = undefined;
        this.showAt(HEAD);
      } else await this.reload();
      return true;
    } catch (error) {
      this.tellOf(error, 'messageJumpToLatestFailed', 'The newest messages could not be loaded.');
      return false;
    }
  }

  async jumpToMessage(id: string, options: JumpOptions = {}): Promise<boolean> {
    const jump = ++this.jumps;
    try {
      if (!this.isLoaded(id)) await this.load({ around: id });
      if (!this.isLoaded(id)) throw new Error('That message is no longer there.');
      if (jump === this.jumps) this.showFocused(id, options);
      return true;
    } catch (error) {
      this.tellOf(error, 'messageJumpFailed', 'That message could not be shown.');
      return false;
    }
  }

  /** Goes by the snapshot, because the service may have been told by then that all is read. */
  async jumpToTheFirstUnreadMessage(options: JumpOptions = {}): Promise<void> {
    const jump = ++this.jumps;
    const { firstUnreadMessageId, lastReadMessageId, lastReadAt } = this.unreadStateSnapshot.getLatestValue();
    const readUntil = lastReadAt ?? this.channel.reads.own?.last_read ?? 0;
    const find = () =>
      firstUnreadMessageId && this.isLoaded(firstUnreadMessageId)
        ? firstUnreadMessageId
        : this.findFirstUnread(readUntil);
    const near = firstUnreadMessageId ?? lastReadMessageId;
    if (!find()) {
      await this.load(near ? { around: near } : { first_unread: true }).catch((error) => {
        if (statusOf(error) !== 404) throw error;
      });
    }
    // The message that was read last may have gone by age, and then only paging finds the place.
    while (!find() && this.timeline.head && this.timeline.head.from !== START && jump === this.jumps) {
      await this.load({ before: this.timeline.head.from });
    }
    const id = find();
    if (id && jump === this.jumps) this.showFocused(id, options);
  }

  seedUnreadSnapshot(): void {
    const { reads } = this.channel;
    // The service may have yet to hear of what was just read.
    const lastReadAt = reads.readUntil;
    this.unreadStateSnapshot.next({
      ...reads.unreadSnapshot(),
      lastReadAt,
      ...this.ownWordsAfter(lastReadAt),
      firstUnreadMessageId: null,
    });
  }

  scheduleMessageFocusSignalClear({ token }: { token: unknown }): void {
    this.focus.scheduleClear(token);
  }

  /** Also calls off a jump that is still loading: whoever left the list would come back to that message. */
  clearMessageFocusSignal(): void {
    this.jumps += 1;
    this.focus.clear();
  }

  setPruningSuspended(isSuspended: boolean): void {
    this.isPruningSuspended = isSuspended;
  }

  setViewingLive(isViewingLive: boolean): void {
    this.isViewingLive = isViewingLive;
  }

  /** Adds or replaces by id, on this phone only. */
  ingestItem(message: Message): void {
    this.channel.messages.putLocal(message);
  }

  /** On this phone only. */
  removeItem({ id }: { id: string }): void {
    this.channel.messages.remove(id);
  }

  /** Takes in a page that came with the snapshot of a channel or thread, or was asked for with this anchor. */
  applyPage(page: MessagePage, anchor?: PageAnchor): void {
    const replacesAll = this.isStale && !anchor;
    if (replacesAll) {
      this.timeline.clear(isLocal);
      this.isStale = false;
      this.shownAt = HEAD;
    }
    this.timeline.cover(stretchOf(page, anchor));
    for (const record of page.messages) this.channel.messages.merge(record);
    if (replacesAll) {
      this.channel.messages.release();
      this.bringFailedAlong();
    }
    this.lastQueryError = undefined;
    this.changed();
  }

  /** A message outside the loaded stretches is left for paging to find. */
  place(item: HeldMessage): void {
    const held = this.timeline.get(item.message.id);
    if (!held && !isLocal(item) && !this.timeline.stretchAt(item.position)) return;
    this.timeline.put(item);
    if (held?.message !== item.message || held.position !== item.position) this.changed();
  }

  displace(id: string): void {
    const item = this.timeline.get(id);
    if (!item) return;
    // Where a message stands that was never sent tells nothing of its time.
    if (!isLocal(item)) this.timeline.noteGone(item);
    this.timeline.remove(id);
    this.changed();
  }

  /** Leaves old history for the newest messages, unless a jump means to be where it is. */
  returnToHead(): void {
    if (!this.focus.signal && this.timeline.head) this.showAt(HEAD);
  }

  /** True when so much was removed that the newest message is no longer known. */
  get hasLostHead(): boolean {
    const { head } = this.timeline;
    return head !== undefined && head.from !== START && !this.latestStored;
  }

  /** What is held stays on screen until the next newest page replaces all of it. */
  distrust(): void {
    this.isStale = true;
  }

  /** Lets the oldest messages go when the shown stretch has outgrown the window. */
  prune(): void {
    const { maxLoadedItems } = this.configState.getLatestValue();
    if (!maxLoadedItems || this.isPruningSuspended || !this.shown) return;
    const shown = this.timeline.within(this.shown);
    const oldestKept = shown.length > maxLoadedItems ? shown.at(-maxLoadedItems) : undefined;
    if (!oldestKept || oldestKept.message.status !== MessageStatusTypes.RECEIVED) return;
    const position = Math.ceil(oldestKept.position);
    const dropped = this.timeline.dropBefore(position, isLocal);
    this.channel.messages.release(dropped.map(({ message }) => message.id));
    this.showAt(Math.max(this.shownAt, position));
  }

  private get reads(): { readUntil: TimestampNS } {
    return this.channel.threads.get(this.parentMessageId ?? '') ?? this.channel.reads;
  }

  private get configured(): MessagePaginatorConfig {
    const { config } = this.client;
    const own = this.parentMessageId ? undefined : config.getConfig('channel')?.messagePaginator;
    return { ...config.getConfig('messagePaginator'), ...own };
  }

  private get shown(): Stretch | undefined {
    return this.timeline.stretchAt(this.shownAt);
  }

  /** Left behind a gap, a message that was never sent would look as though it had gone out. */
  private bringFailedAlong(): void {
    for (const { message, position } of this.timeline.within({ from: START, to: HEAD })) {
      if (message.status === MessageStatusTypes.FAILED && !this.timeline.stretchAt(position))
        this.channel.messages.moveToNewest(message.id);
    }
  }

  private isLoaded(id: string): boolean {
    const item = this.timeline.get(id);
    return Boolean(item && this.timeline.stretchAt(item.position));
  }

  private isUnreadSince(readUntil: TimestampNS) {
    return ({ message }: Placed) => message.created_at > readUntil && message.user?.id !== this.client.userId;
  }

  /** Own words read themselves, and the service is not told if their writer leaves before they are sent. */
  private ownWordsAfter(readUntil: TimestampNS = 0): Partial<UnreadSnapshot> {
    const { head } = this.timeline;
    const items = head ? this.timeline.within(head) : [];
    const last = items[items.findIndex(this.isUnreadSince(readUntil)) - 1]?.message;
    if (!last || last.created_at <= readUntil) return {};
    return { lastReadAt: last.created_at, lastReadMessageId: last.id };
  }

  /** Known only from a stretch that reaches back to what was read. */
  private findFirstUnread(readUntil: TimestampNS): string | undefined {
    const isUnread = this.isUnreadSince(readUntil);
    for (const stretch of this.timeline.stretches) {
      const items = this.timeline.within(stretch);
      // All that was read can have gone by age.
      const oldest = Math.min(stretch.goneSince ?? HEAD, items[0]?.message.created_at ?? HEAD);
      const reachesBack = stretch.from === START || oldest <= readUntil;
      if (!reachesBack) return undefined;
      const found = items.find(isUnread) ?? (stretch.to === HEAD ? items.at(-1) : undefined);
      if (found) return found.message.id;
    }
    return undefined;
  }

  private showAt(position: number): void {
    this.shownAt = position;
    this.changed();
  }

  private showFocused(id: string, { focusSignalTtlMs = DEFAULT_FOCUS_LIFETIME_MS }: JumpOptions): void {
    this.showAt(this.timeline.get(id)?.position ?? HEAD);
    this.focus.set(id, focusSignalTtlMs);
  }

  /** Asking for a page that is under way joins that load. */
  private page(key: string, anchor?: PageAnchor): Promise<unknown> {
    const loading = this.paging.get(key) ?? this.load(anchor).finally(() => this.paging.delete(key));
    this.paging.set(key, loading);
    return loading;
  }

  private async load(anchor?: PageAnchor, onLoaded?: () => void): Promise<void> {
    const query = { parent_id: this.parentMessageId, limit: this.pageSize, anchor };
    this.loads += 1;
    this.changed();
    try {
      // Events reach only a channel whose state was loaded.
      if (!this.channel.initialized) await this.channel.ensureLoaded();
      await this.client.api.read('queryMessages', { ...query, cid: this.channel.requireCid() }, (page) => {
        this.applyPage(page, anchor);
        onLoaded?.();
      });
    } catch (error) {
      this.lastQueryError = asError(error);
      throw error;
    } finally {
      this.loads -= 1;
      this.changed();
    }
  }

  private tellOf(error: unknown, type: keyof typeof CORE_NOTIFICATION_TYPE, message: string): void {
    this.client.notifications.addError({
      message,
      options: { type: CORE_NOTIFICATION_TYPE[type], originalError: asError(error) },
      origin: { emitter: 'MessagePaginator' },
    });
  }

  private changed(): void {
    this.client.batch.schedule(this.publish);
  }

  private readonly publish = (): void => {
    const { shown, isLoading, hasMoreHead, hasMoreTail, lastQueryError } = this;
    // An own message shows even when no page could be loaded.
    const stretch = shown ?? (this.timeline.newest && { from: START, to: HEAD });
    const messages = stretch && this.timeline.within(stretch).map(({ message }) => message);
    const items = sameItems(this.items, messages) ? this.items : messages;
    publish(this.aggregateState, { latestMessage: this.latestMessage ?? null });
    publish(this.state, { items, isLoading, hasMoreHead, hasMoreTail, lastQueryError });
  };
}
