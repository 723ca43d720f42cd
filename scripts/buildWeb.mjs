import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { brotliCompressSync, constants, gzipSync } from 'node:zlib';
import { hasStamp, putStamp, ROOT, run } from './run.mjs';
import { sourceFingerprint } from './sources.mjs';

const DIST = path.join(ROOT, 'dist');
export const WEB_FOLDER = path.join(DIST, 'web');

const STAMP = path.join(DIST, 'web.stamp');
const PAGE = 'index.html';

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

const filesIn = (folder) =>
  readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map(({ name, parentPath }) => path.relative(folder, path.join(parentPath, name)));

/**
 * Puts a fresh build into the place of the served one, file by file, so that none is missing for a moment. The page comes
 * last, when all that it names is there. One that is open goes on asking for files of its own build, such as the tone of
 * a ring, so the last builds' assets stay. Their names tell their content.
 */
export function replaceBuild(served, fresh) {
  const assetsOf = (folder) => readdirSync(path.join(folder, 'assets')).join('/');
  // They may be gone where removing a former build was interrupted.
  mkdirSync(path.join(served, 'assets'), { recursive: true });
  const list = path.join(served, '.builds');
  const former = existsSync(list) ? readFileSync(list, 'utf8').split('\n') : [assetsOf(served)];
  const builds = [...new Set([assetsOf(fresh), ...former])].slice(0, KEPT_BUILDS);
  writeFileSync(path.join(fresh, '.builds'), builds.join('\n'));

  const files = [...filesIn(fresh).filter((file) => file !== PAGE), PAGE];
  for (const file of files) {
    mkdirSync(path.dirname(path.join(served, file)), { recursive: true });
    renameSync(path.join(fresh, file), path.join(served, file));
  }
  const assets = builds.flatMap((build) => build.split('/').map((name) => path.join('assets', name)));
  const kept = new Set([...files, ...assets]);
  for (const file of filesIn(served)) if (!kept.has(file)) rmSync(path.join(served, file), { force: true });
}

function isRunning(pid) {
  try {
    return process.kill(pid, 0);
  } catch (error) {
    return error.code === 'EPERM';
  }
}

/** What builds have left that were killed. One that runs beside this one still needs its folder. */
function removeLeftovers() {
  for (const name of readdirSync(DIST)) {
    const [, pid] = name.match(/^(?:web|android)-(\d+)$/) ?? [];
    if (!pid || isRunning(Number(pid))) continue;
    try {
      rmSync(path.join(DIST, name), { recursive: true, force: true });
    } catch {
      // It may be somebody else's, as after a start by root, and is in nobody's way.
    }
  }
}

/** Builds the browser app into `WEB_FOLDER`, unless nothing that goes into it has changed. */
export async function buildWeb() {
  const wanted = sourceFingerprint();
  if (existsSync(WEB_FOLDER) && hasStamp(STAMP, wanted)) return WEB_FOLDER;
  console.log('Building the browser app…');
  // Built beside the served folder, so that a broken or interrupted build leaves the last good one.
  const fresh = path.join(DIST, `web-${process.pid}`);
  try {
    await run(`vite build --logLevel error --emptyOutDir --outDir "${fresh}"`, {
      env: { NODE_ENV: 'production' },
    });
    compressScripts(fresh);
    // From here on the folder is no longer the former version's, and somebody may go back to that.
    rmSync(STAMP, { force: true });
    replaceBuild(WEB_FOLDER, fresh);
  } finally {
    rmSync(fresh, { recursive: true, force: true });
  }
  // Only now: a part of a killed build can go on writing for some seconds.
  removeLeftovers();
  await putStamp(STAMP, wanted);
  return WEB_FOLDER;
}
