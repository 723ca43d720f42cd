// Needs no Android SDK: builds the phone's bundle and generates its native project, both outside the repository.
import { cpSync, existsSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { fail, ROOT, run } from './run.mjs';

const PROJECT_FILES = ['package.json', 'app.json', 'app/assets'];
const scratch = mkdtempSync(path.join(tmpdir(), 'vinto-android-'));

function expectFile(file) {
  if (!existsSync(file)) throw new Error(`${path.relative(scratch, file)} was not made.`);
}

async function exportBundle() {
  // Expo exports only into the project's own folder.
  const bundle = path.join(ROOT, 'dist', path.basename(scratch));
  try {
    await run(`expo export --platform android --output-dir "${bundle}"`, { env: { NODE_ENV: 'production' } });
    expectFile(path.join(bundle, 'metadata.json'));
  } finally {
    rmSync(bundle, { recursive: true, force: true });
  }
}

/** Generating writes to `package.json`, so it works on a copy. */
async function generateProject() {
  for (const file of PROJECT_FILES)
    cpSync(path.join(ROOT, file), path.join(scratch, file), { recursive: true });
  symlinkSync(path.join(ROOT, 'node_modules'), path.join(scratch, 'node_modules'), 'junction');
  await run(`expo prebuild "${scratch}" --platform android --no-install`, { env: { CI: '1' } });
  expectFile(path.join(scratch, 'android', 'app', 'src', 'main', 'AndroidManifest.xml'));
}

const results = await Promise.allSettled([exportBundle(), generateProject()]);
rmSync(scratch, { recursive: true, force: true });
for (const { status, reason } of results) if (status === 'rejected') fail(reason);
console.log('The Android bundle and native project can be built.');
