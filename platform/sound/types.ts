export interface AudioMode {
  allowsRecording?: boolean;
  interruptionMode?: 'doNotMix' | 'duckOthers' | 'mixWithOthers';
  interruptionModeAndroid?: AudioMode['interruptionMode'];
  playsInSilentMode?: boolean;
  shouldPlayInBackground?: boolean;
  shouldRouteThroughEarpiece?: boolean;
}

export interface RecorderStatus {
  durationMillis: number;
  isRecording: boolean;
  /** The input level in dBFS. */
  metering?: number;
}

export interface Recorder {
  getStatus(): RecorderStatus;
  /** A start that fails leaves the microphone off. */
  start(): Promise<void>;
  /** Gives the file's address, or nothing when no file came of it. It rejects only while the microphone is still on. */
  stop(): Promise<string | null>;
}

export interface Microphone {
  /** Whether recording may be tried. A member who has refused before is not asked again. */
  ask(): Promise<boolean>;
  /** The options are the phone recorder's; a browser has no use for them. */
  createRecorder(options: Record<string, unknown>): Recorder;
  /** Of the files that its recorders make. A phone's are in the format that the options name. */
  format?: { extension: string; mimeType: string };
  /** Whether a recording is more than silence while the app is out of sight. */
  hearsInBackground: boolean;
  /** A browser offers none on plain HTTP. */
  isAvailable: boolean;
}

/** Times are in seconds. */
export interface PlayerReport {
  currentTime: number;
  didJustFinish: boolean;
  duration: number;
  error: string | null;
  isBuffering: boolean;
  isLoaded: boolean;
  loop: boolean;
  mute: boolean;
  playing: boolean;
}

export interface Player {
  /** Returns its undo. */
  onReport(listener: (report: PlayerReport) => void): () => void;
  pause(): void;
  play(): Promise<void>;
  release(): void;
  seekTo(seconds: number): Promise<void>;
  /** With a quality, voices keep their pitch. */
  setRate(rate: number, pitchCorrectionQuality?: string): void;
}

export interface Speaker {
  /** Absent on a phone, which only finds out by trying. */
  canPlay?(mimeType: string): boolean;
  createPlayer(uri: string, reportIntervalMs?: number): Player;
  setMode(mode: AudioMode): Promise<void>;
}
