import { copyCommands } from '../testing/copyCommands';

const FILE = 'node_modules/tool/index.js';

/** With one package, for which npm needs no line. */
function setUp() {
  const { call, write, ...folder } = copyCommands('install.mjs');
  write({ '.npmrc': 'install-links=true\naudit=false' });
  for (const version of ['1.0.0', '2.0.0'])
    write({
      [`tool-${version}/index.js`]: version,
      [`tool-${version}/package.json`]: JSON.stringify({ name: 'tool', version }),
    });
  function want(version: string) {
    const dependencies = { tool: `file:tool-${version}` };
    const packages = {
      '': { dependencies },
      'node_modules/tool': { version, resolved: dependencies.tool },
    };
    write({
      'package.json': JSON.stringify({ dependencies }),
      'package-lock.json': JSON.stringify({ lockfileVersion: 3, packages }),
    });
  }
  return { ...folder, install: (signal?: AbortSignal) => call('installPackages', signal), want, write };
}

test.each([
  ['the first install', []],
  ['an update', ['1.0.0']],
])(
  'packages that a power cut soon after %s leaves empty are installed anew',
  async (_, before) => {
    const { callAndCutPower, install, read, want } = setUp();
    for (const version of before) {
      want(version);
      await install();
      expect(read(FILE)).toBe(version);
    }
    want('2.0.0');
    await callAndCutPower('installPackages', FILE);
    await install();
    expect(read(FILE)).toBe('2.0.0');
  },
  120_000,
);

test('packages that did not fit on the disk are installed anew once there is room', async () => {
  const { install, read, want, write } = setUp();
  want('1.0.0');
  write({
    'bin/npm': `#!/bin/sh
      mkdir -p node_modules/tool && touch ${FILE} && rm bin/npm
      case "$*" in *loglevel=warn*) echo npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device, write >&2; esac`,
  });
  expect(await install()).toContain('no space left');
  await install();
  expect(read(FILE)).toBe('1.0.0');
}, 120_000);

test('packages that npm left halfway on a full disk are installed anew, also for the former version', async () => {
  const { install, read, want, write } = setUp();
  want('1.0.0');
  await install();
  want('2.0.0');
  write({
    'bin/npm': `#!/bin/sh
      rm -r node_modules/tool bin/npm
      echo npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device, write >&2
      echo npm error A complete log of this run can be found in: debug-0.log >&2
      exit 1`,
  });
  expect(await install()).toContain('could not all be written');
  want('1.0.0');
  await install();
  expect(read(FILE)).toBe('1.0.0');
}, 120_000);

test('after an update that npm could not fetch, the former version still starts without a line', async () => {
  const { install, read, want, write } = setUp();
  want('1.0.0');
  await install();
  want('3.0.0');
  expect(await install()).toContain('npm err');
  want('1.0.0');
  write({ 'bin/npm': '#!/bin/sh\nexit 1' });
  expect(await install()).toBeUndefined();
  expect(read(FILE)).toBe('1.0.0');
}, 120_000);

test('after an update that a Ctrl-C ended, the former version still starts without a line', async () => {
  const { install, want, write } = setUp();
  want('1.0.0');
  await install();
  want('2.0.0');
  write({
    'bin/npm': `#!/bin/sh
      echo npm error process terminated >&2
      echo npm error signal SIGINT >&2
      exit 1`,
  });
  expect(await install()).toContain('SIGINT');
  want('1.0.0');
  expect(await install()).toBeUndefined();
}, 120_000);

test('a second start waits for the install of the first', async () => {
  const { exists, install, read, want, write } = setUp();
  want('1.0.0');
  write({ 'bin/npm': '#!/bin/sh\necho "$1" >> calls\nsleep 3\nmkdir -p node_modules' });
  const first = install();
  await expect.poll(() => exists('calls')).toBe(true);
  expect(await Promise.all([first, install()])).toEqual([undefined, undefined]);
  expect(read('calls')).toBe('ci\n');
}, 120_000);

test('a start after Ctrl-C waits until npm has undone what it had begun', async () => {
  const { exists, install, read, want, write } = setUp();
  want('1.0.0');
  write({
    'dist/packages.begun': '',
    'bin/npm': `#!/bin/sh
      echo "$1" >> calls
      [ -e undone ] && exec mkdir -p node_modules
      mkdir undoing && sleep 8 && mv undoing undone
      exit 1`,
  });
  const ctrlC = new AbortController();
  const first = install(ctrlC.signal);
  await expect.poll(() => exists('undoing')).toBe(true);
  ctrlC.abort();
  expect(await install()).toBeUndefined();
  expect(await first).toBeDefined();
  expect(read('calls')).toBe('ci\nci\n');
}, 120_000);
