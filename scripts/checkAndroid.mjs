// Needs no Android SDK: compiles the phone's bundle and generates its native project, both outside the repository.
import { cpSync, existsSync, mkdtempSync, readFileSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { buildAndroid } from './buildAndroid.mjs';
import { fail, ROOT, run } from './run.mjs';

const PROJECT_FILES = ['package.json', 'app.json', 'app/assets', 'plugins'];
const COMPILERS = { darwin: 'osx-bin/hermesc', linux: 'linux64-bin/hermesc', win32: 'win64-bin/hermesc.exe' };
const CALLS_NEED = [
  'FOREGROUND_SERVICE_MICROPHONE',
  'FOREGROUND_SERVICE_MEDIA_PROJECTION',
  'POST_NOTIFICATIONS',
  'USE_FULL_SCREEN_INTENT',
  'foregroundServiceType',
  'supportsPictureInPicture="true"',
];
const scratch = mkdtempSync(path.join(tmpdir(), 'vinto-android-'));

/** The journeys run the same bundle in Node, which takes syntax that the phone's engine does not. */
async function compileBundle() {
  const compiler = path.join(ROOT, 'node_modules/hermes-compiler/hermesc', COMPILERS[process.platform]);
  await run([compiler, '-w', '-emit-binary', '-out', path.join(scratch, 'bundle.hbc'), await buildAndroid()]);
}

/** Generating writes to `package.json`, so it works on a copy. */
async function generateProject(scheme) {
  const copy = path.join(scratch, scheme);
  for (const file of PROJECT_FILES) cpSync(path.join(ROOT, file), path.join(copy, file), { recursive: true });
  symlinkSync(path.join(ROOT, 'node_modules'), path.join(copy, 'node_modules'), 'junction');
  // One of the two has a Firebase project, the other must do without.
  const firebaseFile = scheme === 'https' ? path.join(copy, 'firebase.json') : '';
  if (firebaseFile) writeFileSync(firebaseFile, '{}');
  await run(`expo prebuild "${copy}" --platform android --no-install`, {
    env: { CI: '1', EXPO_PUBLIC_VINTO_URL: `${scheme}://vinto.example`, VINTO_GOOGLE_SERVICES: firebaseFile },
  });
  const read = (file) => readFileSync(path.join(copy, 'android', 'app', file), 'utf8');

  if (!read('src/main/AndroidManifest.xml').includes(`usesCleartextTraffic="${scheme === 'http'}"`)) {
    throw new Error(`A build for an ${scheme} server has the wrong rule for plain HTTP.`);
  }
  const missing = CALLS_NEED.find((entry) => !read('src/main/AndroidManifest.xml').includes(entry));
  if (missing) throw new Error(`Calls need ${missing} in the manifest.`);
  if (!read('src/main/java/app/vinto/MainApplication.kt').includes('enableMediaProjectionService = true'))
    throw new Error('Sharing the screen needs its service.');
  const [, icon] = read('src/main/res/values/strings.xml').match(/"ic_notification".*@drawable\/(\w+)/) ?? [];
  if (!existsSync(path.join(copy, `android/app/src/main/res/drawable-mdpi/${icon}.png`)))
    throw new Error('The notification of a shared screen has no icon.');
  if (!read('../gradle.properties').includes('expo.sqlite.useSQLCipher=true'))
    throw new Error('The offline store could not be encrypted.');
  if (read('build.gradle').includes('google-services') !== Boolean(firebaseFile)) {
    throw new Error('A build must use Firebase if its file is named, and only then.');
  }
  const lastKey = read('build.gradle')
    .match(/(?<=signingConfig signingConfigs\.)\w+/g)
    ?.at(-1);
  if (lastKey !== 'family') throw new Error("A release would not be signed with the family's key.");
}

const results = await Promise.allSettled([
  compileBundle(),
  generateProject('http'),
  generateProject('https'),
]);
rmSync(scratch, { recursive: true, force: true });
for (const { status, reason } of results) if (status === 'rejected') fail(reason);
console.log('The Android bundle and native project can be built.');
