/*
 * Holds a channel's records as the service versions them, and derives the published state from
 * them. Snapshots and single changes pass through the merge methods, which drop what is older than
 * the held record and hand messages, reads and drafts on to the channel's other parts. A gap in
 * the events lowers the held versions without emptying the records, so that the next snapshot wins
 * over them while the old state stays visible. Changes schedule one publish, which rebuilds the
 * state from whatever is held by then.
 */
import type {
  ChannelRecord,
  ChannelSnapshot,
  DraftRecord,
  MembershipRecord,
  MessageRecord,
  ReadRecord,
  Seq,
  Whole,
} from '../../protocol';
import { compact, reuse } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { isShownInChannel } from '../messages/ChannelMessages';
import { ChannelWatchStatus, type ChatUser, type Command, type Member, type Message } from '../records';
import { publish, publishContent } from '../store/publish';
import type { StateStore } from '../store/StateStore';
import type { ChatChannel } from './ChatChannel';
import type { ChannelData } from './channelState';

export type DraftStore = StateStore<{ draft?: DraftRecord }>;

type OwnFields = 'pinned_at' | 'archived_at';

/** No member has a role in this service. */
const memberOf = (user: ChatUser): Whole<Omit<Member, 'channel_role' | OwnFields>> => ({
  user_id: user.id,
  user,
});

/** True when the draft is newer than the held one. */
function mergeDraft(store: DraftStore, draft: DraftRecord): boolean {
  // With no draft held the comparison starts at -1, so that even a draft of version 0 is taken.
  const isNewer = draft.version > (store.getLatestValue().draft?.version ?? -1);
  if (isNewer) store.next({ draft });
  return isNewer;
}

/** A snapshot without a draft says that there is none, as of its own moment. */
export function mergeSnapshotDraft(store: DraftStore, draft: DraftRecord | undefined, version: Seq): void {
  // The held draft is emptied under the snapshot's version, not dropped, so that an older draft
  // arriving late cannot return. A draft of version 12 survives a snapshot of 10 that has none,
  // because 10 is not newer.
  const held = store.getLatestValue().draft;
  if (draft) mergeDraft(store, draft);
  else if (held?.message)
    mergeDraft(store, { ...held, message: undefined, quoted_message: undefined, version });
}

/** This phone's copy of a channel's records: it merges what the service sends, and publishes the channel's state. */
export class ChannelReplica {
  /** True from a gap in the events until the next snapshot. */
  isStale = false;
  record?: ChannelRecord;
  membership?: MembershipRecord;
  /** The service's, as last seen: while the channel has others, an app has given it those. */
  private commands: Command[];
  private readonly client: DravelChat;
  /**
   * The highest sequence number of a snapshot since the versions were last forgotten. It tells a
   * removal that arrives late from one that still holds.
   */
  private snapshotSeq = 0;

  constructor(private readonly channel: ChatChannel) {
    this.client = channel.getClient();
    this.commands = channel.configState.getLatestValue().availableCommands;
  }

  get memberIds(): string[] {
    return this.record?.members.map(({ user_id }) => user_id) ?? [];
  }

  /** What a list sorts by. */
  get lastActivityAt(): number {
    // A channel without messages sorts by its creation, and one without a record sorts as 0.
    return this.channel.messagePaginator.latestMessageAt ?? this.record?.created_at ?? 0;
  }

  /**
   * Brings the channel to life and merges the parts of the snapshot, each by its own version, so
   * that one change which came in ahead of the snapshot is not undone by it.
   */
  applySnapshot(snapshot: ChannelSnapshot, seq: Seq): void {
    const { channel, client } = this;
    this.isStale = false;
    this.snapshotSeq = Math.max(this.snapshotSeq, seq);
    channel.initialized = true;
    channel.creation = undefined;
    channel.offlineMode = false;
    channel.watchStatus = ChannelWatchStatus.Watching;
    this.mergeChannel(snapshot.channel);
    this.mergeMembership(snapshot.membership);
    channel.messagePaginator.applyPage(snapshot.page);
    for (const read of snapshot.reads) this.mergeRead(read);
    mergeSnapshotDraft(channel.draft, snapshot.draft, seq);
    // The cooldown must also run for a message that was sent before this phone loaded the channel.
    const lastOwn = snapshot.page.messages.findLast(({ user_id }) => user_id === client.userId);
    if (lastOwn) channel.cooldownTimer.noteOwnMessage(lastOwn.created_at);
    client.messageDeliveryReporter.noteArrival(channel);
    // Scheduled even if the merges refused their records as already known, because the published
    // state also depends on the channel being initialized.
    this.changed();
  }

