import type { VideoDimension } from '../state/participants';
import { Device, type DeviceHost } from './Device';
import { type CameraDirection, DeviceState } from './DeviceState';

export class Microphone extends Device {
  protected override readonly staysOpen = true;

  protected open(): Promise<MediaStream> {
    const deviceId = this.state.values.selectedDevice;
    return this.host.media().getUserMedia({ audio: deviceId ? { deviceId } : true });
  }

  /** Without its headset a computer still has a microphone. One that fails at once would do so again and again. */
  protected override onLost(ranFor: number): Promise<void> {
    return ranFor < 1000 ? this.disable() : this.reopen();
  }
}

/** A camera counts its wider side first, however the phone is held. */
const captureSize = ({ width = 1280, height = 720 }: Partial<VideoDimension> = {}): VideoDimension => ({
  width: Math.max(width, height),
  height: Math.min(width, height),
});

export class Camera extends Device {
  private size = captureSize();

  constructor(host: DeviceHost) {
    super(host, new DeviceState('front'));
  }

  /** A preview may have opened the camera before the call's settings were known. */
  followResolution(resolution?: Partial<VideoDimension>): void {
    const size = captureSize(resolution);
    if (size.width === this.size.width && size.height === this.size.height) return;
    this.size = size;
    this.reopen().catch(() => {});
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
    return this.host.media().getUserMedia({ video: { ...which, ...this.size, frameRate: 30 } });
  }
}

/** `enable` asks the phone's consent, and rejects when that is refused. */
export class ScreenShare extends Device {
  /** A share that was started without sound gets none. */
  enableScreenShareAudio(): void {
    this.state.set({ audioEnabled: true });
    this.host.onChange();
  }

  disableScreenShareAudio(): void {
    this.state.set({ audioEnabled: false });
    this.host.onChange();
  }

  protected open(): Promise<MediaStream> {
    return this.host.media().getDisplayMedia({ video: true, audio: this.state.audioEnabled });
  }
}
