import path from 'node:path';
import { fingerprint, hasStamp, putStamp, ROOT, run } from './run.mjs';
import { filesBelow, sourceFingerprint } from './sources.mjs';

/** Served beside the app by the journeys' servers only. */
export const HOSTS_FOLDER = path.join(ROOT, 'dist', 'hosts');

const STAMP = path.join(HOSTS_FOLDER, '.stamp');

/** Builds the screens of `e2e/hosts`, unless nothing that goes into them has changed. */
export async function buildHosts() {
  const wanted = fingerprint(filesBelow('e2e/hosts').sort(), sourceFingerprint());
  if (hasStamp(STAMP, wanted)) return;
  await run(`vite build e2e/hosts/shell --logLevel error --emptyOutDir --outDir "${HOSTS_FOLDER}"`, {
    env: { NODE_ENV: 'production' },
  });
  await putStamp(STAMP, wanted);
}
