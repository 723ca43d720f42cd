import { SECOND } from '../core/clock';
import type { Lines } from './Lines';
import { type Call, isUnanswered, type Seat } from './rules';

/** As long as people wait on a silent phone, as when a train is in a tunnel. */
const SEAT_KEPT_FOR = 50 * SECOND;
/** The call would be over for good, and a laptop that slept for a minute could not come back to it. */
const LAST_SEATS_KEPT_FOR = 90 * SECOND;
/** Nobody waits yet, and a phone that died should not go on calling people. */
const CALLER_KEPT_FOR = 16 * SECOND;
/** A socket that is soon back is not worth a word. */
const AWAY_AFTER = 3 * SECOND;
/** Another window of the same browser may be between two sockets. In a call, whoever hears it says so every 10 s. */
const keptAfterStart = (call: Call) => (isUnanswered(call) ? 5 : 12) * SECOND;

function keptFor(lines: Lines, call: Call) {
  if (isUnanswered(call)) return CALLER_KEPT_FOR;
  const present = call.seats.filter((seat) => lines.lineOf(call.cid, seat));
  return present.length < 2 ? LAST_SEATS_KEPT_FOR : SEAT_KEPT_FOR;
}

export const isGone = (lines: Lines, call: Call, seat: Seat) =>
  lines.absentFor(call.cid, seat) >= keptFor(lines, call) ||
  (lines.abandonedFor(call.cid, seat) ?? 0) >= keptAfterStart(call);

/** The others are told of it: a phone that they were never connected to gives no other sign. */
export const isAway = (lines: Lines, { cid }: Call, seat: Seat) =>
  !lines.lineOf(cid, seat) && (seat.isAway || lines.absentFor(cid, seat) >= AWAY_AFTER);

export function noteNewStart(lines: Lines, calls: Call[], phoneId: string) {
  for (const { cid, seats } of calls)
    for (const seat of seats) if (seat.phoneId === phoneId) lines.noteNewStart(cid, seat);
}
