import { asError } from '../../shared';
import type { CallMedia } from '../media';
import { DeviceState } from './DeviceState';

export interface DeviceHost {
  media(): CallMedia;
  /** Whether the call lets the user send from this device. */
  isAllowed(): boolean;
  /** What the device gives has changed. */
  onChange(): void;
}

/** A source of tracks. It is open only while it is switched on and somebody holds it. */
export abstract class Device {
  /** Muting leaves such a device open: opening it again would swallow the first word. */
  protected readonly staysOpen: boolean = false;
  private hasChoice = false;
  private readonly holds = new Set<object>();
  private readonly pauses = new Set<object>();
  private opening?: Promise<void>;
  /** Counts the changes of what `open` would ask for. */
  private setup = 0;
  private reported?: MediaStream;

  constructor(
    protected readonly host: DeviceHost,
    readonly state = new DeviceState(),
  ) {}

  /** The stream, while it is to be sent. */
  get liveStream(): MediaStream | undefined {
    return this.shouldRun ? this.state.mediaStream : undefined;
  }

  async enable(): Promise<void> {
    if (!this.host.isAllowed()) throw new Error('You may not send that in this call.');
    this.hasChoice = true;
    this.state.set({ optimisticIsMute: false, error: undefined });
    await this.follow();
  }

  /** Takes effect at once, so there is nothing to force. */
  async disable(_force?: boolean): Promise<void> {
    this.hasChoice = true;
    this.state.set({ optimisticIsMute: true });
    await this.follow();
  }

  toggle(): Promise<void> {
    return this.state.optimisticIsMute ? this.enable() : this.disable();
  }

  select(deviceId?: string): Promise<void> {
    this.state.set({ selectedDevice: deviceId });
    return this.reopen();
  }

  /** Lets the device run when it is switched on, as the call and a preview do. Gives the undo. */
  hold(): () => void {
    return this.mark(this.holds);
  }

  /** Stops the device without changing the user's choice. Gives the undo. */
  pause(): () => void {
    return this.mark(this.pauses);
  }

  /** The call's settings decide until the user does. A right that was taken away switches the device off. */
  followCall(isOnByDefault: boolean): void {
    const isOn = this.host.isAllowed() && (this.hasChoice ? !this.state.optimisticIsMute : isOnByDefault);
    if (!this.host.isAllowed()) this.hasChoice = true;
    this.state.set({ optimisticIsMute: !isOn });
    this.followQuietly();
  }

  /** Off and closed whoever holds it, as at the end of a call. */
  reset(): void {
    this.hasChoice = false;
    this.state.set({ optimisticIsMute: true, error: undefined });
    this.close();
  }

  protected abstract open(): Promise<MediaStream>;

  /** Closes first: a phone cannot run both of its cameras. */
  protected reopen(): Promise<void> {
    this.setup += 1;
    this.close();
    return this.follow();
  }

  private get shouldRun(): boolean {
    return !this.state.optimisticIsMute && this.holds.size > 0 && this.pauses.size === 0;
  }

  private mark(marks: Set<object>): () => void {
    const mark = {};
    marks.add(mark);
    this.followQuietly();
    return () => {
      marks.delete(mark);
      this.followQuietly();
    };
  }

  /** Nobody waits for this, so a failure shows in the state alone. */
  private followQuietly(): void {
    this.follow().catch(() => {});
  }

  private async follow(): Promise<void> {
    const { shouldRun } = this;
    const mayStayOpen = this.staysOpen && this.holds.size > 0 && this.host.isAllowed();
    if (!shouldRun && !mayStayOpen) this.close();
    for (const track of this.state.mediaStream?.getTracks() ?? []) track.enabled = shouldRun;
    this.report();
    if (!shouldRun || this.state.mediaStream) return;
    this.opening ??= this.start();
    await this.opening;
  }

  private async start(): Promise<void> {
    const { setup } = this;
    try {
      const stream = await this.openAsync();
      // The question for permission may have stood open for longer than the call lasted.
      if (this.shouldRun && setup === this.setup) this.take(stream);
      else this.release(stream);
    } catch (error) {
      if (!this.shouldRun) return;
      this.hasChoice = true;
      this.state.set({ optimisticIsMute: true, error: asError(error) });
      throw error;
    } finally {
      this.opening = undefined;
    }
    await this.follow();
  }

  /** A failure never comes in the same turn, in which `opening` is not set yet. */
  private async openAsync(): Promise<MediaStream> {
    return this.open();
  }

  /** The device was unplugged, or stopped through the system's own bar, after so many milliseconds. */
  protected async onLost(_ranFor: number): Promise<void> {
    await this.disable();
  }

  private take(stream: MediaStream): void {
    const [main] = [...stream.getVideoTracks(), ...stream.getAudioTracks()];
    const openedAt = Date.now();
    main?.addEventListener('ended', () => {
      if (this.state.mediaStream !== stream) return;
      this.close();
      this.onLost(Date.now() - openedAt).catch(() => {});
    });
    this.state.set({ mediaStream: stream });
  }

  private close(): void {
    const stream = this.state.mediaStream;
    if (!stream) return;
    this.state.set({ mediaStream: undefined });
    this.report();
    this.release(stream);
  }

  private report(): void {
    if (this.reported === this.liveStream) return;
    this.reported = this.liveStream;
    this.host.onChange();
  }

  private release(stream: MediaStream): void {
    for (const track of stream.getTracks()) track.stop();
    this.host.media().releaseStream?.(stream);
  }
}
