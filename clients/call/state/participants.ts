import { type CallReaction, TrackType } from '../../protocol';

export enum VisibilityState {
  VISIBLE = 'VISIBLE',
  INVISIBLE = 'INVISIBLE',
  UNKNOWN = 'UNKNOWN',
}

export enum ConnectionQuality {
  UNSPECIFIED,
  POOR,
  GOOD,
  EXCELLENT,
}

export type VideoTrackKind = 'videoTrack' | 'screenShareTrack';

export interface VideoDimension {
  width: number;
  height: number;
}

/** The user's own tracks as another phone would get them. */
export interface LoopbackStreams {
  loopbackVideoStream?: MediaStream;
  loopbackAudioStream?: MediaStream;
  videoTrack?: MediaStreamTrack;
  audioTrack?: MediaStreamTrack;
}

export interface CallParticipant {
  sessionId: string;
  userId: string;
  name?: string;
  image?: string;
  /** Rises with the time of joining. */
  joinOrder?: number;
  isLocalParticipant?: boolean;
  isSpeaking?: boolean;
  isDominantSpeaker?: boolean;
  connectionQuality?: ConnectionQuality;
  pin?: { isLocalPin: boolean };
  reaction?: CallReaction;
  /** Another person's streams are there a little before the two phones are connected: see `awaitedSessions`. */
  audioStream?: MediaStream;
  videoStream?: MediaStream;
  screenShareStream?: MediaStream;
  screenShareAudioStream?: MediaStream;
  /** Of the user, while a loopback runs. Read it through `getLoopbackStreams`. */
  loopback?: LoopbackStreams;
  publishedTracks: TrackType[];
  pausedTracks?: TrackType[];
  /** Missing means that both are unknown. */
  viewportVisibilityState?: Record<VideoTrackKind, VisibilityState>;
}

export const TRACK_OF_KIND = {
  videoTrack: TrackType.VIDEO,
  screenShareTrack: TrackType.SCREEN_SHARE,
} as const;

export const STREAM_FIELDS = {
  [TrackType.AUDIO]: 'audioStream',
  [TrackType.VIDEO]: 'videoStream',
  [TrackType.SCREEN_SHARE]: 'screenShareStream',
  [TrackType.SCREEN_SHARE_AUDIO]: 'screenShareAudioStream',
} as const;

const publishes = (type: TrackType) => (participant: CallParticipant) =>
  participant.publishedTracks.includes(type);

export const hasAudio = publishes(TrackType.AUDIO);
export const hasVideo = publishes(TrackType.VIDEO);
export const hasScreenShare = publishes(TrackType.SCREEN_SHARE);

/** The track is published, but not sent to this phone for want of bandwidth. */
export const hasPausedTrack = ({ pausedTracks }: CallParticipant, kind: VideoTrackKind): boolean =>
  pausedTracks?.includes(TRACK_OF_KIND[kind]) ?? false;
