import type { ChannelSnapshot, Seq } from '../../protocol';
import type { DravelChat } from '../DravelChat';
import type { Unsubscribe } from '../store/StateStore';
import { UseCount } from '../store/UseCount';
import type { UserChange } from '../users/UserDirectory';
import { ChannelLoader } from './ChannelLoader';
import type { ChannelPaginator } from './ChannelPaginator';
import { type ChannelCreation, ChatChannel } from './ChatChannel';
import { cidOfId, isDistinctId } from './channelIds';

const keyOf = (memberIds: string[]) => [...new Set(memberIds)].sort().join();

/** Keeps the one object of each channel, and the lists of channels up to date. */
export class ChannelManager {
  private readonly channels = new Map<string, ChatChannel>();
  /** Distinct channels that the service has not named yet, by their members. */
  private readonly unnamed = new Map<string, ChatChannel>();
  private readonly paginators = new Map<string, ChannelPaginator>();
  private readonly registrations = new UseCount(() => this.listsChanged());
  private readonly loader: ChannelLoader;
  private holdsStored = false;

  constructor(private readonly client: DravelChat) {
    this.loader = new ChannelLoader(client);
  }

  /** One with the same id is replaced and hands on how far it had loaded, so a list that is made anew shows at once. */
  insertPaginator({ paginator }: { paginator: ChannelPaginator }): void {
    const older = this.paginators.get(paginator.id);
    if (older === paginator) return;
    this.paginators.set(paginator.id, paginator);
    if (older) paginator.succeed(older);
    if (this.holdsStored) paginator.showHeld();
  }

  /** An offline store has brought channels: from now on no list waits for its first page. */
  showStored(): void {
    this.holdsStored = true;
    for (const paginator of this.paginators.values()) paginator.showHeld();
  }

  /** While a registration stands, the lists follow the events. */
  registerSubscriptions(): Unsubscribe {
    return this.registrations.add();
  }

  get(cid: string): ChatChannel | undefined {
    return this.channels.get(cid);
  }

  /** The channels whose state is held. */
  loaded(): ChatChannel[] {
    return [...this.channels.values()].filter(({ initialized }) => initialized);
  }

  /** Makes no request. */
  obtain(id: string | undefined, creation?: ChannelCreation): ChatChannel {
    const channel = id ? this.named(id) : this.distinct(creation?.member_ids ?? []);
    if (creation && !channel.initialized) channel.creation = creation;
    return channel;
  }

  /** Gives the channel's lasting object, which is `asker` if that has no name yet and no other was made meanwhile. */
  applySnapshot(snapshot: ChannelSnapshot, seq: Seq, asker?: ChatChannel): ChatChannel {
    const { id, cid, members } = snapshot.channel;
    // The event about a new channel can outrun the answer to the request that made it.
    const key = isDistinctId(id) ? keyOf(members.map(({ user_id }) => user_id)) : '';
    const waiting = asker && !asker.id ? asker : this.unnamed.get(key);
    if (waiting && !waiting.id && !this.channels.has(cid)) {
      waiting.id = id;
      this.channels.set(cid, waiting);
    }
    this.unnamed.delete(key);
    const channel = this.named(id);
    channel.replica.applySnapshot(snapshot, seq);
    return channel;
  }

  /** Something happened in a channel that is not held, and a list may have to show it now. */
  discover(cid: string): void {
    const channel = this.channels.get(cid);
    // The event about a group that is being made here outruns the answer, which brings all of it.
    if (channel?.watching) channel.watching.catch(() => this.refresh(cid));
    else if (channel || this.paginators.size > 0) this.refresh(cid);
  }

  refresh(cid: string): void {
    this.loader.request(cid);
  }

  /** Settles once the stale channels are loaded anew; what found no network meanwhile is made up for. */
  async recover(): Promise<void> {
    await this.loader.run();
    for (const channel of this.loaded()) {
      this.client.messageDeliveryReporter.noteArrival(channel);
      void channel.reads.marker.flush();
      for (const thread of channel.threads.values()) thread.recover();
    }
    for (const paginator of this.paginators.values()) paginator.recover();
  }

  distrust(): void {
    for (const channel of this.loaded()) channel.replica.distrust();
    for (const paginator of this.paginators.values()) paginator.distrust();
  }

  onUserChanged(id: string, change: UserChange): void {
    for (const { replica, messages } of this.channels.values()) {
      if (change === 'presence') {
        replica.showPresence(id);
      } else {
        // Whoever has left still stands in messages, and as the creator.
        messages.rehydrate(id);
        replica.changed();
      }
    }
  }

  listsChanged(): void {
    if (this.registrations.isUsed) this.client.batch.schedule(this.publishLists);
  }

  /** Nothing of one user is left for the next. */
  clear(): void {
    this.channels.clear();
    this.unnamed.clear();
    this.loader.clear();
    this.holdsStored = false;
    for (const paginator of this.paginators.values()) paginator.clear();
  }

  private named(id: string): ChatChannel {
    const cid = cidOfId(id);
    const channel = this.channels.get(cid) ?? new ChatChannel(this.client, id);
    this.channels.set(cid, channel);
    return channel;
  }

  private distinct(memberIds: string[]): ChatChannel {
    const key = keyOf(memberIds);
    const held = this.loaded().find(
      ({ id, replica }) => isDistinctId(id) && keyOf(replica.memberIds) === key,
    );
    if (held) return held;
    const channel = this.unnamed.get(key) ?? new ChatChannel(this.client);
    this.unnamed.set(key, channel);
    return channel;
  }

  private readonly publishLists = (): void => {
    for (const paginator of this.paginators.values()) paginator.follow();
  };
}
