import { existsSync, mkdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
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
const touchedAt = () => statSync(BEGUN, { throwIfNoEntry: false })?.mtimeMs;
function touch() {
  // Somebody may delete the whole folder meanwhile.
  mkdirSync(path.dirname(BEGUN), { recursive: true });
  writeFileSync(BEGUN, '');
}

const ENDINGS = ['SIGHUP', 'SIGINT', 'SIGTERM'];

function checkNode() {
  const [major, minor] = process.versions.node.split('.').map(Number);
  if (major < 20 || (major === 20 && minor < 19)) {
    throw new Error(`Vinto needs Node 20.19 or newer; this is ${process.versions.node}.`);
  }
}

/** What told this process to end while npm ran. */
let ending;
const wait = (signal) => {
  if (!ending) console.log('Ending once npm has undone what it began…');
  ending = signal;
};

/**
 * Told to end, as by Ctrl-C, npm first undoes what it has begun, which can take minutes without a line. This waits for it,
 * or it would undo what the next start installs. Whoever presses twice ends npm at once, and so this.
 */
async function npm(command) {
  // Its warnings are read below, and after `npm start --silent` it would give none.
  const work = run(`npm ${command} --ignore-scripts --include=dev --loglevel=warn`);
  // Only now, since `run` looks who listens. What outlasts a closing terminal does so here, too.
  const signals = ENDINGS.filter((signal) => process.listenerCount(signal) === 0);
  // Not `once`: `npm start` hands on what has come here, too.
  for (const signal of signals) process.on(signal, wait);
  const [output, failure] = await work
    .then(
      (text) => [text],
      (error) => [error.message, error],
    )
    .finally(() => {
      for (const signal of signals) process.off(signal, wait);
    });
  // What does not fit on the disk npm leaves out or empty. It calls that a success, or fails for another reason.
  const [, reason] = output.match(/TAR_ENTRY_ERROR (ENOSPC.*)/) ?? [];
  // Of thousands of warnings, this is the one to read.
  const errors = failure ? `${output.replace(/^npm warn.*\n/gm, '')}\n` : '';
  if (reason) throw new Error(`${errors}The packages could not all be written. ${reason}`);
  if (failure) throw failure;
}

/** Whether an install was cut off. One that another start still runs is waited for. */
async function wasCutOff() {
  let last = touchedAt();
  if (last) console.log('Waiting for an install that was begun…');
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
  if (mustRepair)
    return npm('ci --prefer-offline').catch((error) => {
      if (ending) throw error;
      return npm('ci');
    });
  if (!existsSync(MODULES)) return npm('ci');
  return npm('install --no-save').catch((error) => {
    // If npm can still say what went wrong, such as that there is no line or a Ctrl-C, it has put back what was there. On a
    // full disk it can end halfway, and names only its log.
    if (/^npm err\S* (code|signal)/im.test(error.message)) rmSync(BEGUN, { force: true });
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
  touch();
  const touching = setInterval(touch, 1000);
  try {
    await install(mustRepair);
    await flushDisk(MODULES);
    // In this order: after a power cut between the two, npm only looks again at what is whole.
    rmSync(BEGUN, { force: true });
    writeFileSync(STAMP, wanted(), { flush: true });
  } finally {
    clearInterval(touching);
    if (ending) process.kill(process.pid, ending);
  }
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
