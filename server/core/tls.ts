/*
 * Loads a certificate and its key, then looks once a minute and gives the running server a changed
 * pair for new connections, without a restart.
 */
import { readFileSync } from 'node:fs';
import type { Server } from 'node:tls';
import type { FastifyInstance } from 'fastify';
import { type Clock, repeatWhileOpen } from './clock';

export interface Tls {
  certFile: string;
  keyFile: string;
}

const RENEW_EVERY_MS = 60_000;

export const readTls = ({ certFile, keyFile }: Tls) => ({
  cert: readFileSync(certFile, 'utf8'),
  key: readFileSync(keyFile, 'utf8'),
});

/** A pair that is only half renewed is refused, and the old one is served until the next look. */
export function followRenewals(app: FastifyInstance, clock: Clock, tls: Tls) {
  let served = readTls(tls);
  repeatWhileOpen(app, clock, RENEW_EVERY_MS, async () => {
    try {
      const found = readTls(tls);
      if (found.cert === served.cert) return;
      if (!found.cert || !found.key) throw new Error('A file is empty.');
      (app.server as unknown as Server).setSecureContext(found);
      // Set only after the server took the pair, since setSecureContext throws on a mismatch:
      // otherwise the next look would find nothing new.
      served = found;
    } catch (error) {
      console.warn(`The renewed certificate cannot be used yet: ${(error as Error).message}`);
    }
  });
}
