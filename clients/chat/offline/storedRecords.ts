/*
 * Describes the shapes in which chat data passes to and from offline storage; nothing here runs.
 * Identifying keys are mostly required and the rest may be missing or null, so one type serves a
 * partial write as well as a full read. Small shapes nest in larger ones: users sit in members,
 * reads and messages, a poll sits in its message, and a channel entry gathers what belongs to one
 * channel. Pending tasks stand apart from these records, with a payload of their own.
 */
import type { ReminderRecord, TimestampNS } from '../../protocol';
import type { I18nRecord, MessageAttachment } from '../records';

// The records that an offline store takes and gives. Users, channels, messages and reactions keep further keys too.

/** An absent field leaves what is stored alone, and null clears it. An absent time always clears. */
type Optional<Fields> = { [Key in keyof Fields]?: Fields[Key] | null };
/** Most flags come back as 1 and 0. */
type Flag = boolean | number;
/**
 * Joined in before Optional is applied, so either time may be missing. A write that changes some
 * other field must carry both times along, or it clears them.
 */
type Times = { created_at: TimestampNS; updated_at: TimestampNS };

export type StoredUser = { id: string } & Optional<
  Times & { name: string; image: string; role: string; banned: Flag; online: Flag; last_active: TimestampNS }
>;

/**
 * No key is required, so the compiler accepts a member with neither `user` nor `user_id`.
 */
export type StoredMember = Optional<
  Times & {
    user: StoredUser;
    user_id: string;
    role: string;
    channel_role: string;
    is_moderator: Flag;
    banned: Flag;
    shadow_banned: Flag;
    invited: Flag;
    invite_accepted_at: TimestampNS;
    invite_rejected_at: TimestampNS;
    archived_at: TimestampNS;
    pinned_at: TimestampNS;
    custom: object;
    /**
     * A plain boolean, unlike the flags above: a stored 1 or 0 must be converted first.
     */
    notifications_muted: boolean;
  }
>;

/**
 * Names no channel; that has to come from the surroundings, such as the entry whose `read` list
 * holds it.
 */
export type StoredRead = Optional<{
  user: StoredUser;
  last_read: TimestampNS;
  last_read_message_id: string;
  unread_messages: number;
  last_delivered_at: TimestampNS;
  last_delivered_message_id: string;
}>;

/** It is stored by its `user`, and deleted by its `user_id`. */
export type StoredReaction = { message_id: string } & Optional<
  Times & { type: string; user: StoredUser; user_id: string; score: number }
>;

/**
 * Not wrapped in Optional, so null is refused in every field.
 */
export interface MessageMark {
  message_id: string;
  type: string;
  user_id: string;
  created_at?: TimestampNS;
  /** Only on reading. */
  user?: StoredUser;
}

export type StoredPoll = { id: string } & Optional<
  Times & {
    name: string;
    name_i18n: I18nRecord;
    description: string;
    description_i18n: I18nRecord;
    options: object[];
    allow_answers: Flag;
    allow_user_suggested_options: Flag;
    enforce_unique_vote: Flag;
    is_closed: Flag;
    /** 0 for no limit: absent is stored as 1. */
    max_votes_allowed: number;
    voting_visibility: string;
    answers_count: number;
    vote_count: number;
    /**
     * Lookups are typed as a number, yet an option without votes may have no key, so read with a
     * fallback of 0.
     */
    vote_counts_by_option: Record<string, number>;
    latest_answers: object[];
    latest_votes_by_option: Record<string, object[]>;
    own_votes: object[];
    created_by: StoredUser;
    created_by_id: string;
    custom: object;
  }
>;

/**
 * The coordinates are required and cannot be null, so a location is written whole.
 */
export type StoredLocation = {
  channel_cid: string;
  message_id: string;
  user_id: string;
  latitude: number;
  longitude: number;
} & Optional<Times & { created_by_device_id: string; end_at: TimestampNS }>;

export type StoredMessage = { id: string } & Optional<
  Times & {
    cid: string;
    type: string;
    text: string;
    user: StoredUser;
    attachments: MessageAttachment[];
    deleted_at: TimestampNS;
    deleted_for_me: Flag;
    message_text_updated_at: TimestampNS;
    parent_id: string;
    show_in_channel: boolean;
    poll_id: string;
    poll: StoredPoll;
    reaction_groups: object;
    latest_reactions: StoredReaction[];
    own_reactions: StoredReaction[];
    /**
     * Optional reaches one level down: the whole map may be null, but `latest_by` and the times
     * inside it may not.
     */
    mark_groups: Record<string, { latest_by?: { user_id: string; created_at?: TimestampNS }[] }>;
    own_marks: object[];
    reminder: ReminderRecord;
    shared_location: StoredLocation;
  }
>;

export type StoredChannel = { cid: string } & Optional<
  Times & {
    id: string;
    type: string;
    name: string;
    image: string;
    team: string;
    config: object;
    deleted_at: TimestampNS;
    last_message_at: TimestampNS;
    truncated_at: TimestampNS;
    truncated_by: StoredUser;
    truncated_by_id: string;
    disabled: Flag;
    frozen: Flag;
    hidden: Flag;
    muted: Flag;
    cooldown: number;
    member_count: number;
    own_capabilities: string[];
    auto_translation_enabled: Flag;
    auto_translation_language: string;
    created_by: StoredUser;
    created_by_id: string;
    invites: object[];
    /** Dropped: members have a table of their own. */
    members: StoredMember[];
  }
>;

export type StoredDraftMessage = { id: string } & Optional<{
  text: string;
  type: string;
  attachments: MessageAttachment[];
  custom: object;
  mentioned_channel: Flag;
  mentioned_here: Flag;
  mentioned_group_ids: string[];
  mentioned_roles: string[];
  mentioned_users: string[];
  parent_id: string;
  poll_id: string;
  quoted_message_id: string;
  show_in_channel: Flag;
  silent: Flag;
}>;

/**
 * `parent_id` also exists on the message inside, and the types do not keep the two equal.
 */
export type StoredDraft = { channel_cid: string; message: StoredDraftMessage } & Optional<{
  parent_id: string;
  created_at: TimestampNS;
  quoted_message: StoredMessage;
  parent_message: StoredMessage;
  /** Only on reading. */
  channel: StoredChannel;
}>;

/**
 * The lists are required, so a channel without messages has an empty array; a missing draft or
 * membership is absent, not null.
 */
export interface ChannelEntry {
  channel: StoredChannel;
  members: StoredMember[];
  membership?: StoredMember;
  /** Oldest first. */
  messages: StoredMessage[];
  read: StoredRead[];
  draft?: StoredDraft;
  active_live_locations: StoredLocation[];
  pinned_messages: StoredMessage[];
  threads: object[];
}

/** An action that waits to be carried out on the service. */
export interface PendingTask {
  /** Given by the store, rising. */
  id?: number;
  type: string;
  channelId?: string;
  channelType?: string;
  threadId?: string;
  messageId?: string;
  /**
   * Typed as unknown: narrow it by the task's `type` before use.
   */
  payload: unknown;
}