  mergeChannel(record: ChannelRecord): boolean {
    // An equal version is refused here, while a membership of equal version is taken. That is why
    // forgetting sets the record to -1 and the membership to 0: a record of version 0 passes
    // either check.
    if (this.record && record.version <= this.record.version) return false;
    this.record = record;
    this.channel.cooldownTimer.setCooldown(record.cooldown);
    this.changed();
    this.channel.reads.changed();
    this.client.channelManager.listsChanged();
    return true;
  }

  mergeMembership(membership: MembershipRecord): void {
    if (this.membership && membership.version < this.membership.version) return;
    this.membership = membership;
    this.changed();
  }

  mergeRead(read: ReadRecord): void {
    // A reading of a thread that is not held is dropped, and does not count for the channel
    // instead.
    if (read.parent_id) this.channel.threads.get(read.parent_id)?.mergeRead(read);
    else this.channel.reads.merge(read);
  }

  mergeDraft(draft: DraftRecord): boolean {
    // False also when the draft belongs to a thread that is not held.
    const owner = draft.parent_id ? this.channel.threads.get(draft.parent_id) : this.channel;
    return owner ? mergeDraft(owner.draft, draft) : false;
  }

  /** Gives the message as it is held now; a change to one that is not held is of no interest. */
  mergeMessage(incoming: MessageRecord, isNew: boolean): Message | undefined {
    const { messages, messagePaginator, threads } = this.channel;
    if (messages.isGone(incoming.id)) return undefined;
    // The merge may keep a newer held record, so the steps below work with the record as held.
    // They use the incoming one for a message that is not held, since an edit of it can still
    // matter to counts and threads.
    const message = isNew || messages.get(incoming.id) ? messages.merge(incoming) : undefined;
    const record = messages.get(incoming.id)?.record ?? incoming;
    if (isNew && record.user_id) this.channel.typing.noteMessage(record.user_id);
    // Own messages never raise the unread count through here; a new one starts the cooldown
    // instead.
    if (record.user_id !== this.client.userId) this.noteOthers(record, isNew);
    else if (isNew) this.channel.cooldownTimer.noteOwnMessage(record.created_at);
    this.client.threads.noteMessage(this.channel, record, isNew);
    const lists = [messagePaginator, threads.get(record.parent_id ?? '')?.messagePaginator];
    // Only a list whose active interval is at the head is pruned. One that shows an older stretch
    // is left as it is.
    if (isNew) for (const list of lists) if (list?.isActiveIntervalAtHead) list.prune();
    return message;
  }

  removeMessages(ids: string[]): void {
    const { channel } = this;
    for (const id of ids) {
      channel.messages.removeForGood(id);
      channel.reads.counter.forget(id);
      for (const thread of channel.threads.values()) thread.forgetReply(id);
    }
    channel.reads.changed();
    // Once the messages at the head are gone, the held ones no longer tell which is the latest, so
    // the channel is asked for again.
    if (channel.messagePaginator.hasLostHead) this.client.channelManager.refresh(channel.requireCid());
  }

  /** The user is no longer in the channel. False when a later record has shown them back in it. */
  remove(seq = Number.POSITIVE_INFINITY): boolean {
    const { channel, client } = this;
    // A removal with sequence 40 after a snapshot of 45 is out of date, so the channel is fetched
    // again and not closed. Without a sequence the default of infinity is never out of date. A
    // removal that equals the record's version still holds.
    if (seq <= this.snapshotSeq || seq < (this.record?.version ?? 0)) {
      this.distrust();
      return false;
    }
    // The versions go first, so that a snapshot is taken in full if the user is added again. Who
    // remains in the channel stays known, without the user and without capabilities.
    this.forgetVersions();
    channel.initialized = false;
    channel.watchStatus = ChannelWatchStatus.NotWatching;
    channel.messages.clear();
    this.record &&= {
      ...this.record,
      members: this.record.members.filter(({ user_id }) => user_id !== client.userId),
      own_capabilities: [],
    };
    this.changed();
    channel.reads.changed();
    client.channelManager.listsChanged();
    client.threads.forgetChannel(channel);
    return true;
  }

