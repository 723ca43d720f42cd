import { existsSync, mkdirSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { setTimeout } from 'node:timers/promises';
import { fingerprint, flushDisk, hasStamp, ROOT, run } from './run.mjs';

const MODULES = path.join(ROOT, 'node_modules');
const STAMP = path.join(MODULES, '.vinto-installed');
/**
 * There until an install has ended, which touches it every second. It stands elsewhere, since `npm ci` empties the folder
 * of the packages.
 */
const BEGUN = path.join(ROOT, 'dist', 'packages.begun');
const touch = () => utimesSync(BEGUN, new Date(), new Date());
const touchedAt = () => statSync(BEGUN, { throwIfNoEntry: false })?.mtimeMs;

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    throw new Error(`Vinto needs Node 20.19 or newer; this is ${process.versions.node}.`);
  }
}

const npm = (command) => run(`npm ${command} --ignore-scripts --include=dev`);

/** Whether an install was cut off. One that another start still runs is waited for. */
async function wasCutOff() {
  let last = touchedAt();
  while (last) {
    await setTimeout(5000);
    const next = touchedAt();
    if (next === last) return true;
    last = next;
  }
  return false;
}

function install(mustRepair) {
  // A power cut can leave empty files, and to npm their package looks whole. The line may be away for longer than the
  // power, but npm mostly has kept what it fetched.
  if (mustRepair) return npm('ci --prefer-offline').catch(() => npm('ci'));
  if (!existsSync(MODULES)) return npm('ci');
  return npm('install --no-save').catch((error) => {
    // If npm can still say what went wrong, such as that there is no line, it has put back what was there.
    if (/^npm err/im.test(error.message)) rmSync(BEGUN);
    throw error;
  });
}

/** Installs the packages unless they already match the lock file. No package's script runs. */
export async function installPackages() {
  checkNode();
  const wanted = () => fingerprint(['package-lock.json'], process.platform, process.arch);
  const mustRepair = await wasCutOff();
  if (!mustRepair && hasStamp(STAMP, wanted())) return;
  console.log('Installing packages…');
  mkdirSync(path.dirname(BEGUN), { recursive: true });
  writeFileSync(BEGUN, '');
  const touching = setInterval(touch, 1000);
  try {
    await install(mustRepair);
    await flushDisk(MODULES);
  } finally {
    clearInterval(touching);
  }
  // In this order: after a power cut between the two, npm only looks again at what is whole.
  rmSync(BEGUN);
  writeFileSync(STAMP, wanted(), { flush: true });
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
