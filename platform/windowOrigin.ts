import { Platform, TurboModuleRegistry } from 'react-native';

const isEdgeToEdge = () => {
  const constants: { isEdgeToEdge?: boolean } | undefined =
    TurboModuleRegistry.get('DeviceInfo')?.getConstants?.();
  return Boolean(constants?.isEdgeToEdge);
};

/**
 * Where the rectangles that views measure in the window count from. Android counts from below the status bar unless
 * the app is drawn from edge to edge, as Vinto is and as every app must be from release 16 on.
 */
export const windowOrigin = { isBelowTopInset: Platform.OS === 'android' && !isEdgeToEdge() };
