import type { FastifyInstance } from 'fastify';
import type { WebSocket } from 'ws';
import { CALL_SOCKET_PATH } from '../../clients/protocol';
import { signedOut } from '../circle/ChatTokens';
import type { Context } from '../context';
import { DAY, repeatWhileOpen } from '../core/clock';
import { isAway, isGone } from './absence';
import { CallSocket, MAX_FRAME_BYTES } from './CallSocket';
import { Lines } from './Lines';
import { type Call, hasRungOut, memberOf, stopRings, unseat } from './rules';
import type { Service } from './service';
import { busyCalls, callsWhere, decline, hasMember, saveCall } from './store';

const WATCH_EVERY_MS = 1000;
const FORGET_EVERY_MS = 3_600_000;
const LISTED_FOR = 30 * DAY;

function followCircle(service: Service) {
  const { circle, db, lines } = service;
  circle.on('phoneSignedOut', (phoneId) => {
    db.afterCommit(() => lines.refusePhone(phoneId, signedOut().message));
    for (const call of busyCalls(service)) {
      unseat(call, (seat) => seat.phoneId === phoneId);
      saveCall(service, call);
    }
  });
  circle.on('memberBlocked', (userId, targetId) => {
    for (const call of busyCalls(service)) {
      const member = memberOf(call, userId);
      if (!member || call.creatorId !== targetId) continue;
      decline(service, call, member);
      saveCall(service, call);
    }
  });
  circle.on('memberRemoved', (userId) => {
    for (const call of callsWhere(service, hasMember('?'), userId)) {
      call.members = call.members.filter((member) => member.userId !== userId);
      saveCall(service, call);
    }
    db.run('DELETE FROM call_members WHERE user_id = ?', userId);
  });
}

/** Ends the rings that nobody answered, frees the seats of phones that stay away, and tells of those that fall silent. */
async function watchCalls(service: Service) {
  const { clock, db, lines } = service;
  const isDue = (call: Call) =>
    hasRungOut(call, clock.now()) ||
    call.seats.some(
      (seat) => isGone(lines, call, seat) || isAway(lines, call, seat) !== (seat.isAway ?? false),
    );
  const due = () => busyCalls(service).filter(isDue);
  if (due().length === 0) return;
  await db.write(() => {
    for (const call of due()) {
      if (hasRungOut(call, clock.now())) stopRings(call);
      unseat(call, (seat) => isGone(lines, call, seat));
      saveCall(service, call);
    }
  });
}

async function forgetOldCalls({ db, clock }: Service) {
  await db.write(() =>
    db.run('DELETE FROM calls WHERE created_at <= ? AND NOT is_busy', clock.agesUpTo() - LISTED_FOR),
  );
}

export async function serveCalls(app: FastifyInstance, context: Context) {
  const { clock, sockets } = context;
  const service: Service = { ...context, lines: new Lines(clock) };
  followCircle(service);
  // A ring from before a long pause must not greet the first phone that connects.
  await Promise.all([watchCalls(service), forgetOldCalls(service)]).catch(console.error);
  repeatWhileOpen(app, clock, WATCH_EVERY_MS, () => watchCalls(service));
  repeatWhileOpen(app, clock, FORGET_EVERY_MS, () => forgetOldCalls(service));
  const accept = (socket: WebSocket, admit: (userId: string) => void) =>
    new CallSocket(service, socket, admit);
  // An offer lists every codec again and again, and took a second over a narrow line.
  sockets.serve(CALL_SOCKET_PATH, MAX_FRAME_BYTES, accept, true);
}
