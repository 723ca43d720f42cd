import { existsSync } from 'node:fs';
import { homedir } from 'node:os';
import path from 'node:path';
import { installPackages } from './install.mjs';
import { fail, run } from './run.mjs';

const USUAL_PLACES = ['Android/Sdk', 'Android/sdk', 'Library/Android/sdk', 'AppData/Local/Android/Sdk'];

const sdkFolders = [
  process.env.ANDROID_HOME,
  process.env.ANDROID_SDK_ROOT,
  ...USUAL_PLACES.map((place) => path.join(homedir(), place)),
];
if (!sdkFolders.some((folder) => folder && existsSync(folder))) {
  fail(new Error('No Android SDK was found. Install it, or name its folder in ANDROID_HOME.'));
}

await installPackages().catch(fail);
await run('expo run:android', { live: true }).catch(fail);
