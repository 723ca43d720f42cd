export { showAlert } from './alert/alert';
export type { AlertButton, AlertOptions } from './alert/types';
export { type AppStateStatus, appState } from './appState';
export { onBackPress } from './back';
export { deviceName } from './device';
export { keyboard } from './keyboard';
export { canOpenLink, openAppSettings, openLink } from './links';
export { followNetwork } from './network';
export { type SecureStorage, secureStorage } from './secureStorage';
