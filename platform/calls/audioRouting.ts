import { DeviceEventEmitter } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import type { AudioDevice, AudioDeviceStatus, AudioRouting } from './types';

interface Report {
  /** A list in JSON, in no fixed order. */
  availableAudioDeviceList: string;
  selectedAudioDevice: string;
}

/** The library knows only kinds of output, so a kind is also its id. */
const OUTPUTS: AudioDevice[] = [
  { id: 'EARPIECE', name: 'Earpiece', type: 'Earpiece' },
  { id: 'SPEAKER_PHONE', name: 'Speaker', type: 'Speaker' },
  { id: 'WIRED_HEADSET', name: 'Wired Headset', type: 'Wired Headset' },
  { id: 'BLUETOOTH', name: 'Bluetooth', type: 'Bluetooth Device' },
];

function statusOf({ availableAudioDeviceList, selectedAudioDevice }: Report): AudioDeviceStatus {
  const available: string[] = JSON.parse(availableAudioDeviceList);
  const devices = OUTPUTS.filter(({ id }) => available.includes(id));
  const selected = devices.find(({ id }) => id === selectedAudioDevice);
  return { devices, selectedDeviceId: selected?.id, currentEndpointType: selected?.type };
}

function onChange(listener: (status: AudioDeviceStatus) => void) {
  const subscription = DeviceEventEmitter.addListener('onAudioDeviceChanged', (report: Report) =>
    listener(statusOf(report)),
  );
  return () => subscription.remove();
}

// The library cannot be asked, so its last report is kept.
let latest: AudioDeviceStatus = { devices: [] };
onChange((status) => {
  latest = status;
});

export const audioRouting: AudioRouting | undefined = {
  start: (options) => InCallManager.start(options),
  stop() {
    InCallManager.stop();
    latest = { devices: [] };
  },
  status: () => latest,
  select: (deviceId) => void InCallManager.chooseAudioRoute(deviceId),
  onChange,
};
