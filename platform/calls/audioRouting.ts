import { DeviceEventEmitter } from 'react-native';
import InCallManager from 'react-native-incall-manager';
import { whenBluetoothIsAllowed } from './bluetooth';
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

let session: Parameters<AudioRouting['start']>[0] | undefined;

// The library looks for a headset only as a session starts, and in the first call the permission comes after that.
whenBluetoothIsAllowed(() => {
  if (!session) return;
  InCallManager.stop();
  InCallManager.start(session);
});

export const audioRouting: AudioRouting | undefined = {
  start(options) {
    session = options;
    InCallManager.start(options);
  },
  stop() {
    session = undefined;
    InCallManager.stop();
    latest = { devices: [] };
  },
  status: () => latest,
  select: (deviceId) => void InCallManager.chooseAudioRoute(deviceId),
  onChange,
};
