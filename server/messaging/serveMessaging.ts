import type { FastifyInstance } from 'fastify';
import { OPERATIONS_PATH, SOCKET_PATH } from '../../clients/protocol';
import { signedOut } from '../circle/ChatTokens';
import type { Context } from '../context';
import { parse } from '../core/errors';
import { membershipsOf } from './channels/records';
import { Journal } from './Journal';
import { Hub } from './live/Hub';
import { ClientSocket, MAX_FRAME_BYTES } from './live/socket';
import type { Operation } from './operation';
import { OPERATIONS } from './operations';
import { startCountdowns } from './reads/countdown';
import { SWEEP_EVERY_MS, sweep } from './retention';
import type { Service } from './service';
import { deactivateUser, resetPresence, syncUser } from './users/store';

function followCircle(service: Service) {
  const { circle, db, hub } = service;
  circle.on('memberChanged', (userId) => syncUser(service, userId));
  circle.on('memberRemoved', (userId) => {
    deactivateUser(service, userId);
    for (const { cid } of membershipsOf(service, userId)) startCountdowns(service, cid);
  });
  circle.on('sessionEnded', (sessionId) =>
    db.afterCommit(() => hub.refuseSession(sessionId, signedOut().message)),
  );
}

export async function serveMessaging(app: FastifyInstance, context: Context) {
  const { db, clock, tokens, sockets } = context;
  const hub = new Hub();
  const service: Service = { ...context, hub, journal: new Journal(db, clock, hub) };
  followCircle(service);
  await db.write(() => resetPresence(service));

  let sweeping = sweep(service);
  await sweeping;
  const stopSweeping = clock.every(SWEEP_EVERY_MS, () => {
    sweeping = sweep(service);
    return sweeping;
  });
  app.addHook('onClose', async () => {
    stopSweeping();
    await Promise.allSettled([sweeping]);
  });

  sockets.serve(SOCKET_PATH, MAX_FRAME_BYTES, (socket, admit) => new ClientSocket(service, socket, admit));
  for (const [name, operation] of Object.entries<Operation<unknown, unknown>>(OPERATIONS)) {
    app.post(`${OPERATIONS_PATH}/${name}`, async (request) => {
      const caller = await tokens.authenticate(request);
      return operation.run(service, parse(operation.schema, request.body), caller);
    });
  }
}
