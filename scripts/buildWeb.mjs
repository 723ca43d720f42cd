import { cpSync, existsSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { brotliCompressSync, constants, gzipSync } from 'node:zlib';
import { hasStamp, ROOT, run } from './run.mjs';
import { sourceFingerprint } from './sources.mjs';

export const WEB_FOLDER = path.join(ROOT, 'dist', 'web');

const STAMP = path.join(ROOT, 'dist', 'web.stamp');

const KEPT_BUILDS = 10;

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

/**
 * Puts a fresh build into the place of the served one. A page that is open goes on asking for files of its own build,
 * such as the tone of a ring, so the last builds' assets stay. Their names tell their content.
 */
export function replaceBuild(served, fresh) {
  const [from, to] = [served, fresh].map((folder) => path.join(folder, 'assets'));
  // They may be gone where removing a former build was interrupted.
  if (existsSync(from)) {
    const filesIn = (folder) => readdirSync(folder).join('/');
    const list = path.join(served, '.builds');
    const former = existsSync(list) ? readFileSync(list, 'utf8').split('\n') : [filesIn(from)];
    const builds = [...new Set([filesIn(to), ...former])].slice(0, KEPT_BUILDS);
    const kept = new Set(builds.join('/').split('/'));
    const filter = (file) => file === from || kept.has(path.basename(file));
    cpSync(from, to, { recursive: true, force: false, filter });
    writeFileSync(path.join(fresh, '.builds'), builds.join('\n'));
  }
  rmSync(served, { recursive: true, force: true });
  renameSync(fresh, served);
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
    replaceBuild(WEB_FOLDER, fresh);
  } finally {
    rmSync(fresh, { recursive: true, force: true });
  }
  writeFileSync(STAMP, wanted);
  return WEB_FOLDER;
}
