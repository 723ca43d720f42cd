import { existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { brotliCompressSync, constants, gzipSync } from 'node:zlib';
import { hasStamp, ROOT, run } from './run.mjs';
import { sourceFingerprint } from './sources.mjs';

export const WEB_FOLDER = path.join(ROOT, 'dist', 'web');

const STAMP = path.join(ROOT, 'dist', 'web.stamp');

/** The server sends these twins to browsers that take them. Brotli is asked for over HTTPS only. */
function compressScripts(folder) {
  for (const file of readdirSync(folder, { encoding: 'utf8', recursive: true })) {
    if (!file.endsWith('.js')) continue;
    const script = path.join(folder, file);
    const content = readFileSync(script);
    writeFileSync(`${script}.gz`, gzipSync(content));
    writeFileSync(
      `${script}.br`,
      brotliCompressSync(content, { params: { [constants.BROTLI_PARAM_QUALITY]: 10 } }),
    );
  }
}

/** Builds the browser app into `WEB_FOLDER`, unless nothing that goes into it has changed. */
export async function buildWeb() {
  const wanted = sourceFingerprint();
  if (existsSync(WEB_FOLDER) && hasStamp(STAMP, wanted)) return WEB_FOLDER;
  console.log('Building the browser app…');
  // Built beside the served folder, so that a broken or interrupted build leaves the last good one.
  const fresh = path.join(ROOT, 'dist', `web-${process.pid}`);
  try {
    await run(`vite build --logLevel error --emptyOutDir --outDir "${fresh}"`, {
      env: { NODE_ENV: 'production' },
    });
    compressScripts(fresh);
    rmSync(WEB_FOLDER, { recursive: true, force: true });
    renameSync(fresh, WEB_FOLDER);
  } finally {
    rmSync(fresh, { recursive: true, force: true });
  }
  writeFileSync(STAMP, wanted);
  return WEB_FOLDER;
}
