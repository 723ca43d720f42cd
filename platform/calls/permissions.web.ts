import type { MediaPermissions } from './types';

export const mediaPermissions: MediaPermissions = {
  // Not every browser knows these names.
  query: (name) =>
    Promise.resolve(navigator.permissions?.query({ name })).then(
      (status) => status?.state ?? 'prompt',
      () => 'prompt',
    ),

  /** A browser asks only when the device is opened. */
  async request(name) {
    try {
      const stream = await navigator.mediaDevices.getUserMedia({
        [name === 'camera' ? 'video' : 'audio']: true,
      });
      for (const track of stream.getTracks()) track.stop();
      return true;
    } catch {
      return false;
    }
  },
};
