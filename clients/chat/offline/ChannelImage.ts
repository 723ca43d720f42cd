import type { MessageRecord, PollRecord } from '../../protocol';
import { sameItems } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import { DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT } from '../messages/MessagePaginator';
import { type KeptChannel, toEntry, toStoredDraft, toStoredMessage } from './entries';
import type { OfflineStorage, PreparedQuery } from './storage';
import type { StoredUser } from './storedRecords';

/** One channel at one moment. Records never change in place, so two images are compared by identity. */
export interface ChannelImage {
  kept: KeptChannel;
  /** Whatever goes into the rows of the channel, its members and their reading. */
  parts: unknown[];
  /** By id, those of its messages and their quotes: the client holds them apart. */
  polls: Map<string, PollRecord | undefined>;
}

const NONE: string[] = [];

const pollIdsOf = ({ poll_id, quoted_message }: MessageRecord) =>
  poll_id || quoted_message ? [poll_id, quoted_message?.poll_id].flatMap((id) => id ?? []) : NONE;

/**
 * Holds just the messages that the store gives back. An older one could not be kept true: a client passes over the
 * changes to messages that it does not hold.
 */
export function imageOf(channel: ChatChannel): ChannelImage | undefined {
  const { replica, reads, messagePaginator } = channel;
  const { record, membership } = replica;
  if (!record || !membership) return undefined;
  const { polls } = channel.getClient();
  const page = messagePaginator.newestPage(DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT);
  const { draft } = channel.draft.getLatestValue();
  const { own, counter, marker } = reads;
  const others = reads.ofOthers();
  const kept = {
    channel: record,
    membership,
    reads: own ? [{ ...own, unread_messages: counter.countOnService }, ...others] : others,
    draft: draft?.message && draft,
    page,
    isStale: replica.isStale || messagePaginator.hasLostHead,
    readUntil: marker.dueUntil,
  };
  const pollIds = page.messages.flatMap(pollIdsOf);
  return {
    kept,
    parts: [
      record,
      membership,
      own,
      counter.countOnService,
      page.has_older,
      kept.isStale,
      kept.readUntil,
      ...others,
    ],
    polls: new Map(pollIds.map((id) => [id, polls.fromState(id)?.data])),
  };
}

/** Takes a stored channel in by the way that the service's snapshots take. */
export function restoreChannel(channel: ChatChannel, kept: KeptChannel, seq: number): void {
  channel.replica.applySnapshot(kept, seq);
  const lastRead = kept.page.messages.findLast(({ created_at }) => created_at <= kept.readUntil);
  if (kept.isStale) channel.replica.distrust();
  if (lastRead) channel.reads.marker.mark(channel.messages.get(lastRead.id));
}

const withPolls = (record: MessageRecord, polls: ChannelImage['polls']): MessageRecord => ({
  ...record,
  poll: polls.get(record.poll_id ?? ''),
  quoted_message: record.quoted_message && withPolls(record.quoted_message, polls),
});

const execute = false;

/** Builds the statements that take the store from one image of a channel to the next. */
export class ChannelWriter {
  constructor(
    private readonly db: OfflineStorage,
    private readonly userId: string,
    private readonly profile: (id: string) => StoredUser,
  ) {}

  removal(cid: string): Promise<PreparedQuery[]>[] {
    return [...this.draftRemoval(cid), this.db.deleteChannel({ cid, execute })];
  }

  changes(before: ChannelImage | undefined, after: ChannelImage): Promise<PreparedQuery[]>[] {
    return [
      ...(sameItems(before?.parts, after.parts) ? [] : this.channelChanges(before?.kept, after.kept)),
      ...(before?.kept.draft === after.kept.draft ? [] : this.draftChanges(after.kept)),
      ...this.messageChanges(before, after),
    ];
  }

  private channelChanges(before: KeptChannel | undefined, after: KeptChannel) {
    const { cid, members } = after.channel;
    const gone = (before?.channel.members ?? []).filter(
      (member) => !members.some(({ user_id }) => user_id === member.user_id),
    );
    return [
      this.db.upsertChannels({ channels: [toEntry(after, this.userId, this.profile)], execute }),
      ...gone.map((member) => this.db.deleteMember({ cid, member, execute })),
    ];
  }

  private draftChanges({ channel: { cid }, draft }: KeptChannel) {
    return draft
      ? [this.db.upsertDraft({ draft: toStoredDraft(cid, draft), execute })]
      : this.draftRemoval(cid);
  }

  private draftRemoval(cid: string) {
    return [
      this.db.upsertDraft({ draft: toStoredDraft(cid), execute }),
      this.db.deleteDraft({ cid, execute }),
    ];
  }

  /** A changed message is deleted and written anew: an update would leave its former reactions and words. */
  private messageChanges(before: ChannelImage | undefined, after: ChannelImage) {
    const [old, now] = [before?.kept.page.messages ?? [], after.kept.page.messages];
    if (after.polls.size === 0 && sameItems(old, now)) return [];
    const stays = (record: MessageRecord) =>
      old.includes(record) &&
      now.includes(record) &&
      pollIdsOf(record).every((id) => before?.polls.get(id) === after.polls.get(id));
    const messages = now
      .filter((record) => !stays(record))
      .map((record) => toStoredMessage(withPolls(record, after.polls), this.profile));
    return [
      ...old.filter((record) => !stays(record)).map(({ id }) => this.db.hardDeleteMessage({ id, execute })),
      ...(messages.length > 0 ? [this.db.upsertMessages({ messages, execute })] : []),
    ];
  }
}
