import { Platform } from 'react-native';

/** How this device describes itself to the server: "android 34", or "web" in a browser, which has no version. */
export const deviceName = Platform.OS === 'web' ? 'web' : `${Platform.OS} ${Platform.Version}`;
