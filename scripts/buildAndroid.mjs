import { existsSync, readdirSync, renameSync, rmSync } from 'node:fs';
import path from 'node:path';
import { fingerprint, hasStamp, putStamp, ROOT, run } from './run.mjs';
import { filesBelow, sourceFingerprint } from './sources.mjs';

export const ANDROID_BUNDLE = path.join(ROOT, 'dist', 'android.js');
export const ANDROID_HOST_BUNDLE = path.join(ROOT, 'dist', 'android-host.js');
/** The server's address in those bundles. The phone journeys lead it to their own server. */
export const BUILT_FOR = 'http://vinto.test';

const STAMP = path.join(ROOT, 'dist', 'android.stamp');
const HOST_STAMP = path.join(ROOT, 'dist', 'android-host.stamp');
const env = { NODE_ENV: 'production', EXPO_PUBLIC_VINTO_URL: BUILT_FOR };

/**
 * Exports the phone's bundle for the tests, unless nothing that goes into it has changed. It is the code of a
 * release, but left as text with its names, so that Node can run it and a failure can be read.
 */
export async function buildAndroid() {
  const wanted = sourceFingerprint();
  if (existsSync(ANDROID_BUNDLE) && hasStamp(STAMP, wanted)) return ANDROID_BUNDLE;
  console.log('Bundling the Android app…');
  const fresh = `dist/android-${process.pid}`;
  try {
    await run(`expo export --platform android --no-bytecode --no-minify --output-dir ${fresh}`, { env });
    const scripts = path.join(ROOT, fresh, '_expo', 'static', 'js', 'android');
    renameSync(path.join(scripts, readdirSync(scripts)[0]), ANDROID_BUNDLE);
  } finally {
    rmSync(path.join(ROOT, fresh), { recursive: true, force: true });
  }
  await putStamp(STAMP, wanted);
  return ANDROID_BUNDLE;
}

/** The same for the chat kit in a host screen, which shows what the app doesn't. */
export async function buildAndroidHost() {
  const wanted = fingerprint(filesBelow('e2e/hosts').sort(), sourceFingerprint());
  if (existsSync(ANDROID_HOST_BUNDLE) && hasStamp(HOST_STAMP, wanted)) return;
  const files = `--entry-file e2e/hosts/shell/phone.tsx --bundle-output "${ANDROID_HOST_BUNDLE}"`;
  await run(`expo export:embed --platform android --dev false --minify false ${files}`, { env });
  await putStamp(HOST_STAMP, wanted);
}
