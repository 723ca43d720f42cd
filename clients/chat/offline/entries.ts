import type {
  ChannelRecord,
  ChannelSnapshot,
  DraftRecord,
  MemberRecord,
  MembershipRecord,
  MessageContent,
  MessageRecord,
  PollRecord,
  ReactionRecord,
  ReadRecord,
  Seq,
  TimestampNS,
  Whole,
} from '../../protocol';
import { compact, reshape } from '../../shared';
import type {
  ChannelEntry,
  StoredChannel,
  StoredDraft,
  StoredMember,
  StoredMessage,
  StoredRead,
  StoredUser,
} from './storedRecords';

// Between the service's records and the store's. What has no column travels among a row's further keys.

/** A channel as the client holds it: what a snapshot would say, and two things that only this phone knows. */
export interface KeptChannel extends ChannelSnapshot {
  /** It waits for a new snapshot. */
  isStale: boolean;
  /** How far it was read here without the service having heard; 0 otherwise. */
  readUntil: TimestampNS;
}

type Profile = (id: string) => StoredUser;

interface ChannelExtras {
  version: Seq;
  /** In order of joining, which equal times would not tell. */
  member_ids: string[];
  departed_id?: string;
  muted_at?: TimestampNS;
  first_unread_message_id?: string;
  has_older: boolean;
  is_stale: boolean;
  read_until: TimestampNS;
}

interface MessageExtras {
  /** Not in the table of polls, from which nothing can be deleted: here it goes with its message. */
  poll_record?: PollRecord;
}

/** A quoted message is kept here too: as a row of its own it would pass for one of the newest. */
type DraftExtras = Pick<DraftRecord, 'quoted_message' | 'version' | 'follows'>;

const unlessEmpty = <Item>(list?: Item[] | null) => (list?.length ? list : undefined);

export function toStoredMessage(record: MessageRecord, profile: Profile): StoredMessage & MessageExtras {
  const { user_id, reactions, played_by, poll, ...rest } = record;
  return {
    ...rest,
    user: user_id ? profile(user_id) : undefined,
    latest_reactions: reactions?.map((reaction) => ({ ...reaction, user: profile(reaction.user_id) })),
    mark_groups: played_by && { played: { latest_by: played_by } },
    poll_record: poll,
  };
}

/** What the store adds to a message, or gives back in a form of its own. */
const STORE_FIELDS = new Set([
  'user',
  'userId',
  'text',
  'attachments',
  'deleted_for_me',
  'poll_id',
  'poll_record',
  'latest_reactions',
  'own_reactions',
  'reaction_groups',
  'mark_groups',
  'shared_location',
] as const);

function toMessageRecord(message: StoredMessage & MessageExtras): MessageRecord {
  const reactions = message.latest_reactions
    ?.map(
      ({ type, user_id, message_id, created_at }) =>
        ({ type, user_id, message_id, created_at }) satisfies Record<keyof ReactionRecord, unknown>,
    )
    .sort((a, b) => (a.created_at ?? 0) - (b.created_at ?? 0));
  return reshape(message, STORE_FIELDS, {
    user_id: message.user?.id ?? undefined,
    text: message.text || undefined,
    attachments: unlessEmpty(message.attachments),
    deleted_for_me: message.deleted_for_me ? true : undefined,
    poll_id: message.poll_id || undefined,
    poll: message.poll_record,
    reactions: unlessEmpty(reactions),
    played_by: message.mark_groups?.played?.latest_by,
  }) as MessageRecord;
}

/**
 * Nothing deletes a draft's words, so each chat has one row for them and every column of it is named: without a
 * draft it is blanked.
 */
export function toStoredDraft(cid: string, draft?: DraftRecord): StoredDraft {
  const { message = {}, quoted_message, version = 0, follows } = draft ?? {};
  return {
    channel_cid: cid,
    created_at: draft?.created_at,
    message: {
      id: cid,
      text: message.text ?? null,
      attachments: message.attachments ?? [],
      custom: { quoted_message, version, follows } satisfies DraftExtras,
      mentioned_channel: message.mentioned_channel ?? false,
      mentioned_here: message.mentioned_here ?? false,
      mentioned_group_ids: message.mentioned_group_ids ?? [],
      mentioned_roles: message.mentioned_roles ?? [],
      mentioned_users: message.mentioned_user_ids ?? [],
      quoted_message_id: message.quoted_message_id ?? null,
    },
  };
}

/** Only a channel's own draft is kept. */
type NotInDraft = 'parent_id' | 'show_in_channel' | 'poll_id';

