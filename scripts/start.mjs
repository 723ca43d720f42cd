import { buildWeb } from './buildWeb.mjs';
import { buildDatabase, installPackages } from './install.mjs';
import { fail } from './run.mjs';

await installPackages().catch(fail);
await Promise.all([buildDatabase(), buildWeb()]).catch(fail);

// The server runs in this very process, so that a signal reaches it without a go-between.
await import('tsx');
await import('../server/main.ts');
