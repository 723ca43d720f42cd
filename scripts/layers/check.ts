import { readdirSync, readFileSync } from 'node:fs';
import { findFault, importsOf } from './rules';

const FOLDERS = ['app', 'chat', 'clients', 'platform', 'server', 'workbench'];

const faults = readdirSync('.')
  .filter((folder) => FOLDERS.includes(folder))
  .flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' }).map(
      (file) => `${folder}/${file.replaceAll('\\', '/')}`,
    ),
  )
  .filter((file) => /\.tsx?$/.test(file))
  .flatMap((file) => importsOf(file, readFileSync(file, 'utf8')))
  .flatMap((found) => {
    const fault = findFault(found);
    return fault ? [`${found.file} imports '${found.specifier}': ${fault}`] : [];
  });

for (const fault of faults) console.error(fault);
process.exitCode = faults.length > 0 ? 1 : 0;
