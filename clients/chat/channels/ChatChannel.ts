import type { RequestOf } from '../../protocol';
import { MessageComposer } from '../composer/MessageComposer';
import type { DravelChat } from '../DravelChat';
import type { ChatEvent, ChatEventType, Subscription } from '../events';
import { Emitter } from '../events';
import { ChannelMessages } from '../messages/ChannelMessages';
import { MessageOperations } from '../messages/MessageOperations';
import { MessagePaginator } from '../messages/MessagePaginator';
import { ChannelWatchStatus, type Command, type Member, type Message } from '../records';
import { publish } from '../store/publish';
import { StateStore, type Unsubscribe } from '../store/StateStore';
import { UseCount } from '../store/UseCount';
import type { ChatThread } from '../threads/ChatThread';
import { ChannelReads } from './ChannelReads';
import { ChannelReplica, type DraftStore } from './ChannelReplica';
import { CooldownTimer } from './CooldownTimer';
import { cidOfId, isDistinctId } from './channelIds';
import { type ChannelData, createChannelState } from './channelState';
import { ReceiptsTracker } from './ReceiptsTracker';
import { Typing } from './Typing';

/** What the service needs to make a channel that does not exist yet. */
export interface ChannelCreation {
  id?: string;
  member_ids: string[];
  name?: string;
}

export interface ChannelConfig {
  readEvents?: { enabled?: boolean; localUnreadCountEnabled?: boolean };
  markTypes?: string[];
}

type Profile = { name?: string; image?: string };
type WithMembers = Promise<{ members: Member[] }>;

/** One chat. The object lasts as long as the client's user, and so does whatever is being written in it. */
export class ChatChannel {
  readonly state = createChannelState();
  readonly configState = new StateStore<{
    availableCommands: Command[];
    readEvents?: ChannelConfig['readEvents'];
  }>({
    availableCommands: [],
    readEvents: { enabled: true },
  });
  readonly messagePaginator: MessagePaginator;
  readonly messageOperations: MessageOperations;
  readonly messageReceiptsTracker: ReceiptsTracker;
  readonly cooldownTimer: CooldownTimer;
  /** The state was loaded, and the user is still a member. */
  initialized = false;
  /** Set by an app for a channel that is to be shown without being made on the service. */
  isProvisional = false;
  offlineMode = false;
  watchStatus: ChannelWatchStatus = ChannelWatchStatus.NotWatching;

  // The rest of the library works with these; views do not.
  readonly replica: ChannelReplica;
  readonly messages = new ChannelMessages(this);
  readonly reads: ChannelReads;
  readonly typing = new Typing(this);
  readonly draft: DraftStore = new StateStore({});
  readonly threads = new Map<string, ChatThread>();
  readonly events = new Emitter();
  creation?: ChannelCreation;
  /** The `watch` whose answer is not applied yet. */
  watching?: Promise<void>;

  private readonly activations = new UseCount((active) => publish(this.state, { active }));
  private loading?: Promise<void>;
  private composer?: MessageComposer;

  constructor(
    private readonly client: DravelChat,
    /** Absent until the service has named the channel. */
    public id?: string,
  ) {
    this.state.partialNext({ aiState: client.aiActivity.stateOf(this.cid) });
    this.replica = new ChannelReplica(this);
    this.reads = new ChannelReads(this);
    this.messagePaginator = new MessagePaginator(this);
    this.messageOperations = new MessageOperations(this);
    this.messageReceiptsTracker = new ReceiptsTracker(this);
    this.cooldownTimer = new CooldownTimer(client.timers);
    this.messagePaginator.aggregateState.subscribe(() => client.channelManager.listsChanged());
  }

  get cid(): string | undefined {
    return this.id && cidOfId(this.id);
  }

  /** Made when it is first asked for, and the same from then on. */
  get messageComposer(): MessageComposer {
    this.composer ??= new MessageComposer({ client: this.client, compositionContext: { channel: this } });
    return this.composer;
  }

  get data(): ChannelData | undefined {
    return this.state.data;
  }

  /** Absent until the channel is loaded. */
  get config(): ChannelConfig | undefined {
    if (!this.initialized) return undefined;
    const { readEvents } = this.configState.getLatestValue();
    return { readEvents, markTypes: this.client.settings.getLatestValue().mark_types };
  }

  get pendingDisposal(): boolean {
    return this.state.pendingDisposal;
  }

  get isTyping(): boolean {
    return this.typing.isTyping;
  }

  getClient(): DravelChat {
    return this.client;
  }

  requireCid(): string {
    if (!this.cid) throw new Error('This chat has not been opened yet.');
    return this.cid;
  }

  on<Type extends ChatEventType>(type: Type, handler: (event: ChatEvent<Type>) => void): Subscription {
    return this.events.on(type, handler);
  }

  /** Makes the channel when it does not exist, loads its state and its newest messages, and follows its events. */
  watch(): Promise<void> {
    this.messagePaginator.returnToHead();
    this.watching = this.load(this.creation ?? { id: this.id, reopen: true }).catch((error) => {
      this.watching = undefined;
      throw error;
    });
    return this.watching;
  }

  /** Loads the state unless it is held. Unlike `watch` it brings nobody back into a direct chat. */
  async ensureLoaded(): Promise<void> {
    if (this.initialized) return;
    this.loading ??= this.load(this.creation ?? { id: this.id }).finally(() => {
      this.loading = undefined;
    });
    await this.loading;
  }

