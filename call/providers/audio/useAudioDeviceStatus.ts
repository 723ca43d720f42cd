import { useEffect, useState } from 'react';
import type { AudioDeviceStatus } from '../../../platform';
import { callManager } from './callManager';

const summaryOf = ({ selectedDeviceId, currentEndpointType, devices }: AudioDeviceStatus) =>
  JSON.stringify([
    selectedDeviceId,
    currentEndpointType,
    devices.map(({ id, name, type }) => [id, name, type]),
  ]);

/** The outputs for a call's sound and the chosen one; nothing until the first report, and where there is no routing. */
export function useAudioDeviceStatus(): AudioDeviceStatus | undefined {
  const [status, setStatus] = useState<AudioDeviceStatus>();

  useEffect(() => {
    let isShown = true;
    let held: string | undefined;
    function merge(next: AudioDeviceStatus) {
      if (!isShown || summaryOf(next) === held) return;
      held = summaryOf(next);
      setStatus(next);
    }

    let removeListener: () => void;
    try {
      removeListener = callManager.audioDevices.addChangeListener(merge);
    } catch {
      return;
    }
    callManager.audioDevices.getStatus().then(
      // A change that overtook the answer is newer than it.
      (answer) => held === undefined && merge(answer),
      () => {},
    );
    return () => {
      isShown = false;
      removeListener();
    };
  }, []);

  return status;
}
