/*
 * Puts the messaging service together on a Fastify app and opens it to clients. The service object
 * is built first, since the event handlers, the sweep, the sockets and the operations all take it.
 * Stored state is then brought up to date after a restart: a new epoch, nobody online, one sweep.
 * Sockets and routes come last, so that no request meets the state the former run left behind.
 */
import type { FastifyInstance } from 'fastify';
import { OPERATIONS_PATH, SOCKET_PATH } from '../../clients/protocol';
import { signedOut } from '../circle/ChatTokens';
import type { Context } from '../context';
import { repeatWhileOpen } from '../core/clock';
import { parse } from '../core/errors';
import { directChatsOf, memberIds, membershipsOf } from './channels/records';
import { publishChannel } from './channels/store';
import { Journal } from './Journal';
import { Hub } from './live/Hub';
import { ClientSocket, MAX_FRAME_BYTES } from './live/socket';
import type { Operation } from './operation';
import { OPERATIONS } from './operations';
import { startCountdowns } from './reads/countdown';
import { restamp } from './restamp';
import { createSweep, SWEEP_EVERY_MS } from './retention';
import { MessageIndex } from './search/MessageIndex';
import type { Service } from './service';
import { deactivateUser, resetPresence, syncUser } from './users/store';

function followCircle(service: Service) {
  const { circle, db, hub } = service;
  circle.on('memberChanged', (userId) => syncUser(service, userId));
  circle.on('memberRemoved', (userId) => {
    deactivateUser(service, userId);
    for (const { cid } of membershipsOf(service, userId)) startCountdowns(service, cid);
    for (const cid of directChatsOf(service, userId)) publishChannel(service, cid);
  });
  // Waits for the commit, so that the hub does not cut off a phone for a sign-out that is not
  // stored yet.
  circle.on('phoneSignedOut', (phoneId) =>
    db.afterCommit(() => hub.refusePhone(phoneId, signedOut().message)),
  );
}

export async function serveMessaging(app: FastifyInstance, context: Context): Promise<Service> {
  const { db, clock, tokens, sockets, shares } = context;
  const hub = new Hub();
  const index = new MessageIndex(db);
  index.load(
    db.each(
      'SELECT cid, position, deleted_at, body FROM messages WHERE deleted_at IS NULL ORDER BY position',
    ),
  );
  const service: Service = { ...context, hub, index, journal: new Journal(db, clock, hub) };
  followCircle(service);
  context.aiAnswers.on('changed', (signal) =>
    hub.signal(memberIds(service, signal.cid), { type: 'ai', signal }),
  );
  // The epoch begins first, because resetPresence takes its sequence number from the same journal.
  await db.write(() => {
    service.journal.beginEpoch();
    resetPresence(service);
  });

  const sweep = createSweep(service);
  // A failure here is logged and the start goes on; the repeated sweep below gets another chance.
  await sweep().catch(console.error);
  repeatWhileOpen(app, clock, SWEEP_EVERY_MS, sweep);
  repeatWhileOpen(app, clock, SWEEP_EVERY_MS, () => clock.followBack((shifts) => restamp(service, shifts)));

  sockets.serve(SOCKET_PATH, MAX_FRAME_BYTES, (socket, admit) => new ClientSocket(service, socket, admit));
  for (const [name, operation] of Object.entries<Operation<unknown, unknown>>(OPERATIONS)) {
    app.post(`${OPERATIONS_PATH}/${name}`, async (request, reply) => {
      // Knowing the caller comes before parsing, so an unauthenticated request fails before its
      // body is looked at.
      const caller = await tokens.authenticate(request);
      const answer = await operation.run(service, parse(operation.schema, request.body), caller);
      return shares.answer(reply, caller.userId, answer);
    });
  }
  return service;
}
