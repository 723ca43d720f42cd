import type { FastifyInstance } from 'fastify';
import { nsToMs, RING_MS } from '../../clients/protocol';
import type { Ring } from '../calls/Rings';
import { memberOf } from '../calls/rules';
import { findCall, toRecord } from '../calls/store';
import type { Caller } from '../circle/ChatTokens';
import { repeatWhileOpen } from '../core/clock';
import { lastUnread } from '../messaging/reads/records';
import type { Service } from '../messaging/service';
import type { Letter } from './Push';
import { writeMessage } from './pushMessage';
import { wordRing } from './wording';

const RETRY_EVERY_MS = 1000;

const keyOf = ({ userId, call }: Ring) => `${userId} ${call.cid}`;

/** Of the ring as it is now: what comes late must not ring for a call that is over. */
function writeRing(service: Service, cid: string, { userId }: Caller): Letter | undefined {
  const call = findCall(service, cid);
  if (!call) return undefined;
  const state = memberOf(call, userId)?.ring ?? 'missed';
  const at = Math.round(nsToMs(call.createdAt));
  const letter = { ...wordRing(toRecord(service, call), state), at };
  if (state !== 'ringing') return letter;
  const keepSeconds = Math.floor((at + RING_MS - nsToMs(service.clock.now())) / 1000);
  return keepSeconds > 0 ? { ...letter, keepSeconds } : undefined;
}

function pushRings({ hub, push, rings }: Service) {
  /** For each ring that goes on, the phones that were told of it. */
  const told = new Map<string, Set<string>>();
  const devicesOf = ({ userId }: Ring) => push.devicesWhere('person_id = ?', userId);

  rings.on('started', (ring) => {
    const phones = new Set<string>();
    told.set(keyOf(ring), phones);
    devicesOf(ring).forEach(async (device) => {
      if ((await hub.isShowing(device)) || !told.has(keyOf(ring))) return;
      phones.add(device.phoneId);
      push.send(device, { cid: ring.call.cid });
    });
  });

  rings.on('stopped', (ring) => {
    const phones = told.get(keyOf(ring));
    told.delete(keyOf(ring));
    // After a restart it is not known which of them ring.
    const isForAll = ring.outcome === 'missed' || !phones;
    devicesOf(ring).forEach(async (device) => {
      if (phones?.has(device.phoneId) || (isForAll && !(await hub.isShowing(device))))
        push.send(device, { cid: ring.call.cid });
    });
  });
}

/** Before the call service starts, which ends the rings that ran out while the server was down. */
export function servePush(app: FastifyInstance, service: Service) {
  const { clock, push } = service;
  push.write = ({ cid, messageId, count = 1 }, reader) => {
    const letter = messageId ? writeMessage(service, messageId, reader) : writeRing(service, cid, reader);
    // When the last message was deleted, those before it may still be unread.
    const other = !letter && count > 1 && lastUnread(service, { cid }, reader.userId);
    return other ? writeMessage(service, other.id, reader) : letter;
  };
  pushRings(service);
  repeatWhileOpen(app, clock, RETRY_EVERY_MS, async () => push.outbox.startAllDue());
  app.addHook('onClose', () => push.close());
}
