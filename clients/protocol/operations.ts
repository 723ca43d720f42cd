import type { ServiceEvent, TypingSignal } from './events';
import type { NewPoll, PollRecord, PollVote } from './polls';
import type {
  ChannelSnapshot,
  MessageContent,
  MessagePage,
  MessageRecord,
  ReactionRecord,
  ReminderRecord,
  Seq,
  ThreadSnapshot,
  UserRecord,
} from './records';
import type { MessageSearch, PeopleSearch } from './search';
import type { TimestampNS } from './time';

/** Operations are posted as JSON to this path and their name, with the chat token as bearer; 401 asks for a fresh one. */
export const OPERATIONS_PATH = '/api/chat';

/** Takes one form entry "file", with the chat token as bearer, and answers `UploadedFile`. */
export const UPLOAD_PATH = '/api/chat/upload';

/**
 * Stored addresses of the service's own files begin with this path and name no host: one server is reached under
 * several names. A client puts its base address in front on the way in and takes it off on the way out.
 */
export const FILES_PATH = '/files/';

export const MAX_UPLOAD_BYTES = 100 * 1024 * 1024;

export interface UploadedFile {
  file: string;
  size: number;
  width?: number;
  height?: number;
}

export interface LinkRecord {
  og_scrape_url: string;
  title?: string;
  text?: string;
  image_url?: string;
}

/** The answer of a writing operation: the events that the caller's sockets get as well. */
export interface Written {
  events: ServiceEvent[];
}

/** The answer of a reading operation. Events above `seq` that arrived meanwhile are not in it yet. */
export type AsOf<T> = T & { seq: Seq };

/** Without an anchor: the newest page. */
export type PageAnchor =
  | { before: Seq }
  | { after: Seq }
  | { around: string }
  /** Around the caller's first unread message, whose id the answer names. */
  | { first_unread: true };

type Empty = Record<string, never>;
type InChannel<T = unknown> = { cid: string } & T;
type OnMessage<T = unknown> = { message_id: string } & T;
type OnPoll<T = unknown> = { poll_id: string } & T;
type Operation<Request, Answer = Written> = { request: Request; answer: Answer };

export interface Operations {
  getAppSettings: Operation<Empty, { settings: Record<string, unknown> }>;
  /** Members of the circle by name. */
  queryUsers: Operation<PeopleSearch & { except_id?: string }, { users: UserRecord[] }>;
  queryMembers: Operation<InChannel<PeopleSearch>, { users: UserRecord[] }>;
  /** Newest first; never a deleted one. */
  searchMessages: Operation<MessageSearch, { messages: MessageRecord[]; next?: string }>;
  updateUser: Operation<{ id: string; set: { image: string } }>;
  createDevice: Operation<{ id: string; push_provider: string; push_provider_name: string }>;
  setBlocked: Operation<{ user_id: string; blocked: boolean }>;
  setUserMuted: Operation<{ user_id: string; muted: boolean }>;
  setBanned: Operation<{ user_id: string; banned: boolean }>;
  flagMessage: Operation<OnMessage>;

  /** The caller's channels, by their newest message or else their creation; `next` goes back unchanged. */
  queryChannels: Operation<
    { limit: number; next?: string; message_limit: number },
    AsOf<{ channels: ChannelSnapshot[]; next?: string }>
  >;
  /**
   * With `member_ids` it creates what does not exist; without `id` that is the one channel of exactly these people.
   * With `member_ids` or `reopen`, whoever left a direct chat is back in it.
   */
  watchChannel: Operation<
    { id?: string; member_ids?: string[]; name?: string; reopen?: boolean; message_limit: number },
    AsOf<ChannelSnapshot>
  >;
  /** An empty text takes the value away. */
  updateChannel: Operation<InChannel<{ name?: string; image?: string }>>;
  addMembers: Operation<InChannel<{ user_ids: string[] }>>;
  removeMembers: Operation<InChannel<{ user_ids: string[] }>>;
  deleteChannel: Operation<InChannel>;
  updateMembership: Operation<InChannel<{ pinned?: boolean; archived?: boolean; muted?: boolean }>>;
  /** Up to `message_id`, the newest that the caller has seen; without it everything. */
  markRead: Operation<InChannel<{ parent_id?: string; message_id?: string }>>;
  markUnread: Operation<InChannel<OnMessage>>;
  markDelivered: Operation<{ latest: InChannel<OnMessage>[] }>;
  sendTyping: Operation<InChannel<Pick<TypingSignal, 'type' | 'parent_id'>>, Empty>;
  stopAIResponse: Operation<InChannel, Empty>;

