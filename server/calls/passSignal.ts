import { areLinked, type CallClientFrame } from '../../clients/protocol';
import type { Line } from './Lines';
import { isOnAir, memberOf, type Seat } from './rules';
import type { Service } from './service';
import { findCall } from './store';

/** From a seat that this socket holds to one that it may link with; any other signal is dropped. */
export function passSignal(
  service: Service,
  line: Line,
  frame: Extract<CallClientFrame, { type: 'signal' }>,
) {
  const { cid, signal } = frame;
  const sessionId = line.sessions.get(cid);
  const call = sessionId && findCall(service, cid);
  if (!call) return;
  const from = call.seats.find((seat) => seat.sessionId === sessionId);
  const to = call.seats.find(({ number }) => number === frame.to);
  const receiver = to && service.lines.lineOf(cid, to);
  if (!from?.number || !receiver) return;
  const held = ({ userId }: Seat) => memberOf(call, userId)?.capabilities ?? [];
  if (!areLinked(call.settings, isOnAir(call), [held(from), held(to)])) return;
  const beginsRound = signal.type === 'offer' || signal.type === 'restart';
  const ice_servers = beginsRound
    ? service.relay.iceServersFor({ cid, userId: to.userId, host: receiver.host })
    : undefined;
  receiver.send({ type: 'signal', cid, from: from.number, signal, ice_servers });
}
