import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { ServerOptions } from './createServer';

export interface Settings extends ServerOptions {
  port: number;
  host: string;
}

function readTls({ VINTO_TLS_CERT: cert, VINTO_TLS_KEY: key }: NodeJS.ProcessEnv) {
  if (!cert && !key) return undefined;
  if (!cert || !key) throw new Error('Set both VINTO_TLS_CERT and VINTO_TLS_KEY, or neither.');
  return { cert: readFileSync(cert), key: readFileSync(key) };
}

export function readSettings(env: NodeJS.ProcessEnv): Settings {
  const port = Number(env.PORT || 8080);
  if (!Number.isInteger(port) || port < 0 || port > 65535)
    throw new Error('PORT must be a number up to 65535.');
  return {
    port,
    host: env.HOST || '127.0.0.1',
    dataFolder: path.resolve(env.VINTO_DATA || 'data'),
    setupKey: env.VINTO_SETUP_KEY?.trim(),
    webFolder: path.join(__dirname, '..', 'dist', 'web'),
    tls: readTls(env),
  };
}
