import type { FastifyInstance, FastifyRequest } from 'fastify';
import { z } from 'zod';
import { API_PATH, type MeRecord } from '../../clients/protocol';
import type { Context } from '../context';
import { repeatWhileOpen } from '../core/clock';
import { parse, Refused } from '../core/errors';
import { hashOf, sameSecret } from '../core/secrets';
import { bearerOf, signedOut } from './ChatTokens';
import { TryCounter, type TryLimits } from './tryLimits';

export interface CircleOptions {
  setupKey: string;
  tryLimits: TryLimits;
  hiddenIds(personId: string): string[];
}

const SWEEP_EVERY_MS = 3600_000;

const name = z
  .string('Type your name.')
  .trim()
  .min(1, 'Type your name.')
  .max(40, 'A name can have at most 40 characters.')
  .regex(/^[^\p{Cc}\u202a-\u202e\u2066-\u2069]*$/u, 'That name has characters that cannot be shown.');
const device = z.string().max(200).default('');
const secret = z.string().max(1000);

const JOIN = z.object({ name, device });
const SETUP = z.object({ key: secret, name, device });
const RECOVER = z.object({ code: secret, device });
const PERSON = z.object({ id: z.string().max(100) });

function admissionRoutes(api: FastifyInstance, context: Context, options: CircleOptions) {
  const { db, circle, clock, addressOf } = context;

  function admission(path: string, signIn: (body: unknown, address: string) => string) {
    const tries = new TryCounter(clock, options.tryLimits.tries);
    api.post(path, ({ body, raw }) => {
      const address = addressOf(raw);
      return db.write(() => {
        tries.check(address);
        try {
          return { session: signIn(body, address) };
        } catch (error) {
          tries.count(address);
          throw error;
        }
      });
    });
  }

  admission('/join', (body, address) => {
    const { name, device } = parse(JOIN, body);
    return circle.join(name, device, { address, limit: options.tryLimits.waiting });
  });
  admission('/setup', (body) => {
    const { key, name, device } = parse(SETUP, body);
    if (!sameSecret(key, options.setupKey)) throw new Refused(403, 'That setup key is wrong.');
    return circle.signInAdmin(name, device);
  });
  admission('/recover', (body) => {
    const { code, device } = parse(RECOVER, body);
    return circle.recover(code, device);
  });
}

function sessionRoutes(api: FastifyInstance, { db, circle, push, tokens }: Context, options: CircleOptions) {
  function sessionOf(request: FastifyRequest) {
    const session = circle.findSession(bearerOf(request));
    if (session) return session;
    circle.requireSetUp();
    throw signedOut();
  }
  function requireMember(request: FastifyRequest) {
    const { person } = sessionOf(request);
    if (person.status !== 'member') throw new Refused(403, 'You have not been let in.');
    return person;
  }
  function requireAdmin(request: FastifyRequest) {
    if (!sessionOf(request).person.admin) throw new Refused(403, 'Only the admin can do that.');
  }
  function decide<Result>(request: FastifyRequest, decision: (id: string) => Result) {
    requireAdmin(request);
    const { id } = parse(PERSON, request.body);
    return db.write(() => decision(id));
  }

  api.get('/me', async (request): Promise<MeRecord> => {
    const { phoneId, person } = sessionOf(request);
    if (person.status !== 'member') return person;
    return { ...person, chatToken: await tokens.issue({ userId: person.id, phoneId }) };
  });
  api.get('/config', async (request) => {
    requireMember(request);
    return { dravelKey: tokens.serviceKey, pushKey: push.publicKey };
  });
  api.get('/hidden', async (request, reply) => {
    const ids = options.hiddenIds(requireMember(request).id);
    const tag = hashOf(ids.join());
    reply.header('etag', `"${tag}"`);
    // A proxy that compresses adds to the tag.
    return request.headers['if-none-match']?.includes(tag) ? reply.status(304).send() : { ids };
  });
  api.get('/people', async (request) => {
    requireAdmin(request);
    return { people: circle.people() };
  });
  for (const verb of ['accept', 'decline', 'remove'] as const) {
    api.post(`/${verb}`, async (request) => {
      await decide(request, (id) => circle[verb](id));
      return {};
    });
  }
  api.post('/code', async (request) => ({ code: await decide(request, (id) => circle.makeCode(id)) }));
  api.post('/signout', async (request) => {
    const session = sessionOf(request);
    await db.write(() => circle.signOut(session));
    return {};
  });
}

export async function serveCircle(app: FastifyInstance, context: Context, options: CircleOptions) {
  const { db, circle, clock, clockWatch } = context;
  repeatWhileOpen(app, clock, SWEEP_EVERY_MS, () =>
    db.write(() => circle.forgetOldRequests(clockWatch.agesUpTo())),
  );
  await app.register(
    async (api) => {
      admissionRoutes(api, context, options);
      sessionRoutes(api, context, options);
    },
    { prefix: API_PATH },
  );
}
