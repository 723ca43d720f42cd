import path from 'node:path';
import { defineConfig, loadEnv, type Plugin } from 'vite';
import { reactNativeWeb } from './testing/reactNativeWeb.mjs';

const ROOT = import.meta.dirname;
const PUBLIC = path.join(ROOT, 'public');

/**
 * What the browser app never runs: the recycling list, an older form of the gestures, and Metro's loader, whose `eval`
 * would keep every name in the bundle long.
 */
const UNUSED =
  /\/node_modules\/(@shopify\/flash-list|react-native-gesture-handler\/lib\/module\/web_hammer|expo\/src\/async-require)\//;

/**
 * Loading these does nothing that is needed by itself. So what is not used of them is left out, and what only a late
 * part uses comes with it. But the tones wait for the first press.
 */
const QUIET =
  /\/(clients|platform(?!\/(index|calls\/tones))|chat\/offline|react-native-svg|react-native-gesture-handler\/lib\/module\/(components|handlers))\//;

/** The gestures take the animations as a whole. With the few names that they use, the others can be left out. */
const GESTURES_ANIMATIONS = `
import Animated, { setGestureState, useEvent, useSharedValue } from 'react-native-reanimated';
export const Reanimated = { default: Animated, setGestureState, useEvent, useSharedValue };`;

const leanPackages: Plugin = {
  name: 'lean-packages',
  enforce: 'pre',
  load(id) {
    if (UNUSED.test(id)) return 'export default {}';
    return id.endsWith('/gestures/reanimatedWrapper.js') ? GESTURES_ANIMATIONS : null;
  },
};

/** The browser app. Metro bundles the phone's. */
export default defineConfig(({ mode }) => {
  const settings = Object.entries(loadEnv(mode, ROOT, 'EXPO_PUBLIC_'));
  return {
    root: PUBLIC,
    publicDir: PUBLIC,
    define: Object.fromEntries(
      settings.map(([name, value]) => [`process.env.${name}`, JSON.stringify(value)]),
    ),
    build: {
      // A phone that is no longer kept up to date goes on with the browser that it has.
      target: 'es2022',
      modulePreload: {
        polyfill: false,
        // Of a late part Safari would never again ask for what it failed to preload.
        resolveDependencies: (_, files, { hostType }) => (hostType === 'html' ? files : []),
      },
      reportCompressedSize: false,
      rolldownOptions: {
        shimMissingExports: true,
        treeshake: { moduleSideEffects: [{ test: QUIET, sideEffects: false }] },
      },
    },
    plugins: [reactNativeWeb(), leanPackages],
  };
});
