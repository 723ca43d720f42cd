/*
 * Runs the project's checks and ends with one list of those that failed. Packages and Chromium are
 * installed first, and a failure there goes straight to `fail`. Builds and quick checks then run
 * side by side; the views wait for the browser app, the logic tests for the database engines. The
 * journeys start only when all of that is over.
 */
import { findChromium } from '../testing/chromium.mjs';
import { findFirefox, findWebKit } from '../testing/otherBrowsers.mjs';
import { canMakeDisk } from '../testing/smallDisk.mjs';
import { buildAndroidHost } from './buildAndroid.mjs';
import { buildHosts } from './buildHosts.mjs';
import { buildWeb } from './buildWeb.mjs';
import { buildDatabase, buildEncryptingDatabase, installPackages } from './install.mjs';
import { fail, run } from './run.mjs';

async function installChromium() {
  if (findChromium()) return;
  console.log('Installing Chromium…');
  // `sudo -n` fails at once instead of asking for a password, so a run that nobody watches does
  // not hang.
  const apt = `${process.getuid?.() === 0 ? '' : 'sudo -n '}env DEBIAN_FRONTEND=noninteractive apt-get -qq`;
  await run(`${apt} update && ${apt} install -y --no-install-recommends chromium fonts-liberation`).catch(
    (error) => {
      throw new Error(
        `${error.message}\nThe tests need Chromium: install it, or name its program in CHROMIUM.`,
      );
    },
  );
}

const failed = [];

/**
 * Does not reject when the work fails: the name goes into `failed` and the error is printed. So
 * the other checks go on, and what waits for a failed build still runs.
 */
async function check(name, work) {
  const started = Date.now();
  try {
    await work();
    console.log(`✓ ${name} (${Math.round((Date.now() - started) / 1000)} s)`);
  } catch (error) {
    failed.push(name);
    console.error(`✗ ${name}\n${error.message}`);
  }
}

await Promise.all([installPackages(), installChromium()]).catch(fail);

/**
 * Not awaited here, so that the builds start at once, beside the checks below.
 */
const engines = Promise.all([
  check('database engine', buildDatabase),
  check('encrypting database engine', buildEncryptingDatabase),
]);
const browserApp = check('browser app', () => Promise.all([buildWeb(), buildHosts()]));

// Beside the tests that take long run others, which print only what fails.
await Promise.all([
  check('types', () => run('npm run -s types')),
  check('lint', () => run('npm run -s lint')),
  check('layers', () => run('npm run -s layers')),
  check('unused code', () => run('npm run -s unused')),
  check('names in the guides', () => run('npm run -s guides')),
  check('Android bundle and native project', () => run('npm run -s check:android').then(buildAndroidHost)),
  // They wait for real gestures and frames, and until here the bundlers take every core.
  browserApp.then(() => check('views', () => run('vitest run --project=ui', { live: true }))),
  // The views leave half of the processor free.
  engines.then(() =>
    check('logic', () => run('vitest run --maxWorkers=50% --project=logic --project=mocked')),
  ),
]);
await Promise.all([
  check('journeys', () => run('vitest run --project=journey --project=phone', { live: true })),
  // These mostly wait.
  check('calls between networks', async () => {
    const output = await run('npm run -s test:networks');
    // An output that begins with a dash tells, like the notes below, that something was left out.
    // Only its first line is passed on; other output of a passed check stays unprinted.
    if (output.startsWith('–')) console.log(output.split('\n')[0]);
  }),
]);

if (!findFirefox())
  console.log('– Firefox was not found, so its journeys were left out (Debian: firefox-esr).');
if (!findWebKit())
  console.log('– WebKit was not found, so its journeys were left out (Debian: webkit2gtk-driver, xvfb).');
if (!canMakeDisk())
  console.log('– No small disk can be made here (Linux, util-linux), so no browser was tried on a full one.');

if (failed.length > 0) fail(new Error(`Failed: ${failed.join(', ')}.`));
