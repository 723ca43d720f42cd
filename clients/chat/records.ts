import type { AttachmentRecord, CommandRecord, TimestampNS } from '../protocol';

type ValueOf<T> = T[keyof T];

export const FileTypes = {
  Image: 'image',
  Video: 'video',
  Audio: 'audio',
  VoiceRecording: 'voiceRecording',
  File: 'file',
  Giphy: 'giphy',
  Imgur: 'imgur',
} as const;

export const MessageStatusTypes = { SENDING: 'sending', RECEIVED: 'received', FAILED: 'failed' } as const;
export type MessageStatus = ValueOf<typeof MessageStatusTypes>;

export const ChannelWatchStatus = { NotWatching: 'not-watching', Watching: 'watching' } as const;
export type ChannelWatchStatus = ValueOf<typeof ChannelWatchStatus>;

export const AIStates = { Idle: 'idle', Thinking: 'thinking', Generating: 'generating' } as const;
export type AIState = ValueOf<typeof AIStates>;

/** Translations by language code and "_text", such as "fr_text". */
export type I18nRecord = Record<string, string>;

export type Command = CommandRecord;

export interface ChatUser {
  id: string;
  name?: string;
  /** Earlier messages mention the person by these. */
  former_names?: string[];
  image?: string;
  language?: string;
  /** "admin" is an administrator of the service, not the circle's admin. */
  role?: string;
  online?: boolean;
  banned?: boolean;
  last_active?: TimestampNS;
  /** Set once the person was removed from the circle. */
  deactivated_at?: TimestampNS;
}

/** One of the two ids is always there. */
export interface Member {
  user_id?: string;
  user?: ChatUser;
  channel_role?: string;
  pinned_at?: TimestampNS;
  archived_at?: TimestampNS;
}

export interface Reaction {
  type: string;
  user_id: string;
  message_id: string;
  user: ChatUser;
  created_at: TimestampNS;
  updated_at: TimestampNS;
  score?: number;
}

export interface ReactionGroup {
  count: number;
  first_reaction_at: TimestampNS;
  last_reaction_at: TimestampNS;
}

export type MessageAttachment = AttachmentRecord;

export type UploadState = 'pending' | 'uploading' | 'finished' | 'failed' | 'blocked';

export interface LocalFile {
  uri: string;
  name: string;
  /** 0 stands for unknown: the upload finds the real size. */
  size: number;
  /** The MIME type, never empty. */
  type: string;
  duration?: number;
  waveform_data?: number[];
  thumb_url?: string;
}

export interface LocalAttachment extends MessageAttachment {
  /** Never leaves the phone. */
  localMetadata: {
    id: string;
    uploadState: UploadState;
    /** The upload has met a missing connection. It goes on by itself, and its message may be sent ahead of it. */
    hasLostConnection?: boolean;
    previewUri?: string;
    file: LocalFile;
    uploadPermissionCheck?: { reason?: string };
  };
}

/** It may carry further fields of the phone's picker. They are for the caller, and no attachment takes them over. */
export interface PickedFile extends Omit<LocalFile, 'waveform_data'> {
  width?: number;
  height?: number;
}

export interface Message {
  id: string;
  cid: string;
  type: 'regular' | 'error' | 'deleted' | 'system' | 'ephemeral';
  status: MessageStatus;
  text?: string;
  i18n?: I18nRecord;
  created_at: TimestampNS;
  updated_at: TimestampNS;
  deleted_at?: TimestampNS;
  deleted_for_me?: boolean;
  message_text_updated_at?: TimestampNS;
  /** Absent on system messages. */
  user?: ChatUser;
  attachments?: MessageAttachment[];
  parent_id?: string;
  show_in_channel?: boolean;
  reply_count?: number;
  thread_participants?: ChatUser[];
  quoted_message?: Message;
  quoted_message_id?: string;
  pinned?: boolean;
  pinned_by?: ChatUser;
  poll_id?: string;
  poll?: object;
  /** Live while `end_at` lies ahead. */
  shared_location?: { latitude: number; longitude: number; end_at?: TimestampNS };
  latest_reactions?: Reaction[];
  own_reactions?: Reaction[];
  /** The order of the keys is the order on screen. */
  reaction_groups?: Record<string, ReactionGroup>;
  mentioned_users?: ChatUser[];
  mentioned_channel?: boolean;
  mentioned_here?: boolean;
  mentioned_roles?: string[];
  mentioned_groups?: { id: string; name?: string }[];
  mentioned_group_ids?: string[];
  moderation?: { action: 'blocked' | 'bounced' };
  /** "played" lists who played the recording. */
  mark_groups?: Record<string, { latest_by: { user_id: string; created_at: TimestampNS }[] }>;
}

export const isEditedMessage = (message: Message): boolean => Boolean(message.message_text_updated_at);
