import { Platform, type PlatformAndroidStatic } from 'react-native';
import * as webRtc from 'react-native-webrtc';
import { version } from 'react-native-webrtc/package.json';
import { askForBluetooth } from './bluetooth';
import { deviceFailure, deviceOf } from './deviceFailure';
import { deviceText } from './deviceText';
import { nameAllowedDevices } from './keepAlive';
import type { MediaLayer, SystemDetails } from './types';

// The library follows the browser's interface, with types of its own.
const { mediaDevices, MediaStream, RTCPeerConnection } = webRtc as unknown as typeof globalThis & Navigator;

export const mediaLayer: MediaLayer = {
  // The library rewrites the servers that it is given.
  createPeerConnection: (configuration) => new RTCPeerConnection(structuredClone(configuration)),
  createStream: (tracks) => new MediaStream(tracks),
  async getUserMedia(constraints) {
    const stream = await mediaDevices.getUserMedia(constraints).catch((error) => {
      throw deviceFailure(deviceOf(constraints), error, "the phone's settings");
    });
    void nameAllowedDevices();
    askForBluetooth();
    return stream;
  },
  getDisplayMedia: () => mediaDevices.getDisplayMedia(),
  // Stopping a track only silences it here.
  releaseStream: (stream) => (stream as unknown as webRtc.MediaStream).release(),
};

/** Installs the media classes as globals. */
export const { registerGlobals } = webRtc;

/** The library logs every step of every connection. Its lines are named by prefix, module and level. */
export function quietenMediaLog() {
  // It is not among the library's exports.
  const Logger = require('react-native-webrtc/src/Logger').default;
  Logger.enable(`${Logger.ROOT_PREFIX}:*:WARN,${Logger.ROOT_PREFIX}:*:ERROR`);
}

export const systemDetails = (): SystemDetails => ({
  os: { name: 'android', version: `${Platform.Version}` },
  device: deviceText((Platform as PlatformAndroidStatic).constants),
  mediaVersion: version,
});
