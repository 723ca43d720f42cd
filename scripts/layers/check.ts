import { readdirSync, readFileSync } from 'node:fs';
import { findFault, importsOf } from './rules';

const FOLDERS = ['app', 'call', 'chat', 'clients', 'common', 'platform', 'server', 'workbench'];

const files = readdirSync('.')
  .filter((folder) => FOLDERS.includes(folder))
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(
      (file) => `${folder}/${file.replaceAll('\\', '/')}`,
    ),
  )
  .filter((file) => /\.tsx?$/.test(file));

const importFaults = files
  .flatMap((file) => importsOf(file, readFileSync(file, 'utf8')))
  .flatMap((found) => {
    const fault = findFault(found);
    return fault ? [`${found.file} imports '${found.specifier}': ${fault}`] : [];
  });

const nameFaults = files
  .filter((file) => files.includes(`${file}x`))
  .map((file) => `${file}x needs another name: the type check passes over it in favour of ${file}`);

const faults = [...importFaults, ...nameFaults];
for (const fault of faults) console.error(fault);
process.exitCode = faults.length > 0 ? 1 : 0;
