import type { PollRecord } from './polls';
import type { TimestampNS } from './time';

/**
 * The service counts every change it stores. A record's `version` is the number of its last change, so of two
 * copies the one with the higher version wins, whichever way and in whichever order they arrived.
 */
export type Seq = number;

/**
 * What a function that puts a record together gives back: its optional fields may be undefined, but not left out. So the
 * type check names each such place when a record gets a new field.
 */
export type Whole<T> = { [Field in keyof Required<T>]: T[Field] };

/** Records name people by id: a client knows the whole circle and fills in names and pictures itself. */
export interface UserRecord {
  id: string;
  name: string;
  /** Earlier messages mention the person by these. */
  former_names?: string[];
  image?: string;
  role: 'user';
  online: boolean;
  last_active?: TimestampNS;
  /** Set once the person was removed from the circle. */
  deactivated_at?: TimestampNS;
  version: Seq;
}

export interface MemberRecord {
  user_id: string;
  created_at: TimestampNS;
}

/** What all members of a channel see alike. */
export interface ChannelRecord {
  cid: string;
  type: 'messaging';
  id: string;
  name?: string;
  image?: string;
  created_by_id: string;
  created_at: TimestampNS;
  frozen: boolean;
  /** Slow mode in seconds, 0 for none. */
  cooldown: number;
  /** In order of joining. */
  members: MemberRecord[];
  /** The one of a direct chat's two people who has left it. */
  departed_id?: string;
  own_capabilities: string[];
  version: Seq;
}

/** What only the receiving member sees of a channel. */
export interface MembershipRecord {
  cid: string;
  pinned_at?: TimestampNS;
  archived_at?: TimestampNS;
  muted_at?: TimestampNS;
  version: Seq;
}

export interface ReadRecord {
  cid: string;
  user_id: string;
  /** Set for the read state of a thread. */
  parent_id?: string;
  last_read: TimestampNS;
  last_read_message_id?: string;
  last_delivered_at?: TimestampNS;
  /** Set from marking a message unread until the next reading. */
  first_unread_message_id?: string;
  /**
   * Only in the receiver's own record: others' messages that were unread as of `version`. A new message sends no
   * read record; the client adds one for each message from someone else whose `position` is above `version`.
   */
  unread_messages?: number;
  /** The number of the last change at the moment when this record was read from the database. */
  version: Seq;
}

/** The service keeps these fields and drops any other, so an attachment of an app's own type must do with them. */
export interface AttachmentRecord {
  type?: string;
  title?: string;
  text?: string;
  title_link?: string;
  /** Set on link previews. */
  og_scrape_url?: string;
  image_url?: string;
  thumb_url?: string;
  asset_url?: string;
  original_width?: number;
  original_height?: number;
  /** Seconds for sound, milliseconds for videos. */
  duration?: number;
  actions?: { name: string; value: string; text: string }[];
  giphy?: Record<string, { url: string; width: number | string; height: number | string }>;
  custom?: { mime_type?: string; file_size?: number | string; duration?: number; waveform_data?: number[] };
}

export interface ReactionRecord {
  type: string;
  user_id: string;
  message_id: string;
  created_at: TimestampNS;
}

/** What an author decides about a message. */
export interface MessageContent {
  text?: string;
  attachments?: AttachmentRecord[];
  quoted_message_id?: string;
  parent_id?: string;
  show_in_channel?: boolean;
  mentioned_user_ids?: string[];
  mentioned_channel?: boolean;
  mentioned_here?: boolean;
  mentioned_roles?: string[];
  mentioned_group_ids?: string[];
  /** A poll that the author has created for this message. An edit leaves it, and a draft has none. */
  poll_id?: string;
}

/** Whether an edit can change it. Sending settles the rest for good. */
const IS_EDITABLE = {
  text: true,
  attachments: true,
  quoted_message_id: true,
  parent_id: false,
  show_in_channel: false,
  mentioned_user_ids: true,
  mentioned_channel: true,
  mentioned_here: true,
  mentioned_roles: true,
  mentioned_group_ids: true,
  poll_id: false,
} as const satisfies Record<keyof MessageContent, boolean>;

type Fields = typeof IS_EDITABLE;
type Editable = { [Field in keyof Fields]: Fields[Field] extends true ? Field : never }[keyof Fields];
export type EditableContent = Pick<MessageContent, Editable>;

const EDITABLE = Object.entries(IS_EDITABLE).flatMap(([field, isEditable]) =>
  isEditable ? [field as Editable] : [],
);

/** All that an edit can change, also the fields without a value. */
export const editableOf = (content: MessageContent) =>
  Object.fromEntries(EDITABLE.map((field) => [field, content[field]])) as Whole<EditableContent>;

/** The same for every member, so that one serialised event serves them all. Empty fields are left out. */
export interface MessageRecord extends MessageContent {
  id: string;
  cid: string;
  type: 'regular' | 'deleted' | 'system' | 'ephemeral';
  user_id?: string;
  /** The number of the change that created it: the order of a chat, and the cursor for paging. */
  position: Seq;
  version: Seq;
  /** Rises strictly with `position`. */
  created_at: TimestampNS;
  updated_at: TimestampNS;
  deleted_at?: TimestampNS;
  message_text_updated_at?: TimestampNS;
  /** One level deep. When the quoted message changes or goes, the quoting one gets a new version. */
  quoted_message?: MessageRecord;
  /** As it is when the message is read; it has a version of its own. */
  poll?: PollRecord;
  reply_count?: number;
  thread_participant_ids?: string[];
  pinned_by_id?: string;
  pinned_at?: TimestampNS;
  /** All of them, oldest first. */
  reactions?: ReactionRecord[];
  played_by?: { user_id: string; created_at: TimestampNS }[];
  /** The one personal field: only in what is sent to that person alone, so a client keeps it once seen. */
  deleted_for_me?: boolean;
}

/** A stretch of messages without gaps, oldest first. */
export interface MessagePage {
  messages: MessageRecord[];
  has_older: boolean;
  has_newer: boolean;
}

export interface DraftRecord {
  cid: string;
  parent_id?: string;
  /** Absent once the draft was sent or thrown away. */
  message?: MessageContent;
  quoted_message?: MessageRecord;
  created_at: TimestampNS;
  version: Seq;
  /** The version of the draft that this one was made of. */
  follows?: Seq;
}

export interface ReminderRecord {
  channel_cid: string;
  message_id: string;
  user_id: string;
  /** Absent: saved for later. */
  remind_at?: TimestampNS | null;
  created_at: TimestampNS;
  updated_at: TimestampNS;
}

/** Whom the receiving person has blocked and muted. */
export interface RelationsRecord {
  blocked_ids: string[];
  muted_ids: string[];
  muted_cids: string[];
  version: Seq;
}

/** Everything that a row of the chat list needs, and the newest messages. */
export interface ChannelSnapshot {
  channel: ChannelRecord;
  membership: MembershipRecord;
  reads: ReadRecord[];
  draft?: DraftRecord;
  page: MessagePage;
}

export interface ThreadSnapshot {
  parent: MessageRecord;
  read?: ReadRecord;
  draft?: DraftRecord;
  page: MessagePage;
}

export interface CommandRecord {
  id: string;
  name: string;
  args?: string;
}

/** What holds for every channel of the service. */
export interface ServiceSettings {
  commands: CommandRecord[];
  mark_types: string[];
  max_message_length: number;
  max_attachments: number;
  max_upload_bytes: number;
}
