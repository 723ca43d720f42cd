import { mkdirSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import { ChatTokens } from './circle/ChatTokens';
import { Circle } from './circle/Circle';
import { serveCircle } from './circle/routes';
import { DEFAULT_TRY_LIMITS, type TryLimits } from './circle/tryLimits';
import type { Context } from './context';
import { type Clock, systemClock } from './core/clock';
import { Database } from './core/Database';
import { createHttp, serveWebApp, type Tls } from './core/http';
import { lockFolder } from './core/lockFolder';
import { keptKey } from './core/secrets';
import { Files } from './files/Files';
import { serveFiles } from './files/routes';
import { removedMessageIds } from './messaging/retention';
import { serveMessaging } from './messaging/serveMessaging';
import { type RelayOptions, startRelay } from './relay/startRelay';

export interface ServerOptions {
  /** Holds the database, the files and the keys; made when missing. */
  dataFolder: string;
  /** Without it a key is made at the first start and kept in the data folder. */
  setupKey?: string;
  /** The exported browser app. */
  webFolder?: string;
  tls?: Tls;
  /** Without one, only phones that reach each other can call. */
  relay?: RelayOptions;
  clock?: Clock;
  tryLimits?: TryLimits;
}

export interface Server {
  app: FastifyInstance;
  context: Context;
  /** Set only at the start that made the key. */
  newSetupKey?: string;
  /** Gives the port, which for 0 is a free one. */
  listen(port: number, host: string): Promise<number>;
  /** Lets open requests end, then closes the database. */
  close(): Promise<void>;
}

export const DATABASE_FILE = 'vinto.db';
export const SETUP_KEY_FILE = 'setup-key';

const CLOSING_GRACE_MS = 3000;

function openContext({ dataFolder, clock = systemClock }: ServerOptions): Omit<Context, 'relay'> {
  const db = new Database(path.join(dataFolder, DATABASE_FILE));
  const tokens = new ChatTokens(db, clock, keptKey(path.join(dataFolder, 'token-key'), 32).key);
  const files = new Files(db, clock, path.resolve(dataFolder));
  return { db, clock, files, dataFolder: path.resolve(dataFolder), circle: new Circle(db, clock), tokens };
}

export async function createServer(options: ServerOptions): Promise<Server> {
  mkdirSync(options.dataFolder, { recursive: true, mode: 0o700 });
  const unlock = lockFolder(options.dataFolder);
  const context = { ...openContext(options), relay: await startRelay(options.relay) };
  const setup = options.setupKey
    ? { key: options.setupKey, isNew: false }
    : keptKey(path.join(options.dataFolder, SETUP_KEY_FILE), 18);

  const app = await createHttp(options.tls);
  await serveCircle(app, context, {
    setupKey: setup.key,
    tryLimits: options.tryLimits ?? DEFAULT_TRY_LIMITS,
    hiddenIds: (personId) => removedMessageIds(context.db, personId),
  });
  await serveFiles(app, context);
  await serveMessaging(app, context);
  if (options.webFolder) await serveWebApp(app, options.webFolder);

  return {
    app,
    context,
    newSetupKey: setup.isNew ? setup.key : undefined,
    async listen(port, host) {
      await app.listen({ port, host });
      return (app.server.address() as AddressInfo).port;
    },
    async close() {
      // A connection that was busy when closing began would otherwise be kept alive for its next request.
      const sweep = setInterval(() => app.server.closeIdleConnections(), 20);
      const cut = setTimeout(() => app.server.closeAllConnections(), CLOSING_GRACE_MS);
      await app.close();
      clearInterval(sweep);
      clearTimeout(cut);
      await context.relay.close();
      context.db.close();
      unlock();
    },
  };
}
