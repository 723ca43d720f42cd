import {
  type CallSettings,
  type CallType,
  type Capability,
  msToNs,
  OwnCapability,
  RING_MS,
  type RingState,
  sendableTracks,
  type TimestampNS,
  type TrackType,
} from '../../clients/protocol';
import { SECOND } from '../core/clock';
import { Refused } from '../core/errors';

export interface Member {
  userId: string;
  capabilities: Capability[];
  ring?: RingState;
  acceptedAt?: TimestampNS;
  /** The session that did. */
  acceptedIn?: string;
  /** Has blocked the caller. To the others this member seems to ring; to them there is no such call. */
  isShutOut?: boolean;
}

/** Whose a seat is. */
export interface Holder {
  userId: string;
  phoneId: string;
  /** Of one stay in the call. */
  sessionId: string;
}

export interface Seat extends Holder {
  /** Absent while a caller waits for an answer. */
  number?: number;
  tracks: TrackType[];
  isAway?: boolean;
}

/** A call as it is stored. The functions here change one in place, and know neither database nor sockets. */
export interface Call {
  cid: string;
  type: CallType;
  creatorId: string;
  createdAt: TimestampNS;
  startsAt?: TimestampNS;
  endedAt?: TimestampNS;
  /** The session that started the ring, if there was one. */
  ringSessionId?: string;
  settings: CallSettings;
  members: Member[];
  seats: Seat[];
  lastSeatNumber: number;
  liveStartedAt?: TimestampNS;
  liveEndedAt?: TimestampNS;
}

/** Every phone sends to every other, and beyond this the sound alone would fill its line. */
export const MAX_SEATS = 20;

export const memberOf = (call: Call, userId: string) =>
  call.members.find((member) => member.userId === userId && !member.isShutOut);

export const seatOf = (call: Call, { phoneId, sessionId }: Holder) =>
  call.seats.find((seat) => seat.sessionId === sessionId && seat.phoneId === phoneId);

export const ringingIn = (call: Call) => call.members.filter(({ ring }) => ring === 'ringing');

export const isOnAir = (call: Call) => call.liveStartedAt !== undefined && call.liveEndedAt === undefined;

export const hasRungOut = (call: Call, now: TimestampNS) =>
  ringingIn(call).length > 0 && Math.abs(now - call.createdAt) >= msToNs(RING_MS);

export function requireOpen(call: Call) {
  if (call.endedAt !== undefined) throw new Refused(410, 'The call has ended.');
}

function mayEnter(call: Call, member: Member, now: TimestampNS) {
  const { enabled, join_ahead_time_seconds = 0 } = call.settings.backstage;
  if (!enabled || isOnAir(call) || member.capabilities.includes(OwnCapability.JOIN_BACKSTAGE)) return true;
  return call.startsAt !== undefined && now >= call.startsAt - join_ahead_time_seconds * SECOND;
}

function addSeat(call: Call, member: Member, holder: Holder, now: TimestampNS): Seat {
  if (!mayEnter(call, member, now)) throw new Refused(403, 'The livestream has not started yet.');
  if (call.ringSessionId && call.seats.some(({ userId }) => userId === holder.userId))
    throw new Refused(409, 'You are in this call on another phone.');
  if (call.seats.some(({ sessionId }) => sessionId === holder.sessionId))
    throw new Refused(409, 'That place in the call is taken.');
  if (call.seats.length >= MAX_SEATS) throw new Refused(409, 'The call is full.');
  const seat = { ...holder, tracks: [] };
  call.seats.push(seat);
  return seat;
}

export function join(call: Call, member: Member, holder: Holder, now: TimestampNS) {
  requireOpen(call);
  const seat = seatOf(call, holder) ?? addSeat(call, member, holder, now);
  seat.number ??= ++call.lastSeatNumber;
  if (!member.ring) return;
  member.ring = 'accepted';
  member.acceptedAt ??= now;
  member.acceptedIn ??= holder.sessionId;
}

export function unseat(call: Call, goes: (seat: Seat) => boolean) {
  call.seats = call.seats.filter((seat) => !goes(seat));
}

export function stopRings(call: Call, outcome: 'missed' | 'merged' = 'missed') {
  for (const member of ringingIn(call)) member.ring = outcome;
}

export const isUnanswered = ({ ringSessionId, members }: Call) =>
  ringSessionId !== undefined && !members.some(({ acceptedAt }) => acceptedAt);

const peopleOf = ({ members }: Call) =>
  members
    .map(({ userId }) => userId)
    .sort()
    .join();

/** Whether its caller, still unanswered, is being rung by an earlier call of the same people. */
export const isCrossedBy = (call: Call, other: Call) =>
  ringingIn(call).length > 0 &&
  isUnanswered(call) &&
  other.createdAt <= call.createdAt &&
  memberOf(other, call.creatorId)?.ring === 'ringing' &&
  peopleOf(other) === peopleOf(call);

/** Gives whether a ring was turned down. One that was accepted, as on another phone a moment before, stays so. */
export function reject(call: Call, member: Member): boolean {
  if (member.userId === call.creatorId) stopRings(call);
  if (member.ring !== 'ringing') return false;
  member.ring = 'rejected';
  return true;
}

export function setCapabilities(call: Call, member: Member, capabilities: Capability[]) {
  member.capabilities = [...new Set(capabilities)];
  const allowed = sendableTracks(call.settings, capabilities);
  for (const seat of call.seats) {
    if (seat.userId === member.userId) seat.tracks = seat.tracks.filter((type) => allowed.includes(type));
  }
}

export function stopLive(call: Call, now: TimestampNS) {
  if (isOnAir(call)) call.liveEndedAt = now;
}

export function end(call: Call, now: TimestampNS) {
  call.endedAt ??= now;
  call.seats = [];
  stopRings(call);
  stopLive(call, now);
}

/** A call that rang needs two people, or its caller and somebody who may still answer. Any other waits for people. */
export function endIfOver(call: Call, now: TimestampNS) {
  if (!call.ringSessionId) return;
  const isWaiting = isUnanswered(call) && call.seats.length > 0 && ringingIn(call).length > 0;
  if (call.seats.length < 2 && !isWaiting) end(call, now);
}
