import type { PollRecord } from './polls';
import type {
  ChannelRecord,
  DraftRecord,
  MembershipRecord,
  MessageRecord,
  ReactionRecord,
  ReadRecord,
  RelationsRecord,
  ReminderRecord,
  Seq,
  ServiceSettings,
  UserRecord,
} from './records';

/** A change carries whole records, never differences: applying one twice, or late, does no harm. */
export type Change =
  | { type: 'user.updated' | 'user.presence.changed'; user: UserRecord }
  | { type: 'relations.updated'; relations: RelationsRecord }
  /** Also how a member learns of a channel that is new to them. */
  | { type: 'channel.updated'; channel: ChannelRecord }
  /** The channel was deleted, or the receiver is no longer in it. */
  | { type: 'channel.removed'; cid: string }
  /** Too much changed, or the receiver left and came back. Held messages are stale. */
  | { type: 'channel.reset'; cid: string }
  | { type: 'membership.updated'; membership: MembershipRecord }
  | { type: 'read.updated'; read: ReadRecord }
  /** A deletion that leaves its mark in the chat is an update too. */
  | { type: 'message.new' | 'message.updated'; message: MessageRecord }
  /** Gone without a trace: by age, or deleted hard. */
  | { type: 'message.removed'; cid: string; message_ids: string[] }
  | {
      type: 'reaction.new' | 'reaction.updated' | 'reaction.deleted';
      reaction: ReactionRecord;
      message: MessageRecord;
    }
  /** A vote, a comment, a new option or the end. The poll's message keeps its version. */
  | { type: 'poll.updated'; poll: PollRecord }
  | { type: 'draft.updated'; draft: DraftRecord }
  | { type: 'reminder.created' | 'reminder.updated' | 'reminder.deleted'; reminder: ReminderRecord };

const CHANGE_TYPES: Record<Change['type'], true> = {
  'user.updated': true,
  'user.presence.changed': true,
  'relations.updated': true,
  'channel.updated': true,
  'channel.removed': true,
  'channel.reset': true,
  'membership.updated': true,
  'read.updated': true,
  'message.new': true,
  'message.updated': true,
  'message.removed': true,
  'reaction.new': true,
  'reaction.updated': true,
  'reaction.deleted': true,
  'poll.updated': true,
  'draft.updated': true,
  'reminder.created': true,
  'reminder.updated': true,
  'reminder.deleted': true,
};

/** A server may be newer than the app that is installed on a phone. */
export const isKnownChange = ({ type }: { type: string }): boolean => Object.hasOwn(CHANGE_TYPES, type);

/** Every event has a number of its own, and a socket delivers them in rising order. */
export type ServiceEvent = Change & { seq: Seq };

/** Passed on and never stored. */
export interface TypingSignal {
  type: 'typing.start' | 'typing.stop';
  cid: string;
  user_id: string;
  parent_id?: string;
}

/** What the AI of a chat is doing. Passed on and never stored. */
export interface AISignal {
  cid: string;
  state: 'idle' | 'thinking' | 'generating';
}

/** How far a client has followed. `epoch` names one run of the server, so a cursor means nothing to another database. */
export interface Cursor {
  epoch: string;
  seq: Seq;
}

export const SOCKET_PATH = '/api/chat/socket';

/** The token travels in the first frame: an address would end up in logs. */
export type ClientFrame = { type: 'hello'; key: string; token: string; since?: Cursor } | { type: 'ping' };

/** The answer to "hello". No event falls between it and the first "events" frame. */
export interface Welcome {
  type: 'welcome';
  user_id: string;
  cursor: Cursor;
  /** False without a usable `since`: nothing that the client holds can be trusted, and `missed` is empty. */
  resumed: boolean;
  /** Everyone who is or was a member; when resumed, those who changed or whose presence may have. */
  users: UserRecord[];
  relations: RelationsRecord;
  reminders: ReminderRecord[];
  settings: ServiceSettings;
  /** The own chats in which an AI is answering now. An older server leaves it out. */
  ai?: AISignal[];
  /**
   * The present form of every record that changed after `since`: channels first, then messages by position
   * ("message.new" for those created since), then read records.
   */
  missed: Change[];
}

export type ServerFrame =
  | Welcome
  | { type: 'events'; events: ServiceEvent[] }
  | { type: 'typing'; signal: TypingSignal }
  | { type: 'ai'; signal: AISignal }
  | { type: 'pong' }
  | RefusedFrame;

/** The last frame of a socket. With `expired` a fresh token will do; otherwise trying again is pointless. */
export interface RefusedFrame {
  type: 'refused';
  error: string;
  expired?: boolean;
}
