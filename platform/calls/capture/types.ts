export interface TrackRecordingRequest {
  /** Without one only the sound is recorded. */
  videoTrackId?: string;
  maxDurationMs: number;
  targetWidth?: number;
  targetHeight?: number;
}

export interface TrackRecording {
  uri: string;
  durationMs: number;
}

/** Keeps what a call receives: as a recording, or as a still picture. */
export interface Capture {
  /** Resolves when the recording ends. A phone records the sound that it plays; a browser needs the `tracks`. */
  startTrackRecording(request: TrackRecordingRequest, tracks: MediaStreamTrack[]): Promise<TrackRecording>;
  stopTrackRecording(): Promise<void>;
  clearTrackRecordings(): Promise<void>;
  getTrackRecordings(): Promise<TrackRecording[] | undefined>;
  /** Gives the picture's local address. */
  takeScreenshot(stream: MediaStream): Promise<string>;
}
