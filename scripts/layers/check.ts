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

// The app's bundler takes any ".ts" before a ".web.tsx". That of the tests doesn't, so they would not notice.
const twinFaults = files
  .filter((file) => file.endsWith('.web.tsx') && files.includes(file.replace(/web\.tsx$/, 'ts')))
  .map((file) => `${file} would never reach the browser: its twin must end in ".tsx" too.`);

const faults = [...importFaults, ...twinFaults];
for (const fault of faults) console.error(fault);
process.exitCode = faults.length > 0 ? 1 : 0;
