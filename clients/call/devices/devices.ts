import type { VideoDimension } from '../state/participants';
import { Device, type DeviceHost } from './Device';
import { type CameraDirection, DeviceState } from './DeviceState';

export class Microphone extends Device {
  protected override readonly staysOpen = true;

  protected open(): Promise<MediaStream> {
    const deviceId = this.state.values.selectedDevice;
    return this.host.media().getUserMedia({ audio: deviceId ? { deviceId } : true });
  }
}

export class Camera extends Device {
  constructor(
    host: DeviceHost,
    private readonly resolution: () => VideoDimension | undefined,
  ) {
    super(host, new DeviceState('front'));
  }

  /** When the other camera does not start, the first one goes on. */
  async flip(): Promise<void> {
    const { direction = 'front' } = this.state;
    try {
      await this.selectDirection(direction === 'front' ? 'back' : 'front');
    } catch (error) {
      await this.selectDirection(direction);
      if (this.state.values.error) await this.enable();
      throw error;
    }
  }

  selectDirection(direction: CameraDirection): Promise<void> {
    this.state.set({ direction, selectedDevice: undefined });
    return this.reopen();
  }

  protected open(): Promise<MediaStream> {
    const { direction, selectedDevice } = this.state.values;
    const which = selectedDevice
      ? { deviceId: selectedDevice }
      : { facingMode: direction === 'back' ? 'environment' : 'user' };
    const { width = 1280, height = 720 } = this.resolution() ?? {};
    // A camera counts its wider side first, however the phone is held.
    const size = { width: Math.max(width, height), height: Math.min(width, height) };
    return this.host.media().getUserMedia({ video: { ...which, ...size, frameRate: 30 } });
  }
}

/** `enable` asks the phone's consent, and rejects when that is refused. */
export class ScreenShare extends Device {
  /** Counts from the next `enable`. */
  enableScreenShareAudio(): void {
    this.state.set({ audioEnabled: true });
  }

  disableScreenShareAudio(): void {
    this.state.set({ audioEnabled: false });
    this.host.onChange();
  }

  protected open(): Promise<MediaStream> {
    return this.host.media().getDisplayMedia({ video: true, audio: this.state.audioEnabled });
  }
}
