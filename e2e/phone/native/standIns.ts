import { randomUUID } from 'node:crypto';
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import type { App, Modules } from '../harness/App';
import { lenient } from '../harness/runtime';
import { calls } from './calls';
import { files } from './files';
import { network } from './network';
import { notifications } from './notifications';
import { sound } from './sound';
import { toolkit } from './toolkit';
import { video } from './video';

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
    ExpoKeepAwake: {
      activate: async () => {
        device.staysLit = true;
      },
      deactivate: async () => {
        device.staysLit = false;
      },
    },
    ExponentConstants: { manifest: null },
    ExpoSharing: { shareAsync: async (uri) => void device.shared.push(uri) },
  },
});

const secureStore: StandIn = ({ device }) => {
  interface KeyOptions {
    keychainService?: string;
  }
  const USUAL = 'key_v1';
  const entryOf = (name: string, { keychainService = USUAL }: KeyOptions) => `${keychainService}-${name}`;
  function lookUpKey({ keychainService = USUAL }: KeyOptions) {
    if (device.hasNoKeys || (device.hasDamagedKey && keychainService === USUAL))
      throw new Error('The key cannot be had.');
  }
  return {
    expo: {
      ExpoSecureStore: {
        async getValueWithKeyAsync(name, options) {
          const value = device.secureStore.get(entryOf(name, options));
          if (value !== undefined) lookUpKey(options);
          return value ?? null;
        },
        async setValueWithKeyAsync(value, name, options) {
          lookUpKey(options);
          device.secureStore.set(entryOf(name, options), value);
        },
        // Works without a key.
        async deleteValueWithKeyAsync(name, options) {
          device.secureStore.delete(entryOf(name, options));
        },
      },
    },
  };
};

const pickers: StandIn = ({ device }) => {
  const { documents, picks } = device;
  const pick = async () => ({ canceled: picks.length === 0, assets: picks.splice(0) });
  // Android ends the app behind it without a word. Then nobody takes the answer, and the file stays.
  async function openCamera() {
    device.cameraTarget = new URL(`cache/ImagePicker/${randomUUID()}.jpeg`, documents);
    mkdirSync(new URL('.', device.cameraTarget), { recursive: true });
    writeFileSync(device.cameraTarget, '');
    if (picks.length === 0) await new Promise(() => {});
    rmSync(device.cameraTarget);
    device.cameraTarget = undefined;
    return pick();
  }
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
        launchCameraAsync: openCamera,
        getCameraPermissionsAsync: async () => ({ granted: true }),
      },
      ExpoVideoThumbnails: { getThumbnail: async (uri) => ({ uri }) },
    },
  };
};

const photoLibrary: StandIn = ({ device: { library } }) => ({
  expo: library && {
    ExpoMediaLibrary: {
      getAssetsAsync: async () => ({ assets: library, hasNextPage: false }),
      getPermissionsAsync: async () => ({ status: 'granted' }),
    },
  },
});

export const standIns: StandIn[] = [
  toolkit,
  network,
  drawing,
  services,
  secureStore,
  pickers,
  files,
  photoLibrary,
  calls,
  notifications,
  sound,
  video,
];

/** Views of React Native's old architecture, which ask the native side for their properties and events. */
export const OLD_VIEWS: Record<string, object> = {
  RTCVideoView: {
    NativeProps: Object.fromEntries(
      ['streamURL', 'mirror', 'objectFit', 'zOrder', 'onDimensionsChange'].map((name) => [name, 'mixed']),
    ),
    directEventTypes: { topDimensionsChange: { registrationName: 'onDimensionsChange' } },
  },
};
