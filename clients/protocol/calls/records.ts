/** A "livestream" begins backstage, and everybody but its host only receives. */
export type CallType = 'default' | 'livestream';

export enum OwnCapability {
  UPDATE_CALL_PERMISSIONS = 'update-call-permissions',
  SEND_AUDIO = 'send-audio',
  SEND_VIDEO = 'send-video',
  SCREENSHARE = 'screenshare',
  CREATE_REACTION = 'create-reaction',
  JOIN_BACKSTAGE = 'join-backstage',
}
export type Capability = `${OwnCapability}`;

export enum TrackType {
  AUDIO = 'audio',
  VIDEO = 'video',
  SCREEN_SHARE = 'screen-share',
  SCREEN_SHARE_AUDIO = 'screen-share-audio',
}

export type RejectReason = 'decline' | 'cancel' | 'busy';

export interface CallUser {
  id: string;
  name?: string;
  image?: string;
}

export interface CallSettings {
  audio: { mic_default_on: boolean; default_device: 'speaker' | 'earpiece' };
  video: {
    enabled: boolean;
    camera_default_on: boolean;
    target_resolution: { width: number; height: number };
  };
  screensharing: { enabled: boolean };
  backstage: { enabled: boolean; join_ahead_time_seconds?: number };
}
export type SettingsOverride = { [Section in keyof CallSettings]?: Partial<CallSettings[Section]> };

const DEFAULT_SETTINGS: CallSettings = {
  audio: { mic_default_on: true, default_device: 'speaker' },
  video: { enabled: true, camera_default_on: true, target_resolution: { width: 1280, height: 720 } },
  screensharing: { enabled: true },
  backstage: { enabled: false },
};

export const callSettingsOf = (type: CallType, override: SettingsOverride = {}): CallSettings => ({
  audio: { ...DEFAULT_SETTINGS.audio, ...override.audio },
  video: { ...DEFAULT_SETTINGS.video, ...override.video },
  screensharing: { ...DEFAULT_SETTINGS.screensharing, ...override.screensharing },
  backstage: { enabled: type === 'livestream', ...override.backstage },
});

/**
 * Only "ringing" ever turns into another, except that whoever joins has "accepted". A ring is "merged" when its caller
 * goes over to an earlier call of the same people.
 */
export type RingState = 'ringing' | 'accepted' | 'rejected' | 'missed' | 'merged';

export interface CallMemberRecord {
  user: CallUser;
  capabilities: Capability[];
  /** Absent for the caller, and in a call that never rang. */
  ring?: RingState;
  accepted_at?: string;
  /** The session that did, which may not have heard of it. */
  accepted_in?: string;
}

/** One phone's place in a call. */
export interface SeatRecord {
  /** Rises with each join and is never given twice in a call. Signals are addressed by it. */
  number: number;
  session_id: string;
  user_id: string;
  tracks: TrackType[];
  /** The service has not reached that phone for a moment. */
  is_away?: boolean;
}

/** Times are ISO texts. Every change sends the whole record, and a socket delivers them in order. */
export interface CallRecord {
  cid: string;
  created_by: CallUser;
  created_at: string;
  starts_at?: string;
  ended_at?: string;
  is_rung: boolean;
  settings: CallSettings;
  members: CallMemberRecord[];
  seats: SeatRecord[];
  /** Who rang, for as long as their phone has not joined. */
  caller?: Pick<SeatRecord, 'session_id' | 'user_id' | 'is_away'>;
  live_started_at?: string;
  live_ended_at?: string;
}

export interface CallReaction {
  type: string;
  emoji_code: string;
  custom?: object;
}

export interface CallRecording {
  url: string;
  session_id: string;
}

export interface IceServerRecord {
  urls: string[];
  username: string;
  credential: string;
}

/** An unanswered ring ends after this. */
export const RING_MS = 60_000;
