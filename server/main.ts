import { isIPv6 } from 'node:net';
import path from 'node:path';
import { SETUP_KEY_FILE } from './core/dataFolder';
import { createServer } from './createServer';
import { readSettings } from './settings';

async function main() {
  // What the family wrote is for the server's own account only.
  process.umask(0o077);
  const settings = readSettings(process.env);
  const server = await createServer(settings);
  // Before listening, which may fail: no later start prints it.
  if (server.newSetupKey) {
    console.log(`Setup key: ${server.newSetupKey}`);
    console.log(`It signs in the admin, and is kept in ${path.join(settings.dataFolder, SETUP_KEY_FILE)}`);
  }
  const port = await server.listen(settings.port, settings.host);

  // Not `once`: a terminal's Ctrl-C arrives a second time when a parent process hands it on.
  new Promise((stop) => process.on('SIGINT', stop).on('SIGTERM', stop))
    .then(() => server.close())
    .then(() => process.exit(0), fail);
  if (server.context.relay.advice) console.log(server.context.relay.advice);
  const host = isIPv6(settings.host) ? `[${settings.host}]` : settings.host;
  console.log(`Vinto is running at ${settings.tls ? 'https' : 'http'}://${host}:${port}`);
}

function fail(error: NodeJS.ErrnoException) {
  const taken = error.code === 'EADDRINUSE';
  console.error(taken ? 'That port is in use. Stop what runs there, or set PORT to another.' : error.message);
  process.exit(1);
}

main().catch(fail);
