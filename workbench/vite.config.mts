/*
 * Sets Vite up with the `reactNativeWeb` plugin and a separate cache.
 */
import { defineConfig } from 'vite';
import { reactNativeWeb } from '../testing/reactNativeWeb.mjs';

/**
 * Vite resolves `cacheDir` against its root, not this file.
 */
export default defineConfig({ plugins: [reactNativeWeb()], cacheDir: '../node_modules/.vite/workbench' });
