import type { ComponentType, Ref } from 'react';
import type { VideoPlayerViewProps } from '../../../platform';

export interface AudioRecordingConfiguration {
  mode?: Record<string, unknown>;
  options?: Record<string, unknown>;
}

export interface RecordingStatus {
  durationMillis: number;
  isRecording: boolean;
  /** The input level in dBFS. */
  metering?: number;
}

/** A file's address, or an object that tells it once the recording has stopped. Without a `format` it is AAC. */
export type Recording =
  string | { format?: { extension: string; mimeType: string }; getURI: () => string | null };

export interface AudioHandler {
  audioRecordingConfiguration: AudioRecordingConfiguration;
  /** The running recording. It is still here after a stop that failed. */
  recording?: Recording | null;
  startRecording: (
    options: AudioRecordingConfiguration['options'],
    onStatus: (status: RecordingStatus) => void,
  ) => Promise<{ accessGranted: boolean; recording?: Recording | null }>;
  stopRecording: () => Promise<void>;
}

export interface PlaybackStatus {
  currentPosition?: number;
  didJustFinish: boolean;
  duration?: number;
  durationMillis: number;
  error?: string | null;
  isBuffering: boolean;
  isLoaded: boolean;
  isLooping: boolean;
  isMuted: boolean;
  isPlaying: boolean;
  isSeeking: boolean;
  positionMillis: number;
  shouldPlay?: boolean;
}

export interface SoundSettings {
  pitchCorrectionQuality?: string;
  progressUpdateIntervalMillis?: number;
  shouldCorrectPitch?: boolean;
}

export interface SoundReturnType {
  loadAsync: (initialStatus?: SoundSettings) => Promise<void>;
  pauseAsync: () => Promise<void>;
  playAsync: () => Promise<void>;
  replayAsync: () => Promise<void>;
  setPositionAsync: (milliseconds: number) => Promise<void>;
  setRateAsync: (rate: number, correctPitch?: boolean, pitchCorrectionQuality?: string) => Promise<void>;
  stopAsync: () => Promise<void>;
  unloadAsync: () => Promise<void>;
}

/** Times are in seconds. */
interface PlayerViewProps {
  onEnd?: () => void;
  onLoad?: (loaded: { duration: number }) => void;
  onProgress?: (progress: { currentTime: number }) => void;
  paused?: boolean;
  rate?: number;
  uri: string;
}

export interface SoundPlayerProps extends PlayerViewProps {
  onSeek?: (progress: { currentTime: number }) => void;
  soundRef?: Ref<SoundReturnType>;
  testID?: string;
}

export interface SoundHandler {
  /** Whether files of that type can be played, where that is known. It only chooses the words of a failure. */
  canPlay?: (mimeType: string) => boolean;
  initializeSound:
    | ((
        source: { uri: string },
        initialStatus: SoundSettings,
        onStatus: (status: PlaybackStatus) => void,
      ) => Promise<SoundReturnType>)
    | null;
  Player: ComponentType<SoundPlayerProps> | null;
}

/** The kit's own view is driven through `videoRef` alone. These further inputs are for an app's own. */
export interface VideoProps extends VideoPlayerViewProps, Pick<PlayerViewProps, 'paused' | 'rate'> {
  onPlaybackStatusUpdate?: (status: PlaybackStatus) => void;
  repeat?: boolean;
}
