import type { App, Modules } from '../harness/App';
import { lenient } from '../harness/runtime';
import { calls } from './calls';
import { network } from './network';
import { sound } from './sound';
import { toolkit } from './toolkit';

/** A member that a module leaves out does nothing, so `{}` stands in for one whose answers nobody reads. */
export type StandIn = (app: App) => Modules;

const drawing: StandIn = ({ gestures, uiThread }) => ({
  turbo: {
    ReanimatedModule: { installTurboModule: () => true },
    RNCSafeAreaContext: {},
    RNGestureHandlerModule: gestures.module,
    RNSVGRenderableModule: {},
    RNSVGSvgViewModule: {},
    WorkletsModule: uiThread.module,
  },
});

const services: StandIn = ({ device }) => ({
  expo: {
    ExpoAsset: {},
    ExpoClipboard: {
      setStringAsync: async (text) => {
        device.clipboard = text;
        return true;
      },
    },
    ExpoHaptics: {},
    ExpoKeepAwake: {},
    ExponentConstants: { manifest: null },
    ExpoSecureStore: {
      getValueWithKeyAsync: async (key) => device.secureStore.get(key) ?? null,
      setValueWithKeyAsync: async (value, key) => void device.secureStore.set(key, value),
      deleteValueWithKeyAsync: async (key) => void device.secureStore.delete(key),
    },
    ExpoSharing: {},
  },
});

const picturesAndFiles: StandIn = ({ device: { picks } }) => {
  const pick = async () => ({ canceled: picks.length === 0, assets: picks.splice(0) });
  const unchanged = (uri: string): unknown =>
    lenient({
      resize: () => unchanged(uri),
      renderAsync: async () => unchanged(uri),
      saveAsync: async () => ({ uri }),
    });
  return {
    expo: {
      ExpoDocumentPicker: { getDocumentAsync: pick },
      ExpoImageManipulator: { manipulate: unchanged },
      ExponentImagePicker: {
        launchImageLibraryAsync: pick,
        launchCameraAsync: pick,
        getCameraPermissionsAsync: async () => ({ granted: true }),
      },
      ExpoVideoThumbnails: {},
      FileSystem: {
        FileSystemFile: class {
          validatePath() {}
        },
        FileSystemDirectory: class {},
      },
    },
  };
};

export const standIns: StandIn[] = [toolkit, network, drawing, services, picturesAndFiles, calls, sound];

/** Views of React Native's old architecture, which ask the native side for their properties and events. */
export const OLD_VIEWS: Record<string, object> = {
  RTCVideoView: {
    NativeProps: Object.fromEntries(
      ['streamURL', 'mirror', 'objectFit', 'zOrder', 'onDimensionsChange'].map((name) => [name, 'mixed']),
    ),
    directEventTypes: { topDimensionsChange: { registrationName: 'onDimensionsChange' } },
  },
};
