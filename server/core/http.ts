import type { IncomingMessage, ServerResponse } from 'node:http';
import path from 'node:path';
import cors from '@fastify/cors';
import serveStatic from '@fastify/static';
import Fastify, { type FastifyInstance } from 'fastify';
import helmet from 'helmet';
import { answerInOrder } from './answerInOrder';
import { answerError, NOT_FOUND, Refused } from './errors';
import { readTls, type Tls } from './tls';

export const MAX_BODY_BYTES = 128 * 1024;
// A phone that loses its network in the middle of an upload never says so.
const SILENCE_LIMIT_MS = 120_000;

// The largest upload over the weakest line.
const REQUEST_LIMIT_MS = 3 * 3600_000;
const SLOWEST_PACE = { bytes: 32 * 1024, ms: 60_000 };

const CONTENT_POLICY = {
  defaultSrc: ["'self'"],
  scriptSrc: ["'self'"],
  // The toolkit writes its styles into the page.
  styleSrc: ["'self'", "'unsafe-inline'"],
  // An attachment may name a picture of another site.
  imgSrc: ["'self'", 'blob:', 'data:', 'https:'],
  mediaSrc: ["'self'", 'blob:', 'data:'],
  // Picked files are read by fetching their address.
  connectSrc: ["'self'", 'blob:', 'data:'],
  fontSrc: ["'self'", 'data:'],
  objectSrc: ["'none'"],
  baseUri: ["'none'"],
  formAction: ["'self'"],
  frameAncestors: ["'none'"],
};

/** Also after the answer, since the rest of a refused body is still read. */
function cutWhenDripped(request: IncomingMessage) {
  const { socket } = request;
  let before = socket.bytesRead;
  const timer = setInterval(() => {
    if (!request.complete && socket.bytesRead - before < SLOWEST_PACE.bytes) socket.destroy();
    if (request.complete || socket.destroyed) clearInterval(timer);
    before = socket.bytesRead;
  }, SLOWEST_PACE.ms).unref();
  request.once('close', () => clearInterval(timer));
}

/** Of every answer. To put them together anew each time took a tenth of a message's way through the server. */
function commonHeaders(isSecure: boolean) {
  const headers: Record<string, string> = {
    'cache-control': 'no-store',
    // Any origin may ask: a request proves itself by its bearer, never by a cookie.
    'access-control-allow-origin': '*',
    'access-control-expose-headers': 'etag',
  };
  const response = {
    setHeader: (name: string, value: string) => {
      headers[name.toLowerCase()] = value;
    },
    removeHeader: () => {},
  };
  const addHeaders = helmet({
    contentSecurityPolicy: { useDefaults: false, directives: CONTENT_POLICY },
    // Over plain HTTP, as on a home network, browsers only complain about these.
    strictTransportSecurity: isSecure && { includeSubDomains: false },
    crossOriginOpenerPolicy: isSecure,
    originAgentCluster: isSecure,
  });
  addHeaders({} as IncomingMessage, response as unknown as ServerResponse, (error) => {
    if (error) throw error;
  });
  return headers;
}

/** The HTTP server with what holds for every route: headers, limits and the form of a refusal. */
export async function createHttp(tls?: Tls): Promise<FastifyInstance> {
  const inOrder = answerInOrder();
  const app = Fastify({
    https: tls ? readTls(tls) : null,
    bodyLimit: MAX_BODY_BYTES,
    connectionTimeout: SILENCE_LIMIT_MS,
    requestTimeout: REQUEST_LIMIT_MS,
    // Such as an address that cannot be read. No hook hears of it.
    frameworkErrors: (error, request, reply) =>
      inOrder(request, reply, () => answerError(error, request, reply)),
    return503OnClosing: false,
  }) as FastifyInstance;
  app.server.on('request', cutWhenDripped);
  // Else Node refuses what it does not know by itself, and out of order.
  app.server.on('checkExpectation', (...request) => app.server.emit('request', ...request));
  app.setErrorHandler(answerError);
  app.setNotFoundHandler(() => {
    throw new Refused(404, NOT_FOUND);
  });
  app.addHook('onRequest', inOrder);
  const headers = commonHeaders(Boolean(tls));
  app.addHook('onRequest', (_request, reply, done) => {
    reply.headers(headers);
    done();
  });
  // In a scope of its own it answers what browsers ask beforehand, and looks at no other request.
  await app.register((scope) => scope.register(cors, { maxAge: 7200, strictPreflight: false }));
  return app;
}

/** The folder may be filled after the start. */
export async function serveWebApp(app: FastifyInstance, folder: string) {
  const root = path.resolve(folder);
  await app.register(async (scope) => {
    await scope.register(serveStatic, { root, preCompressed: true, cacheControl: false, dotfiles: 'ignore' });
    scope.addHook('onSend', async (request, reply) => {
      if (reply.statusCode >= 400) return;
      const namedByContent = request.url.startsWith('/assets/');
      reply.header('cache-control', namedByContent ? 'public, max-age=31536000, immutable' : 'no-cache');
    });
  });
}
