import { existsSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { fingerprint, hasStamp, ROOT, run } from './run.mjs';

const MODULES = path.join(ROOT, 'node_modules');
const STAMP = path.join(MODULES, '.vinto-installed');

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    throw new Error(`Vinto needs Node 20.19 or newer; this is ${process.versions.node}.`);
  }
}

/** Installs the packages unless they already match the lock file. No package's script runs. */
export async function installPackages() {
  checkNode();
  const wanted = () => fingerprint(['package-lock.json'], process.platform, process.arch);
  if (hasStamp(STAMP, wanted())) return;
  console.log('Installing packages…');
  await run(`npm ${existsSync(MODULES) ? 'install --no-save' : 'ci'} --ignore-scripts --include=dev`);
  writeFileSync(STAMP, wanted());
}

async function buildEngine(name, env = {}) {
  try {
    await run(`node -e "require('${name}')(':memory:')"`);
  } catch {
    console.log(`Building the database engine ${name} (once; this can take two minutes)…`);
    await run(`npm rebuild ${name}`, { env: { JOBS: 'max', ...env } });
  }
}

/** The one native part that the server needs. Apart from the install, so that other work runs beside it. */
export const buildDatabase = () => buildEngine('better-sqlite3');

/** For the tests of the offline store's encryption alone. Without optimisation it compiles in a fraction of the time. */
export const buildEncryptingDatabase = () =>
  buildEngine('better-sqlite3-multiple-ciphers', { CFLAGS: '-O0', CXXFLAGS: '-O0' });
