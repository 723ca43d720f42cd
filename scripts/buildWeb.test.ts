import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { copyCommands } from '../testing/copyCommands';
import { replaceBuild } from './buildWeb.mjs';

function setUp() {
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const served = path.join(folder, 'web');
  function build(name: string) {
    const fresh = path.join(folder, 'fresh');
    mkdirSync(path.join(fresh, 'assets'), { recursive: true });
    const files = [
      'index.html',
      `${name}.txt`,
      'assets/ring.wav',
      `assets/${name}.js`,
      `assets/${name}.js.br`,
    ];
    for (const file of files) writeFileSync(path.join(fresh, file), name);
    replaceBuild(served, fresh);
  }
  return { build, served };
}

test('the last builds leave their assets to the pages that are still open, and nothing else', () => {
  const { build, served } = setUp();
  const assets = () => readdirSync(path.join(served, 'assets'));
  const contentOf = (file: string) => readFileSync(path.join(served, file), 'utf8');

  for (const name of ['a', 'b', 'b', 'c', 'b']) build(name);
  expect(assets()).toEqual(['a.js', 'a.js.br', 'b.js', 'b.js.br', 'c.js', 'c.js.br', 'ring.wav']);
  expect(['index.html', 'assets/ring.wav', 'assets/a.js'].map(contentOf)).toEqual(['b', 'b', 'a']);
  expect(readdirSync(served)).toEqual(['.builds', 'assets', 'b.txt', 'index.html']);

  for (let later = 0; later < 9; later++) build(`later-${later}`);
  expect(assets()).toHaveLength(21);
  expect(assets()).toContain('b.js.br');
  expect(assets()).not.toContain('c.js');

  // As after a power cut.
  rmSync(path.join(served, 'assets'), { recursive: true });
  build('d');
  expect(assets()).toEqual(['d.js', 'd.js.br', 'ring.wav']);
});

test('a page is served whole at every moment while other builds take its place', async () => {
  const { build, served } = setUp();
  for (const name of ['a', 'b']) build(name);
  const load = `const { accessSync, readFileSync, writeSync } = require('node:fs');
    const served = process.argv[1];
    for (let turn = 0; ; turn++) {
      accessSync(served + '/assets/' + readFileSync(served + '/index.html', 'utf8') + '.js');
      if (turn === 0) writeSync(1, 'loaded');
    }`;
  const browser = spawn(process.execPath, ['-e', load, served]);
  await once(browser.stdout, 'data');
  for (let turn = 0; turn < 200; turn++) build(turn % 2 ? 'b' : 'a');
  browser.kill();
  expect(await once(browser, 'exit')).toEqual([null, 'SIGTERM']);
});

describe('building', () => {
  function setUpCommand() {
    const folder = copyCommands('buildWeb.mjs', 'sources.mjs');
    folder.write({
      'node_modules/.bin/vite': `#!/bin/sh
        for folder; do :; done
        mkdir -p "$folder/assets"
        echo whole | tee "$folder/index.html" > "$folder/assets/a.js"`,
      'testing/reactNativeWeb.mts': '',
    });
    return folder;
  }

  test('the app is built anew if a power cut soon after has left its files empty', async () => {
    const { call, callAndCutPower, read } = setUpCommand();
    await callAndCutPower('buildWeb', 'dist/web/assets/a.js');
    await call('buildWeb');
    expect(read('dist/web/assets/a.js')).toBe('whole\n');
  });

  test('what a killed build has left goes, but not the folder of one that still runs', async () => {
    const { call, exists, write } = setUpCommand();
    const { pid: killed } = spawnSync(process.execPath, ['-v']);
    const folders = [killed, process.pid].map((pid) => `dist/web-${pid}`);
    for (const folder of folders) write({ [`${folder}/index.html`]: '' });
    await call('buildWeb');
    expect(folders.map(exists)).toEqual([false, true]);
  });
});