  /** The channel is on screen until the result is called. */
  activate(): Unsubscribe {
    // A screen does not watch what is watched already, yet opening a direct chat brings back whoever left it.
    const isDeserted = this.initialized && isDistinctId(this.id) && this.state.memberCount === 1;
    // If that fails, the next message brings them back.
    if (isDeserted) this.watch().catch(() => {});
    return this.activations.add();
  }

  countUnread(): number {
    return this.reads.counter.count;
  }

  markReadLocally(): void {
    this.reads.markReadLocally();
  }

  async markUnread({ message_id }: { message_id: string }): Promise<void> {
    const undo = await this.reads.marker.cancel();
    try {
      await this.client.api.write('markUnread', { cid: this.requireCid(), message_id });
    } catch (error) {
      undo();
      throw error;
    }
    this.messagePaginator.unreadStateSnapshot.next(this.reads.unreadSnapshot());
  }

  /** Cheap to call at every start: the speaker's own listening does not count, nor does a second one. */
  async markMessagePlayed(messageId: string): Promise<unknown> {
    const { api, userId } = this.client;
    const { message, record } = this.messages.get(messageId) ?? {};
    const hasPlayed = record?.played_by?.some(({ user_id }) => user_id === userId);
    if (hasPlayed || (message && message.user?.id === userId)) return;
    return api.write('markPlayed', { message_id: messageId });
  }

  /** Announces the own typing; cheap to call for every letter. */
  keystroke(parentId?: string): void {
    this.typing.keystroke(parentId);
  }

  /** Never rejects. */
  stopTyping(parentId?: string): Promise<void> {
    return this.typing.stop(parentId);
  }

  /** Never rejects. */
  sendEvent({ event }: { event: { type: 'typing.stop'; parent_id?: string } }): Promise<void> {
    return this.stopTyping(event.parent_id);
  }

  /** Without a message in the answer, the message is gone. */
  async sendAction(messageId: string, action: Record<string, string>): Promise<{ message?: Message }> {
    const { message } = await this.client.api.write('sendAction', { message_id: messageId, action });
    return { message: message && this.client.hydrator.message(message) };
  }

  async getMessagesById(ids: string[]): Promise<Message[]> {
    return this.client.api.read('getMessages', { cid: this.requireCid(), ids }, ({ messages }) =>
      messages.flatMap((record) => this.messages.merge(record) ?? []),
    );
  }

  async stopAIResponse(): Promise<void> {
    await this.client.api.request('stopAIResponse', { cid: this.requireCid() });
  }

  async addMembers({ members }: { members: string[] }): WithMembers {
    await this.client.api.write('addMembers', { cid: this.requireCid(), user_ids: members });
    return this.withMembers();
  }

  /** The own id means leaving. */
  async removeMembers({ members }: { members: string[] }): WithMembers {
    await this.client.api.write('removeMembers', { cid: this.requireCid(), user_ids: members });
    return this.withMembers();
  }

  async updatePartial({
    set,
    unset = [],
  }: {
    set?: Profile & { custom?: Profile };
    unset?: (keyof Profile)[];
  }): WithMembers {
    const valueFor = (field: keyof Profile) =>
      unset.includes(field) ? '' : (set?.[field] ?? set?.custom?.[field]);
    const image = valueFor('image');
    await this.client.api.write('updateChannel', {
      cid: this.requireCid(),
      name: valueFor('name'),
      image: image && this.client.addresses.toStored(image),
    });
    return this.withMembers();
  }

  pin(): Promise<unknown> {
    return this.updateMembership({ pinned: true });
  }

  unpin(): Promise<unknown> {
    return this.updateMembership({ pinned: false });
  }

  archive(): Promise<unknown> {
    return this.updateMembership({ archived: true });
  }

  unarchive(): Promise<unknown> {
    return this.updateMembership({ archived: false });
  }

  mute(): Promise<unknown> {
    return this.updateMembership({ muted: true });
  }

  unmute(): Promise<unknown> {
    return this.updateMembership({ muted: false });
  }

  async delete(): Promise<unknown> {
    return this.client.api.write('deleteChannel', { cid: this.requireCid() });
  }

  private load(which: Omit<RequestOf<'watchChannel'>, 'message_limit'>): Promise<void> {
    const query = { ...which, message_limit: this.messagePaginator.pageSize };
    return this.client.api.read('watchChannel', query, (snapshot) => {
      this.watching = undefined;
      const lasting = this.client.channelManager.applySnapshot(snapshot, snapshot.seq, this);
      if (lasting !== this) this.giveWayTo(lasting);
    });
  }

  private async updateMembership(change: { pinned?: boolean; archived?: boolean; muted?: boolean }) {
    return this.client.api.write('updateMembership', { cid: this.requireCid(), ...change });
  }

  private withMembers() {
    return { members: Object.values(this.state.members) };
  }

  /** The service named a channel that has its object already. Whoever still holds this one sees the same state. */
  private giveWayTo(lasting: ChatChannel): void {
    if (this.state.supersededBy) return;
    this.id = lasting.id;
    this.creation = undefined;
    const mirror = () =>
      this.state.next({
        ...lasting.state.getLatestValue(),
        active: this.state.active,
        supersededBy: lasting,
      });
    lasting.state.subscribe(mirror);
    mirror();
  }
}
