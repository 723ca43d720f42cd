import type { TimestampNS } from '../../protocol';
import type {
  ChannelEntry,
  MessageMark,
  PendingTask,
  StoredChannel,
  StoredDraft,
  StoredMember,
  StoredMessage,
  StoredPoll,
  StoredReaction,
  StoredRead,
  StoredUser,
} from './storedRecords';

export type SqlValue = undefined | null | number | string | boolean;
export type PreparedQuery = [sql: string, params?: SqlValue[]];

/** Gives its statements, and runs them unless `execute` is false: so several can run as one batch. */
export type Write<Input> = (input: Input & { execute?: boolean }) => Promise<PreparedQuery[]>;

export type QuerySort = readonly { field: string; direction: number }[];

export interface ChannelQueryOptions {
  filter_conditions?: object;
  sort?: QuerySort;
  message_limit?: number;
  predefined_filter?: string;
  filter_values?: object | null;
  sort_values?: object | null;
}

/** A query is known by its JSON text, so the order of keys makes a difference. */
export interface ChannelQuery {
  filters?: object;
  options?: ChannelQueryOptions;
  sort?: QuerySort;
}

export interface PredefinedFilter {
  name: string;
  filter: object;
  sort?: QuerySort;
}

export interface StoredReactionQuery {
  messageId: string;
  filters?: { type?: string | { $eq: string } };
  sort?: QuerySort;
  limit?: number;
}

/** What a storage object does for the client. */
export interface OfflineStorage {
  upsertCidsForQuery: Write<ChannelQuery & { cids: string[]; predefinedFilter?: PredefinedFilter }>;
  /** Messages are written only with `isLatestMessagesSet`. */
  upsertChannels: Write<{ channels: Partial<ChannelEntry>[]; isLatestMessagesSet?: boolean }>;
  upsertUserSyncStatus: Write<{ userId: string; lastSyncedAt: string }>;
  upsertAppSettings: Write<{ appSettings: object; userId: string }>;
  upsertPoll: Write<{ poll: StoredPoll }>;
  /** Replaces the draft of the same channel and parent. */
  upsertDraft: Write<{ draft: StoredDraft }>;
  getDraft: (input: {
    cid: string;
    userId: string;
    parent_id?: string | null;
  }) => Promise<StoredDraft | null>;
  deleteDraft: Write<{ cid: string; parent_id?: string | null }>;
  upsertChannelData: Write<{ channel: StoredChannel }>;
  upsertReads: Write<{ cid: string; reads?: StoredRead[] }>;
  /** Their channels must be stored first. Skips replies that stay in their thread. */
  upsertMessages: Write<{ messages?: StoredMessage[] }>;
  upsertMembers: Write<{ cid: string; members?: StoredMember[] }>;
  /** Replaces the whole row of a message that is stored. */
  updateMessage: Write<{ message: StoredMessage }>;
  /** In the order of `cids`, each with its 25 newest messages. */
  getChannels: (input: { cids: string[]; userId: string }) => Promise<ChannelEntry[]>;
  getChannelsForQuery: (input: {
    userId: string;
    options?: ChannelQueryOptions;
  }) => Promise<{ channels: ChannelEntry[]; predefinedFilter?: PredefinedFilter } | null>;
  getAllChannelCids: () => Promise<string[]>;
  getLastSyncedAt: (input: { userId: string }) => Promise<string | undefined>;
  getAppSettings: (input: { userId: string }) => Promise<Record<string, unknown> | null>;
  /** Null without filters and sort. */
  getReactions: (input: StoredReactionQuery) => Promise<StoredReaction[] | null>;
  getMessageMarks: (input: {
    messageId: string;
    filter?: { type?: string };
    limit?: number;
  }) => Promise<MessageMark[]>;
  /** Gives a remover, which deletes every task of equal content. */
  addPendingTask: (task: PendingTask) => Promise<() => Promise<unknown>>;
  /** The task keeps its place. */
  updatePendingTask: (input: { id: number; task: PendingTask }) => Promise<PreparedQuery[]>;
  deletePendingTask: (input: { id: number }) => Promise<PreparedQuery[]>;
  deleteReaction: Write<{ message?: StoredMessage; reaction: StoredReaction }>;
  deleteMember: Write<{ cid: string; member: StoredMember }>;
  /** Its members and messages go; its reads and drafts stay. */
  deleteChannel: Write<{ cid: string }>;
  /** Up to and including that time, or else up to now. */
  deleteMessagesForChannel: Write<{ cid: string; truncated_at?: TimestampNS }>;
  dropPendingTasks: Write<{ messageId: string }>;
  hardDeleteMessage: Write<{ id: string }>;
  softDeleteMessage: Write<{ id: string; deleteForMe?: boolean }>;
  /** Oldest first. A list matches each task that has one of its values. */
  getPendingTasks: (
    conditions?: {
      [Column in keyof PendingTask]?: PendingTask[Column] | PendingTask[Column][];
    },
  ) => Promise<PendingTask[]>;
  /** Replaces all the user's reactions to the message. */
  updateReaction: Write<{ message: StoredMessage; reaction: StoredReaction }>;
  insertReaction: Write<{ message: StoredMessage; reaction: StoredReaction }>;
  insertMessageMark: Write<{ mark: MessageMark; message: StoredMessage; user?: StoredUser }>;
  channelExists: (input: { cid: string }) => Promise<boolean>;
  resetDB: () => Promise<void>;
  /** One transaction. */
  executeSqlBatch: (queries: PreparedQuery[]) => Promise<void>;
  /** False, or a rejection, when the store cannot be used. */
  initializeDB: () => Promise<boolean>;
}
