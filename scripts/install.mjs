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

/** The database is the one package with a native part. Apart from the install, so that other work runs beside it. */
export async function buildDatabase() {
  try {
    await run(`node -e "require('better-sqlite3')(':memory:')"`);
  } catch {
    console.log('Building the database engine (once; this can take two minutes)…');
    await run('npm rebuild better-sqlite3', { env: { JOBS: 'max' } });
  }
}
