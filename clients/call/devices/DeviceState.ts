import { ObservableStore } from '../state/ObservableStore';

export type CameraDirection = 'front' | 'back';

export interface DeviceValues {
  /** Set while the device is open. */
  mediaStream?: MediaStream;
  /** Follows the choice at once, and turns true again when the device does not start or stops by itself. */
  optimisticIsMute: boolean;
  /** Why the device did not start, until it is next switched on. */
  error?: Error;
  selectedDevice?: string;
  /** Of a camera. */
  direction?: CameraDirection;
  /** Of a screen: whether its sound is shared with it. */
  audioEnabled: boolean;
}

export class DeviceState extends ObservableStore<DeviceValues> {
  readonly mediaStream$ = this.field('mediaStream');
  readonly optimisticIsMute$ = this.field('optimisticIsMute');
  readonly error$ = this.field('error');
  readonly selectedDevice$ = this.field('selectedDevice');
  readonly direction$ = this.field('direction');
  readonly audioEnabled$ = this.field('audioEnabled');

  constructor(direction?: CameraDirection) {
    super({ optimisticIsMute: true, audioEnabled: false, direction });
  }

  get mediaStream() {
    return this.values.mediaStream;
  }

  get optimisticIsMute() {
    return this.values.optimisticIsMute;
  }

  get direction() {
    return this.values.direction;
  }

  get audioEnabled() {
    return this.values.audioEnabled;
  }
}
