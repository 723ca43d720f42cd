/**
 * Media are encrypted from phone to phone by WebRTC itself, and the relay cannot read them. A second layer on single
 * frames, with keys of the app's own, is not offered: the phone's media library has no means for it.
 */
export const EncryptionManager = { isSupported: (): boolean => false };
