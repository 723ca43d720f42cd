import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { z } from 'zod';
import {
  API_PATH,
  type CircleAnswerOf,
  type CircleOperationName,
  type CircleRequestOf,
  type Whole,
} from '../../clients/protocol';
import type { Context } from '../context';
import { repeatWhileOpen } from '../core/clock';
import { parse, Refused } from '../core/errors';
import type { Takes } from '../core/request';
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
const ARRIVED = z.object({ arrived: z.array(z.string().max(100)).max(100) });
const PERSON = z.object({ id: z.string().max(100) });

/** It reads its request itself, after it has looked at the sender. Without a schema it takes nothing. */
interface Route<Request, Answer> extends Partial<Takes<Request>> {
  answer(request: FastifyRequest, reply: FastifyReply): Promise<Answer | FastifyReply>;
}

type Routes = { [Name in CircleOperationName]: Route<CircleRequestOf<Name>, Whole<CircleAnswerOf<Name>>> };

function sessionOf({ circle }: Context, request: FastifyRequest) {
  const secret = bearerOf(request);
  const session = circle.findSession(secret);
  if (session) return session;
  circle.requireSetUp();
  throw signedOut(circle.wasRemoved(secret));
}

function requireMember(context: Context, request: FastifyRequest) {
  const { person } = sessionOf(context, request);
  if (person.status !== 'member') throw new Refused(403, 'You have not been let in.');
  return person;
}

function requireAdmin(context: Context, request: FastifyRequest) {
  if (!sessionOf(context, request).person.admin) throw new Refused(403, 'Only the admin can do that.');
}

function admissions({ db, circle, clock, addressOf }: Context, { setupKey, tryLimits }: CircleOptions) {
  function admission<Request>(
    schema: z.ZodType<Request>,
    signIn: (request: Request, address: string) => string,
  ): Route<Request, { session: string }> {
    const tries = new TryCounter(clock, tryLimits.tries);
    const answer = async ({ body, raw }: FastifyRequest) => {
      const address = addressOf(raw);
      return db.write(() => {
        tries.check(address);
        try {
          return { session: signIn(parse(schema, body), address) };
        } catch (error) {
          tries.count(address);
          throw error;
        }
      });
    };
    return { schema, answer };
  }

  return {
    join: admission(JOIN, ({ name, device }, address) =>
      circle.join(name, device, { address, limit: tryLimits.waiting }),
    ),
    setup: admission(SETUP, ({ key, name, device }) => {
      if (!sameSecret(key, setupKey)) throw new Refused(403, 'That setup key is wrong.');
      return circle.signInAdmin(name, device);
    }),
    recover: admission(RECOVER, ({ code, device }) => circle.recover(code, device)),
  };
}

function ownRoutes(context: Context, { hiddenIds }: CircleOptions) {
  const { db, circle, push, tokens } = context;
  return {
    me: {
      async answer(request) {
        const { phoneId, person } = sessionOf(context, request);
        const isMember = person.status === 'member';
        return {
          ...person,
          chatToken: isMember ? await tokens.issue({ userId: person.id, phoneId }) : undefined,
        };
      },
    },
    config: {
      async answer(request) {
        requireMember(context, request);
        return { dravelKey: tokens.serviceKey, pushKey: push.publicKey };
      },
    },
    hidden: {
      async answer(request, reply) {
        const ids = hiddenIds(requireMember(context, request).id);
        const tag = hashOf(ids.join());
        reply.header('etag', `"${tag}"`);
        // A proxy that compresses adds to the tag.
        return request.headers['if-none-match']?.includes(tag) ? reply.status(304).send() : { ids };
      },
    },
    pushes: {
      schema: ARRIVED,
      async answer(request) {
        const { phoneId, person } = sessionOf(context, request);
        const { arrived } = parse(ARRIVED, request.body);
        return db.write(
          () => ({ notices: push.confirm({ phoneId, userId: person.id }, arrived) }),
          person.id,
        );
      },
    },
    signout: {
      schema: z.object(),
      async answer(request) {
        const session = sessionOf(context, request);
        await db.write(() => circle.signOut(session));
        return {};
      },
    },
  } satisfies Partial<Routes>;
}

function adminRoutes(context: Context) {
  const { db, circle } = context;
  const deciding = <Answer>(
    decide: (id: string) => Answer,
  ): Route<z.infer<typeof PERSON>, Answer & object> => ({
    schema: PERSON,
    async answer(request) {
      requireAdmin(context, request);
      const { id } = parse(PERSON, request.body);
      return ((await db.write(() => decide(id))) ?? {}) as Answer & object;
    },
  });
  return {
    people: {
      async answer(request) {
        requireAdmin(context, request);
        return { people: circle.people() };
      },
    },
    accept: deciding((id) => circle.accept(id)),
    decline: deciding((id) => circle.decline(id)),
    remove: deciding((id) => circle.remove(id)),
    code: deciding((id) => ({ code: circle.makeCode(id) })),
  } satisfies Partial<Routes>;
}

export async function serveCircle(app: FastifyInstance, context: Context, options: CircleOptions) {
  const { db, circle, clock } = context;
  repeatWhileOpen(app, clock, SWEEP_EVERY_MS, () =>
    db.write(() => circle.forgetOldRequests(clock.agesUpTo())),
  );
  const routes: Routes = {
    ...admissions(context, options),
    ...ownRoutes(context, options),
    ...adminRoutes(context),
  };
  for (const [name, { schema, answer }] of Object.entries(routes))
    app.route({ url: `${API_PATH}/${name}`, method: schema ? 'POST' : 'GET', handler: answer });
}
