import { PermissionsAndroid, Platform } from 'react-native';
import { permissions } from 'react-native-webrtc';

const PERMISSION = 'android.permission.BLUETOOTH_CONNECT';

let hasAsked = false;
let onAllowed: (() => void) | undefined;

/** The one listener is told when the owner has said yes. */
export function whenBluetoothIsAllowed(listener: () => void) {
  onAllowed = listener;
}

async function ask() {
  if (await PermissionsAndroid.check(PERMISSION)) return;
  if ((await PermissionsAndroid.request(PERMISSION)) === 'granted') onAllowed?.();
}

/** From API level 31 on, a headset is found only with this. */
export function askForBluetooth() {
  if (hasAsked || Number(Platform.Version) < 31) return;
  hasAsked = true;
  // Android shows one question at a time and refuses a second, so this one joins the library's queue.
  permissions._lastReq = permissions._lastReq.then(ask).catch(() => {});
}
