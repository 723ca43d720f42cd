import type { TimestampNS } from '../../clients/protocol';
import { DAY, HOUR, SECOND } from './clock';

/** The clock went on by more than the time that passed: after a pause of the machine, or wrongly. */
export interface Leap {
  from: TimestampNS;
  to: TimestampNS;
  /** When the clock was last seen before `to` again. */
  deniedAt?: TimestampNS;
}

/** Whatever was stamped after `since` moves back. */
export interface Shift {
  since: TimestampNS;
  by: TimestampNS;
}

export const LEAST_LEAP = 60 * SECOND;
/** Longer than usual pauses. */
export const LONG_LEAP = 2 * DAY;

export const lengthOf = ({ from, to }: Leap) => to - from;
export const totalOf = (leaps: Leap[]) => leaps.reduce((total, leap) => total + lengthOf(leap), 0);

function moved(leaps: Leap[], { since, by }: Shift): Leap[] {
  const move = (time: TimestampNS) => (time > since ? time - by : time);
  return leaps
    .map(({ from, to, deniedAt = to }) => ({ from: move(from), to: move(to), deniedAt: move(deniedAt) }))
    .filter((leap) => lengthOf(leap) > LEAST_LEAP);
}

/** The latest that can account for all of it, give or take a usual pause, or else the longest that was a part of it. */
const errorBehind = (leaps: Leap[], by: TimestampNS) =>
  leaps.findLast((leap) => lengthOf(leap) > by - LEAST_LEAP && lengthOf(leap) < by + LONG_LEAP) ??
  leaps.filter((leap) => lengthOf(leap) < by).sort((a, b) => lengthOf(b) - lengthOf(a))[0];

/** A longer one of long ago was a pause of the machine, after which the clock may as well be slow now. */
const isEvidence = (leap: Leap, by: TimestampNS, time: TimestampNS) =>
  Math.abs(lengthOf(leap) - by) < HOUR || time - leap.to < DAY;

/**
 * What follows from a clock that went back `by` so much, at `time`: some leaps were errors, and what was stamped since
 * comes back by as much, and no further. It `isLikely` where the clock is known to have been that far ahead.
 */
export function undoLeaps(leaps: Leap[], time: TimestampNS, by: TimestampNS) {
  const shifts: Shift[] = [];
  let isLikely = by < LONG_LEAP;
  let left = by;
  while (left > LEAST_LEAP) {
    const leap = errorBehind(leaps, left);
    const shift = leap
      ? { since: (leap.from + leap.to) / 2, by: Math.min(left, lengthOf(leap)) }
      : { since: time, by: left };
    isLikely =
      leap !== undefined && isEvidence(leap, left, time + by) && (isLikely || lengthOf(leap) > LONG_LEAP);
    shifts.push(shift);
    leaps = moved(leaps, shift);
    left -= shift.by;
  }
  return { shifts, leaps, isLikely };
}
