/*
 * Finds the files that a bundle of the app is made from and turns them, with the `EXPO_PUBLIC_`
 * variables, into one fingerprint. Tests and testing folders are left out, save for the one file
 * in `VITE_FORM`.
 */
import { existsSync, readdirSync } from 'node:fs';
import path from 'node:path';
import { fingerprint, ROOT } from './run.mjs';

const SOURCE_FOLDERS = ['app', 'call', 'chat', 'clients', 'common', 'platform', 'public'];
const SETTING_FILES = /^(package(-lock)?\.json|app\.json|(app|babel|metro|vite)\.config\.\w+|\.env.*)$/;
const VITE_FORM = 'testing/reactNativeWeb.mts';
const NOT_BUNDLED = /\.test\.tsx?$|[\\/]testing[\\/]/;

export function filesBelow(folder) {
  if (!existsSync(path.join(ROOT, folder))) return [];
  return readdirSync(path.join(ROOT, folder), { withFileTypes: true }).flatMap((entry) => {
    const file = path.join(folder, entry.name);
    return entry.isDirectory() ? filesBelow(file) : [file];
  });
}

/** Changes whenever a bundle of the app may. */
export function sourceFingerprint() {
  const sources = SOURCE_FOLDERS.flatMap(filesBelow).filter((file) => !NOT_BUNDLED.test(file));
  const settings = readdirSync(ROOT).filter((file) => SETTING_FILES.test(file));
  const buildSettings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
  // Sorted, so that the order in which folders or variables are listed does not change the result.
  return fingerprint([...sources, ...settings, VITE_FORM].sort(), buildSettings.sort());
}
