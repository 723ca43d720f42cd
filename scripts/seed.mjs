import { buildDatabase, installPackages } from './install.mjs';
import { fail } from './run.mjs';

await installPackages().then(buildDatabase).catch(fail);
await import('tsx');
await import('./seed/main.ts');
