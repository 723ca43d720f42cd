import { permissions } from 'react-native-webrtc';
import type { MediaPermissions } from './types';

export const mediaPermissions: MediaPermissions = {
  query: async (name) => String(await permissions.query({ name })),
  request: async (name) => (await permissions.request({ name })) === true,
};