const toDraftRecord = ({ channel_cid, created_at, message }: StoredDraft): DraftRecord => ({
  ...(message.custom as DraftExtras),
  cid: channel_cid,
  created_at: created_at ?? 0,
  message: compact<Whole<Omit<MessageContent, NotInDraft>>>({
    text: message.text ?? undefined,
    attachments: unlessEmpty(message.attachments),
    quoted_message_id: message.quoted_message_id ?? undefined,
    mentioned_user_ids: unlessEmpty(message.mentioned_users),
    mentioned_channel: Boolean(message.mentioned_channel) || undefined,
    mentioned_here: Boolean(message.mentioned_here) || undefined,
    mentioned_roles: unlessEmpty(message.mentioned_roles),
    mentioned_group_ids: unlessEmpty(message.mentioned_group_ids),
  }),
});

/** Without its draft and its messages, which change apart from the rest. */
export function toEntry(kept: KeptChannel, userId: string, profile: Profile): Partial<ChannelEntry> {
  const { members, ...record } = kept.channel;
  const { pinned_at, archived_at, muted_at } = kept.membership;
  const channel: StoredChannel & ChannelExtras = {
    ...record,
    member_count: members.length,
    muted: Boolean(muted_at),
    member_ids: members.map(({ user_id }) => user_id),
    muted_at,
    first_unread_message_id: kept.reads.find(({ user_id }) => user_id === userId)?.first_unread_message_id,
    has_older: kept.page.has_older,
    is_stale: kept.isStale,
    read_until: kept.readUntil,
  };
  return {
    channel,
    members: members.map((member) => ({
      ...member,
      ...(member.user_id === userId && { pinned_at, archived_at }),
      user: profile(member.user_id),
    })),
    read: kept.reads.map((read) => ({
      ...read,
      last_read_message_id: read.last_read_message_id ?? null,
      user: profile(read.user_id),
    })),
  };
}

type KeptRow = StoredChannel & ChannelExtras;

// The store's types allow what this client never stored, so these name every field of a record and not its type.

function toChannelRecord(channel: KeptRow, joinedAt: Map<unknown, unknown>): ChannelRecord {
  const { cid, id, type, name, image, departed_id, created_by_id, created_at } = channel;
  const { cooldown, own_capabilities, version } = channel;
  const members = channel.member_ids.map(
    (user_id): Record<keyof MemberRecord, unknown> => ({ user_id, created_at: joinedAt.get(user_id) }),
  );
  const record: Record<keyof ChannelRecord, unknown> = {
    cid,
    id,
    type,
    name,
    image,
    created_by_id,
    created_at,
    cooldown,
    own_capabilities,
    version,
    departed_id,
    frozen: Boolean(channel.frozen),
    members,
  };
  return record as ChannelRecord;
}

function toReadRecord(read: StoredRead, channel: KeptRow, userId: string, version: Seq): ReadRecord {
  const { user, last_read, last_read_message_id, last_delivered_at, unread_messages } = read;
  const isOwn = user?.id === userId;
  const record: Record<Exclude<keyof ReadRecord, 'parent_id'>, unknown> = {
    cid: channel.cid,
    user_id: user?.id,
    last_read,
    last_read_message_id: last_read_message_id ?? undefined,
    last_delivered_at,
    unread_messages: isOwn ? unread_messages : undefined,
    first_unread_message_id: isOwn ? channel.first_unread_message_id : undefined,
    version,
  };
  return record as ReadRecord;
}

const toMembershipRecord = ({ cid, muted_at }: KeptRow, own?: StoredMember): Whole<MembershipRecord> => ({
  cid,
  pinned_at: own?.pinned_at ?? undefined,
  archived_at: own?.archived_at ?? undefined,
  muted_at,
  version: 0,
});

/** `seq` is the change up to which the store is true. */
export function toKeptChannel(entry: ChannelEntry, userId: string, seq: Seq): KeptChannel {
  const channel = entry.channel as KeptRow;
  const joinedAt = new Map(entry.members.map((member) => [member.user_id, member.created_at]));
  return {
    channel: toChannelRecord(channel, joinedAt),
    membership: toMembershipRecord(channel, entry.membership),
    reads: entry.read
      // The rows of those who have left stay stored.
      .filter(({ user }) => joinedAt.has(user?.id))
      .map((read) => toReadRecord(read, channel, userId, seq)),
    draft: entry.draft && toDraftRecord(entry.draft),
    page: { messages: entry.messages.map(toMessageRecord), has_older: channel.has_older, has_newer: false },
    isStale: channel.is_stale,
    readUntil: channel.read_until,
  };
}
