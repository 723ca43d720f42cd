/*
 * Joins the microphone, camera and screen share of a call into one unit. The call's settings and
 * rights go down to the devices, which run only while they are switched on and held; their changes
 * come back through onChange, and streams then gives what is to be sent, by track type. Holding
 * and choosing are separate, so letting go of the devices does not alter what the user switched
 * on.
 */
import { type CallSettings, sendableTracks, TrackType } from '../../protocol';
import type { CallMedia } from '../media';
import type { CallState } from '../state/CallState';
import type { Device } from './Device';
import { Camera, Microphone, ScreenShare } from './devices';

export type Streams = Partial<Record<TrackType, MediaStream>>;

export const isSound = (type: TrackType): boolean =>
  type === TrackType.AUDIO || type === TrackType.SCREEN_SHARE_AUDIO;

/**
 * A screen's picture and sound lie in the same stream, so the type decides which of its tracks is
 * taken.
 */
export const trackIn = (streams: Streams, type: TrackType): MediaStreamTrack | undefined =>
  (isSound(type) ? streams[type]?.getAudioTracks() : streams[type]?.getVideoTracks())?.[0];

/** The three devices of one call. */
export class CallDevices {
  readonly microphone: Microphone;
  readonly camera: Camera;
  readonly screenShare: ScreenShare;
  private undoHolds?: (() => void)[];

  constructor(
    private readonly state: CallState,
    media: () => CallMedia,
    onChange: () => void,
  ) {
    const hostFor = (type: TrackType) => ({ media, onChange, isAllowed: () => this.isAllowed(type) });
    this.microphone = new Microphone(hostFor(TrackType.AUDIO));
    this.camera = new Camera(hostFor(TrackType.VIDEO));
    this.screenShare = new ScreenShare(hostFor(TrackType.SCREEN_SHARE));
  }

  /** What is to be sent now. */
  get streams(): Streams {
    const screen = this.screenShare.liveStream;
    // Both are needed: sound can be switched on during a share whose stream has no audio track.
    const hasSound = this.screenShare.state.audioEnabled && screen?.getAudioTracks().length;
    return {
      [TrackType.AUDIO]: this.microphone.liveStream,
      [TrackType.VIDEO]: this.camera.liveStream,
      [TrackType.SCREEN_SHARE]: screen,
      [TrackType.SCREEN_SHARE_AUDIO]: hasSound ? screen : undefined,
    };
  }

  followSettings({ audio, video }: CallSettings): void {
    this.microphone.followCall(audio.mic_default_on);
    // Comes before followCall, so that a camera switched on there opens in the right size and need
    // not be reopened.
    this.camera.followResolution(video.target_resolution);
    this.camera.followCall(video.camera_default_on);
    this.screenShare.followCall(false);
  }

  setHeld(isHeld: boolean): void {
    if (isHeld) {
      // Holds once however often it is called. A second set of marks would replace the first
      // undos, and the devices could never be let go.
      this.undoHolds ??= this.all.map((device) => device.hold());
    } else {
      for (const undo of this.undoHolds ?? []) undo();
      this.undoHolds = undefined;
    }
  }

  reset(): void {
    for (const device of this.all) device.reset();
  }

  async stop(type: TrackType): Promise<void> {
    // Ends the sound alone; the picture goes on.
    if (type === TrackType.SCREEN_SHARE_AUDIO) this.screenShare.disableScreenShareAudio();
    else if (type === TrackType.SCREEN_SHARE) await this.screenShare.disable();
    else await (type === TrackType.AUDIO ? this.microphone : this.camera).disable();
  }

  private get all(): Device[] {
    return [this.microphone, this.camera, this.screenShare];
  }

  /** Until the call is loaded nothing speaks against it. */
  private isAllowed(type: TrackType): boolean {
    const { settings, ownCapabilities = [] } = this.state;
    return !settings || sendableTracks(settings, ownCapabilities).includes(type);
  }
}
