// Needs no Android SDK: compiles the phone's bundle and generates its native project, both outside the repository.
import { cpSync, mkdtempSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { checkProject } from './androidProject.mjs';
import { buildAndroid } from './buildAndroid.mjs';
import { fail, ROOT, run } from './run.mjs';

const PROJECT_FILES = ['package.json', 'app.json', 'app/assets', 'plugins', 'public'];
const COMPILERS = { darwin: 'osx-bin/hermesc', linux: 'linux64-bin/hermesc', win32: 'win64-bin/hermesc.exe' };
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
  checkProject(path.join(copy, 'android'), {
    allowsPlainHttp: scheme === 'http',
    usesFirebase: Boolean(firebaseFile),
  });
}

const results = await Promise.allSettled([
  compileBundle(),
  generateProject('http'),
  generateProject('https'),
]);
rmSync(scratch, { recursive: true, force: true });
for (const { status, reason } of results) if (status === 'rejected') fail(reason);
console.log('The Android bundle and native project can be built.');