  /**
   * Marks everything held as doubtful before asking for a fresh copy, so that the answer meets
   * lowered versions.
   */
  distrust(): void {
    this.forgetVersions();
    this.client.channelManager.refresh(this.channel.requireCid());
  }

  /** People come and go all the time, in every one of their channels, so this rebuilds nothing else. */
  showPresence(id: string): void {
    const { state } = this.channel;
    // Someone who is not in the published members has nothing to show here; a pending publish
    // picks up their presence itself.
    if (!state.members[id]) return;
    const members = { ...state.members, [id]: memberOf(this.client.users.get(id)) };
    const watchers: Record<string, ChatUser> = {};
    for (const { user } of Object.values(members)) if (user?.online) watchers[user.id] = user;
    state.partialNext({ members, watchers, watcherCount: Object.keys(watchers).length });
  }

  changed(): void {
    this.client.batch.schedule(this.publish);
  }

  /**
   * Lowers versions and keeps contents, so the screen does not go blank while a snapshot is on its
   * way. The record and membership are copied, not changed in place.
   */
  private forgetVersions(): void {
    const { channel } = this;
    this.isStale = true;
    this.snapshotSeq = 0;
    this.record &&= { ...this.record, version: -1 };
    this.membership &&= { ...this.membership, version: 0 };
    const { draft } = channel.draft.getLatestValue();
    publish(channel.draft, { draft: draft && { ...draft, version: 0 } });
    channel.reads.distrust();
    channel.messages.distrust();
    channel.messagePaginator.distrust();
    for (const thread of channel.threads.values()) thread.distrust();
  }

  private noteOthers(record: MessageRecord, isNew: boolean): void {
    const { channel } = this;
    // A reply that is also shown in the channel counts in both places; any other reply ends with
    // its thread.
    if (record.parent_id) channel.threads.get(record.parent_id)?.noteReply(record, isNew);
    if (!isShownInChannel(record)) return;
    channel.reads.note(record, isNew);
    if (isNew) this.client.messageDeliveryReporter.noteArrival(channel);
  }

  private dataOf({
    created_by_id,
    created_at,
    frozen,
    cooldown,
    own_capabilities,
    ...record
  }: ChannelRecord): Whole<ChannelData> {
    const { addresses, users } = this.client;
    // An empty name or image counts as none. Both values appear twice in the result, at the top
    // level and under custom.
    const image = record.image ? addresses.toAbsolute(record.image) : undefined;
    const custom = compact({ name: record.name || undefined, image });
    const created_by = users.profile(created_by_id);
    const departed = record.departed_id ? users.profile(record.departed_id) : undefined;
    return { ...custom, departed, custom, created_by, created_at, frozen, cooldown, own_capabilities };
  }

  private readonly publish = (): void => {
    const { record, channel, client } = this;
    // Before the first record there is nothing to derive, so the state keeps its initial values.
    if (!record) return;
    const users = this.memberIds.map((id) => client.users.get(id));
    const online = users.filter((user) => user.online);
    const { pinned_at, archived_at, muted_at } = this.membership ?? {};
    // Undefined once the user has left, and then the published membership is undefined too.
    const own = users.find(({ id }) => id === client.userId);
    // Reused first, so that the list of capabilities is one object in both places.
    const data = reuse(channel.state.data, this.dataOf(record));
    publishContent(channel.state, {
      data,
      ownCapabilities: data.own_capabilities,
      members: Object.fromEntries(users.map((user) => [user.id, memberOf(user)])),
      memberCount: users.length,
      activeMemberCount: users.filter((user) => !user.deactivated_at).length,
      watchers: Object.fromEntries(online.map((user) => [user.id, user])),
      watcherCount: online.length,
      membership: own && compact({ ...memberOf(client.users.profile(own.id)), pinned_at, archived_at }),
      muteStatus: { muted: Boolean(muted_at), createdAt: muted_at ?? null, expiresAt: null },
      pendingDisposal: !channel.initialized,
    });
    const { commands } = client.settings.getLatestValue();
    // Compared by identity: the service's new commands replace the list only while the channel
    // still holds the one last seen from the service. A list that an app has set is another object
    // and stays.
    if (channel.configState.getLatestValue().availableCommands === this.commands)
      publish(channel.configState, { availableCommands: commands });
    // Remembered even when not published, so that the next comparison is made against the
    // service's current list.
    this.commands = commands;
  };
}
