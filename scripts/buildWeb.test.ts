import { mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { replaceBuild } from './buildWeb.mjs';

test('the last builds leave their assets to the pages that are still open, and nothing else', () => {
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
