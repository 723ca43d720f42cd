import type { FastifyInstance } from 'fastify';
import { nsToMs, RING_MS } from '../../clients/protocol';
import type { Ring } from '../calls/Rings';
import { repeatWhileOpen } from '../core/clock';
import type { Service } from '../messaging/service';
import { wordRing } from './wording';

const RETRY_EVERY_MS = 1000;
const KEEP_END_SECONDS = 24 * 3600;

const keyOf = ({ userId, call }: Ring) => `${userId} ${call.cid}`;

function pushRings({ clock, hub, push, rings }: Service) {
  /** For each ring that goes on, the phones that were told of it. */
  const told = new Map<string, Set<string>>();
  const devicesOf = ({ userId }: Ring) => push.devicesWhere('person_id = ?', userId);

  rings.on('started', (ring) => {
    const phones = new Set<string>();
    told.set(keyOf(ring), phones);
    const endsAt = Date.parse(ring.call.created_at) + RING_MS;
    const write = () => {
      const keepSeconds = Math.floor((endsAt - nsToMs(clock.now())) / 1000);
      return keepSeconds > 0 ? { ...wordRing(ring.call, 'ringing'), keepSeconds } : undefined;
    };
    devicesOf(ring).forEach(async (device) => {
      if ((await hub.isShowing(device)) || !told.has(keyOf(ring))) return;
      phones.add(device.phoneId);
      push.send(device, ring.call.cid, write);
    });
  });

  rings.on('stopped', (ring) => {
    const phones = told.get(keyOf(ring));
    told.delete(keyOf(ring));
    // After a restart it is not known which of them ring.
    const isForAll = ring.outcome === 'missed' || !phones;
    const letter = { ...wordRing(ring.call, ring.outcome), keepSeconds: KEEP_END_SECONDS };
    devicesOf(ring).forEach(async (device) => {
      if (phones?.has(device.phoneId) || (isForAll && !(await hub.isShowing(device))))
        push.send(device, ring.call.cid, () => letter);
    });
  });
}

/** Before the call service starts, which ends the rings that ran out while the server was down. */
export function servePush(app: FastifyInstance, service: Service) {
  const { clock, push } = service;
  pushRings(service);
  repeatWhileOpen(app, clock, RETRY_EVERY_MS, async () => push.outbox.startAllDue());
  app.addHook('onClose', () => push.close());
}
