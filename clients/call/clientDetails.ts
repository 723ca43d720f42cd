/**
 * Keeps one set of details about the SDK, system, device and WebRTC for the whole module, filled
 * key by key through the setters and read back whole.
 */
export interface ClientDetails {
  sdk?: { type: string; major: string; minor: string; patch: string };
  os?: { name: string; version: string; architecture: string };
  device?: { name: string; version: string };
  webRTC?: { version: string };
}

let details: ClientDetails = {};

const setter =
  <Key extends keyof ClientDetails>(key: Key) =>
  (value: NonNullable<ClientDetails[Key]>): void => {
    // A new object each time, so details that were read earlier stay unchanged.
    details = { ...details, [key]: value };
  };

export const setSdkInfo = setter('sdk');
export const setOSInfo = setter('os');
export const setDeviceInfo = setter('device');
export const setWebRTCInfo = setter('webRTC');

/** Traced at each join. Nothing of it leaves the phone. */
export const getClientDetails = (): ClientDetails => details;
