import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { findMissing, findUntold, pathsOf } from './rules';

const CODE = /\.(?:tsx?|m?[jt]s|json|html|sh)$/;

const read = (file: string) => readFileSync(file, 'utf8');
const files = execFileSync('git', ['ls-files'], { encoding: 'utf8' }).trim().split('\n');
const sources = {
  paths: [...new Set(files.flatMap(pathsOf))],
  code: files
    .filter((file) => CODE.test(file))
    .map(read)
    .join('\n'),
  commands: Object.keys(JSON.parse(read('package.json')).scripts),
};

const missing = files
  .filter((file) => file.endsWith('.md'))
  .flatMap((file) =>
    findMissing(file, read(file), sources).map((name) => `${file} names ${name}, which is nowhere.`),
  );
const untold = findUntold(read('server/settings.ts'), read('README.md'));
const faults = [...missing, ...untold.map((name) => `README.md does not tell what ${name} sets.`)];
for (const fault of faults) console.error(fault);
process.exitCode = faults.length > 0 ? 1 : 0;
