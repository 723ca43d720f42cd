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

for (const fault of importFaults) console.error(fault);
process.exitCode = importFaults.length > 0 ? 1 : 0;
