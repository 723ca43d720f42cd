import { mkdirSync } from 'node:fs';
import type { AddressInfo } from 'node:net';
import path from 'node:path';
import type { FastifyInstance } from 'fastify';
import { Rings } from './calls/Rings';
import { serveCalls } from './calls/serveCalls';
import { ChatTokens } from './circle/ChatTokens';
import { Circle } from './circle/Circle';
import { serveCircle } from './circle/routes';
import { takeUpSetupKey } from './circle/setupKey';
import { DEFAULT_TRY_LIMITS, type TryLimits } from './circle/tryLimits';
import type { Context } from './context';
import { addressesBehind } from './core/addresses';
import { ClockWatch } from './core/ClockWatch';
import { type Clock, systemClock } from './core/clock';
import { Database } from './core/Database';
import { Disk } from './core/Disk';
import { DATABASE_FILE, refuseLostDatabase, SETUP_KEY_FILE, TOKEN_KEY_FILE } from './core/dataFolder';
import { createHttp, serveWebApp } from './core/http';
import { lockFolder } from './core/lockFolder';
import { Shares } from './core/Shares';
import { Sockets } from './core/Sockets';
import { keptKey } from './core/secrets';
import { followRenewals, type Tls } from './core/tls';
import { Files } from './files/Files';
import { serveFiles } from './files/routes';
import { AIAnswers } from './messaging/AIAnswers';
import { removedMessageIds } from './messaging/retention';
import { serveMessaging } from './messaging/serveMessaging';
import { Push, type PushOptions } from './push/Push';
import { servePush } from './push/servePush';
import { type RelayOptions, startRelay } from './relay/startRelay';

export interface ServerOptions {
  /** Holds the database, the files and the keys; made when missing. */
  dataFolder: string;
  /** Without it a key is made at the first start and kept in the data folder. */
  setupKey?: string;
  /** The built browser app. */
  webFolder?: string;
  tls?: Tls;
  /** Addresses or ranges of the proxies whose word is taken for where a request comes from. */
  trustedProxies?: string[];
  /** Without one, only phones that reach each other can call. */
  relay?: RelayOptions;
  push?: PushOptions;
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

const CLOSING_GRACE_MS = 3000;

async function openContext(app: FastifyInstance, options: ServerOptions): Promise<Context> {
  const dataFolder = path.resolve(options.dataFolder);
  const addressOf = addressesBehind(options.trustedProxies);
  // First, since a full disk may have no room even to open the database.
  const disk = new Disk(dataFolder);
  refuseLostDatabase(dataFolder);
  const db = new Database(path.join(dataFolder, DATABASE_FILE));
  const clock = new ClockWatch(db, options.clock ?? systemClock);
  const circle = new Circle(db, clock);
  return {
    db,
    clock,
    dataFolder,
    disk,
    shares: new Shares(),
    circle,
    tokens: new ChatTokens(db, clock, circle, keptKey(path.join(dataFolder, TOKEN_KEY_FILE), 32).key),
    files: new Files(db, clock, disk, dataFolder),
    push: new Push(db, clock, dataFolder, options.push),
    relay: await startRelay(options.relay),
    rings: new Rings(),
    aiAnswers: new AIAnswers(),
    // A client takes a refusal as final, but tries a dropped socket again.
    sockets: new Sockets(app, addressOf, () => circle.hasAdmin),
    addressOf,
  };
}

/** SQLite does not say which file it means. */
function nameFolder(error: NodeJS.ErrnoException, folder: string) {
  if (!/^SQLITE_(CANTOPEN|READONLY)/.test(error.code ?? '')) return error;
  return new Error(`Vinto cannot write in ${folder}. Start it as the user who owns all that is there.`);
}

export async function createServer(options: ServerOptions): Promise<Server> {
  const { dataFolder } = options;
  mkdirSync(dataFolder, { recursive: true, mode: 0o700 });
  let unlock: (() => void) | undefined;
  try {
    unlock = lockFolder(dataFolder);
    return await startServer(options, unlock);
  } catch (error) {
    unlock?.();
    throw nameFolder(error as NodeJS.ErrnoException, dataFolder);
  }
}

async function startServer(options: ServerOptions, unlock: () => void): Promise<Server> {
  const app = await createHttp(options.tls);
  const context = await openContext(app, options);
  context.shares.beginRequests(
    app,
    (request) => context.tokens.userOf(request) ?? context.addressOf(request.raw),
  );
  const setup = options.setupKey
    ? { key: options.setupKey, isNew: false }
    : keptKey(path.join(options.dataFolder, SETUP_KEY_FILE), 18);
  await takeUpSetupKey(context, setup.key);

  if (options.tls) followRenewals(app, context.clock, options.tls);
  await serveCircle(app, context, {
    setupKey: setup.key,
    tryLimits: options.tryLimits ?? DEFAULT_TRY_LIMITS,
    hiddenIds: (personId) => removedMessageIds(context, personId),
  });
  await serveFiles(app, context);
  servePush(app, await serveMessaging(app, context));
  await serveCalls(app, context);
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
