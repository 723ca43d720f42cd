import { deviceFailure, deviceOf } from './deviceFailure';
import type { MediaLayer, SystemDetails } from './types';

function devices() {
  if (!navigator.mediaDevices)
    throw new Error(
      'A browser gives its microphone and camera only to a secure page. Ask the admin for an address that begins with https.',
    );
  // Left out by an iPhone's lockdown mode and by some privacy settings. The call would go on in silence.
  if (!window.RTCPeerConnection)
    throw new Error(
      'This browser has calls switched off. Allow WebRTC in its settings, or use another browser.',
    );
  return navigator.mediaDevices;
}

export const mediaLayer: MediaLayer = {
  losesFailedLinks: / Firefox\//.test(navigator.userAgent),
  createPeerConnection: (configuration) => new RTCPeerConnection(configuration),
  createStream: (tracks) => new MediaStream(tracks),
  getUserMedia: async (constraints) =>
    devices()
      .getUserMedia(constraints)
      .catch((error) => {
        throw deviceFailure(deviceOf(constraints), error, "the browser's settings for this page");
      }),
  getDisplayMedia: async (options) => devices().getDisplayMedia(options),
};

// A browser has the media classes already, and logs nothing of theirs.
export function registerGlobals() {}
export function quietenMediaLog() {}

/** Its media layer has the version of the browser itself. */
export const systemDetails = (): SystemDetails => ({
  os: { name: 'web', version: '' },
  device: navigator.userAgent,
  mediaVersion: /(?:Chrome|Firefox|Version)\/([\d.]+)/.exec(navigator.userAgent)?.[1] ?? '',
});
