import { useCallStateHooks } from '../../providers/bindings/callStateHooks';
import type { Icon } from '../../providers/icons/drawIcon';
import { Mic, MicOff, Video, VideoSlash } from '../../providers/icons/icons';
import { logFailure } from '../shared/operations';

/** What a button for a device shows and does. It follows the device, so after a failure it tells the truth. */
export interface DeviceSwitch {
  Icon: Icon;
  isOff: boolean;
  /** The key of the spoken name. */
  name: string;
  toggle(): void;
}

export function useMicrophoneSwitch(logger: string): DeviceSwitch {
  const { useMicrophoneState } = useCallStateHooks();
  const { microphone, optimisticIsMute: isOff } = useMicrophoneState();
  return {
    Icon: isOff ? MicOff : Mic,
    isOff,
    name: isOff ? 'Turn microphone on' : 'Turn microphone off',
    toggle: () => microphone?.toggle().catch(logFailure(logger, 'Error toggling the microphone')),
  };
}

export function useIsVideoEnabled() {
  const { useCallSettings } = useCallStateHooks();
  return useCallSettings()?.video.enabled ?? false;
}

/** Nothing in a call without video. */
export function useCameraSwitch(logger: string): DeviceSwitch | undefined {
  const { useCameraState } = useCallStateHooks();
  const { camera, optimisticIsMute: isOff } = useCameraState();
  if (!useIsVideoEnabled()) return undefined;
  return {
    Icon: isOff ? VideoSlash : Video,
    isOff,
    name: isOff ? 'Turn camera on' : 'Turn camera off',
    toggle: () => camera?.toggle().catch(logFailure(logger, 'Error toggling the camera')),
  };
}
