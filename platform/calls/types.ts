export type DeviceName = 'camera' | 'microphone';

export interface MediaPermissions {
  /** Answers "granted", or another word. */
  query(name: DeviceName): Promise<string>;
  request(name: DeviceName): Promise<boolean>;
}

export interface AudioDevice {
  id: string;
  name: string;
  /** "Speaker", "Earpiece", "Bluetooth Device", "Wired Headset", or another word. */
  type: string;
}

export interface AudioDeviceStatus {
  devices: AudioDevice[];
  selectedDeviceId?: string;
  currentEndpointType?: string;
}

export interface AudioRouting {
  /** Begins a call's audio session. Without a headset, "video" plays on the speaker and "audio" at the ear. */
  start(options: { media: 'video' | 'audio' }): void;
  stop(): void;
  status(): AudioDeviceStatus;
  select(deviceId: string): void;
  onChange(listener: (status: AudioDeviceStatus) => void): () => void;
}

export interface RemoteSoundProps {
  stream: MediaStream;
  muted: boolean;
}

export interface KeepAliveNotice {
  channel: { id: string; name: string };
  title: string;
  body: string;
  smallIcon: string | null;
}

/** What keeps a call going while nobody touches the app. */
export interface KeepAlive {
  /** Under which the system logs what the service lacks. */
  logTag: string;
  /** Whether a call goes on when the system has closed the app's screen for good. */
  outlivesScreen: boolean;
  isConfigured(): Promise<boolean>;
  /** Only looks; never asks. */
  mayNotify(): Promise<boolean>;
  /** The task runs when the service has started, and lives for as long as it is pending. */
  registerTask(name: string, task: (data: { callCid?: string }) => Promise<void>): void;
  start(taskName: string, callCid: string, notice: KeepAliveNotice): Promise<void>;
  stop(): Promise<void>;
}

export interface PictureInPicture {
  isActive(): boolean;
  onChange(listener: (isActive: boolean) => void): () => void;
  /** Whether leaving the app shrinks it to a small window. */
  allowAutoEnter(isAllowed: boolean): void;
  exit(): void;
}

/** "ring" is an incoming call, "ringback" what the caller hears meanwhile. */
export type ToneName = 'ring' | 'ringback' | 'busy';

export interface Tones {
  /** Repeats the tone until it is stopped. */
  play(name: ToneName): Promise<void>;
  stop(name: ToneName): void;
}

/** The media layer, in a browser's types on both platforms. A device that fails says in a sentence what to do. */
export interface MediaLayer {
  losesFailedLinks?: boolean;
  createPeerConnection(configuration: RTCConfiguration): RTCPeerConnection;
  createStream(tracks: MediaStreamTrack[]): MediaStream;
  getUserMedia(constraints: MediaStreamConstraints): Promise<MediaStream>;
  getDisplayMedia(options?: DisplayMediaStreamOptions): Promise<MediaStream>;
  /** Frees a stream that is no longer needed, and the device behind it. */
  releaseStream?(stream: MediaStream): void;
}

export interface SystemDetails {
  os: { name: string; version: string };
  device: string;
  mediaVersion: string;
}