  queryMessages: Operation<
    InChannel<{ parent_id?: string; limit: number; anchor?: PageAnchor }>,
    AsOf<MessagePage & { first_unread_message_id?: string }>
  >;
  getMessages: Operation<InChannel<{ ids: string[] }>, AsOf<{ messages: MessageRecord[] }>>;
  /**
   * The same id again stores nothing and answers with the stored message. A command is answered with an
   * "ephemeral" message under that id, which is not stored.
   */
  sendMessage: Operation<
    InChannel<{ id: string; content: MessageContent }>,
    Written & { message: MessageRecord }
  >;
  /**
   * `age` is how long ago it was written, by the clock of the phone on which it waited. It changes nothing if the
   * message was edited on another phone since.
   */
  updateMessage: Operation<OnMessage<{ content: MessageContent; age?: TimestampNS }>>;
  deleteMessage: Operation<OnMessage<{ mode: 'soft' | 'hard' | 'for_me' }>>;
  setPinned: Operation<OnMessage<{ pinned: boolean }>>;
  markPlayed: Operation<OnMessage>;
  sendAction: Operation<OnMessage<{ action: Record<string, string> }>, Written & { message?: MessageRecord }>;
  /** A replaced reaction is reported as deleted, then the other as new. */
  addReaction: Operation<OnMessage<{ type: string; enforce_unique: boolean }>>;
  deleteReaction: Operation<OnMessage<{ type: string }>>;
  /** Newest first. */
  queryReactions: Operation<
    OnMessage<{ type?: string; oldest_first?: boolean; limit: number; next?: string }>,
    { reactions: ReactionRecord[]; next?: string }
  >;

  /** Only its creator sees it until a message names it. The same id again answers with the stored poll. */
  createPoll: Operation<InChannel<{ id: string; poll: NewPoll }>, Written & { poll: PollRecord }>;
  castPollVote: Operation<OnPoll<{ option_id: string }>>;
  /** The caller's vote for that option, or without one their comment. */
  removePollVote: Operation<OnPoll<{ option_id?: string }>>;
  /** A second comment changes the first. */
  addPollAnswer: Operation<OnPoll<{ text: string }>>;
  addPollOption: Operation<OnPoll<{ text: string }>>;
  closePoll: Operation<OnPoll>;
  /** The comments or the votes, the latest change first. */
  queryPollVotes: Operation<
    OnPoll<{ answers: boolean; option_id?: string; limit: number; next?: string }>,
    { votes: PollVote[]; next?: string }
  >;

  /** Threads that the caller began or answered in, the most recently answered first. */
  queryThreads: Operation<
    { limit: number; next?: string; message_limit: number },
    AsOf<{ threads: ThreadSnapshot[]; next?: string }>
  >;
  getThread: Operation<{ parent_id: string; message_limit: number }, AsOf<ThreadSnapshot>>;

  /** Without `message` the draft is thrown away. */
  saveDraft: Operation<
    InChannel<{ parent_id?: string; message?: Omit<MessageContent, 'poll_id'>; follows?: Seq }>
  >;
  readLink: Operation<{ url: string }, LinkRecord>;

  setReminder: Operation<OnMessage<{ remind_at?: TimestampNS | null }>>;
  deleteReminder: Operation<OnMessage>;
  queryReminders: Operation<{ limit: number; next?: string }, { reminders: ReminderRecord[]; next?: string }>;
}

export type OperationName = keyof Operations;
export type RequestOf<Name extends OperationName> = Operations[Name]['request'];
export type AnswerOf<Name extends OperationName> = Operations[Name]['answer'];
