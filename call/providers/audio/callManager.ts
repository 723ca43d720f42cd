import { BehaviorSubject } from 'rxjs';
import { type AudioDeviceStatus, audioRouting } from '../../../platform';
import { CallKitConfig } from '../CallKitConfig';

export const isSpeakerMuted$ = new BehaviorSubject(false);

/** The output that the shown call's settings ask for. It goes before the app's default. */
export const defaultOutputRef: { current?: 'speaker' | 'earpiece' } = {};

function routing() {
  if (!audioRouting) throw new Error('Sound cannot be routed on this device.');
  return audioRouting;
}

/** Where a call's sound goes. `audioDevices` throws where the device has no routing, as in a browser. */
export const callManager = {
  audioDevices: {
    getStatus: async (): Promise<AudioDeviceStatus> => routing().status(),
    select: (deviceId: string) => routing().select(deviceId),
    addChangeListener: (listener: (status: AudioDeviceStatus) => void) => routing().onChange(listener),
  },
  speaker: {
    /** Lasts until the call's audio session ends. */
    setMute: (muted: boolean) => isSpeakerMuted$.next(muted),
  },
};

export interface InCallManager {
  start(options: { media: 'video' | 'audio' }): void;
  stop(): void;
}

const inCallManager: InCallManager = {
  start({ media }) {
    const output =
      defaultOutputRef.current ?? CallKitConfig.getConfig().push.android.defaultDeviceEndpointType;
    // Every screen begins with "video", so that leaves the choice to the call. Only a caller asks for "audio".
    audioRouting?.start({ media: output === 'earpiece' ? 'audio' : media });
    // Another screen's session may still be open, with a mute that nobody can undo any more.
    isSpeakerMuted$.next(false);
  },
  stop() {
    audioRouting?.stop();
    isSpeakerMuted$.next(false);
  },
};

/** Begins and ends the audio session of a screen that shows a joined call. */
export const getInCallManager = (): InCallManager | undefined => inCallManager;
