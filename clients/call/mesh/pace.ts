import type { Reading } from './activity';

/** How a link's picture gives way to its sound. Times are counted in looks at the statistics. */
export interface Pace {
  /** The shortest round trip so far, in seconds. */
  leastTrip: number;
  /** What the line was last thought to carry, in kbit/s. */
  room: number;
  /** That has fallen, and not been ample since. */
  isPoor: boolean;
  /** Looks in a row at which the line was too full for sound, and at which it was not. */
  full: number;
  easy: number;
  /** The picture rests for so many more. */
  rest: number;
  /** Grows each time that the line is full, and sets how long the next rest and the wait for a larger picture are. */
  patience: number;
  /** Only the smallest picture is sent, which fits beside the sound on almost any line. */
  isSmall: boolean;
}

type Line = Pick<Reading, 'loss' | 'roomKbps' | 'roundTripSeconds'>;

/** Long enough for a full line to empty. */
const SHORTEST_REST = 10;
const LONGEST_REST = 20;
const LONGEST_PATIENCE = 80;
/** Short enough to pass for a stutter. */
const BREATH = 3;
const CALM = 40;
/** How often a small picture asks the browser to look for more room. */
const ASK_EVERY = 6;
/** How often and for how long a larger picture on a poor line is faint, and how soon after that the room shows. */
const SEARCH_EVERY = 12;
const SEARCH = 4;
const ROOM_SHOWS = 2;
/** With more than this, a new picture begins larger. */
const KBPS_PER_LINE = 2;
/** Below this a picture has only its least bitrate, and comes too late. */
const LEAST_ROOM_KBPS = 150;
/** More than a line shows that carries only sound and the smallest picture. */
const BETTER_ROOM_KBPS = 200;
/** With so much there is nothing to be won by asking for more. */
const AMPLE_ROOM_KBPS = 600;
const QUEUE_SECONDS = 0.3;
const NO_QUEUE_SECONDS = 0.1;
/** A line that was full from the start never showed how short its way is. */
const LONGEST_WAY_SECONDS = 0.3;
const SOUND_LOSS = 0.02;

export const FIRST_PACE: Pace = {
  leastTrip: Number.POSITIVE_INFINITY,
  room: 0,
  isPoor: false,
  full: 0,
  easy: 0,
  rest: 0,
  patience: SHORTEST_REST,
  isSmall: false,
};

const phaseOf = ({ easy }: Pace) => easy % SEARCH_EVERY;

/** The other phone's full line delays too, but loses none of this one's sound. Not every browser tells the room. */
function isFull(pace: Pace, line: Line): boolean {
  const { loss, roomKbps, roundTripSeconds = 0 } = line;
  const isNarrow = pace.isSmall || roomKbps === undefined ? loss > SOUND_LOSS : roomKbps < LEAST_ROOM_KBPS;
  return isNarrow && roundTripSeconds > Math.min(pace.leastTrip, LONGEST_WAY_SECONDS) + QUEUE_SECONDS;
}

function isBetter(pace: Pace, line: Line): boolean {
  const { isSmall, easy, leastTrip, patience } = pace;
  const { roomKbps, roundTripSeconds = 0 } = line;
  if (isSmall && (roomKbps ?? 0) > BETTER_ROOM_KBPS) return true;
  // Not every browser finds it, but on a line that is still full a larger picture would have to wait.
  return (
    isSmall && easy > Math.max(SHORTEST_REST, patience / 4) && roundTripSeconds < leastTrip + NO_QUEUE_SECONDS
  );
}

function isPoor(pace: Pace, { roomKbps }: Line): boolean {
  if (roomKbps === undefined) return false;
  if (pace.isPoor) return roomKbps <= AMPLE_ROOM_KBPS || phaseOf(pace) !== ROOM_SHOWS;
  return roomKbps < Math.min(AMPLE_ROOM_KBPS, pace.room * 0.7);
}

/**
 * When the line is too full for sound, the picture rests until it has emptied, and comes back small. Once the line is
 * better, it takes a breath and comes back whole: a browser looks for more room only while it sends little.
 */
export function nextPace(pace: Pace, line: Line): Pace {
  const { roundTripSeconds, roomKbps = 0 } = line;
  const leastTrip = Math.min(pace.leastTrip, roundTripSeconds || pace.leastTrip);
  const next: Pace = { ...pace, leastTrip, room: roomKbps, isPoor: isPoor(pace, line) };
  if (pace.rest > 0) return { ...next, rest: pace.rest - 1 };
  if (isFull(next, line)) {
    if (pace.full < 2) return { ...next, full: pace.full + 1, easy: 0 };
    const patience = Math.min(pace.patience * 2, LONGEST_PATIENCE);
    return {
      ...next,
      full: 0,
      easy: 0,
      rest: Math.min(pace.patience, LONGEST_REST),
      patience,
      isSmall: true,
    };
  }
  if (isBetter(next, line)) return { ...next, isPoor: true, full: 0, easy: 0, rest: BREATH, isSmall: false };
  const isCalm = !pace.isSmall && pace.easy > CALM;
  return { ...next, full: 0, easy: pace.easy + 1, patience: isCalm ? SHORTEST_REST : pace.patience };
}

/**
 * A browser looks for more room when a picture that took little may take all. So the smallest is "asking" at times, and a
 * larger one on a poor line is "faint" for a moment: as large, and blurred.
 */
type Share = 'none' | 'least' | 'asking' | 'faint' | 'all';

function shareAt(pace: Pace): Share {
  if (pace.rest > 0) return 'none';
  if (pace.isSmall) return pace.easy % ASK_EVERY === 1 ? 'asking' : 'least';
  return pace.isPoor && phaseOf(pace) >= SEARCH_EVERY - SEARCH ? 'faint' : 'all';
}

/** How much of its picture a link sends, and whether the other phone is told that there is none. */
export const shareOf = (pace: Pace): { share: Share; isPaused: boolean } => ({
  share: shareAt(pace),
  isPaused: pace.rest > SHORTEST_REST,
});

/** Whether the line carries far more than the picture that is sent, which an encoder enlarges only in slow steps. */
export const isTooSmall = (
  pace: Pace,
  { lines, roomKbps = 0 }: Pick<Reading, 'lines' | 'roomKbps'>,
): boolean =>
  pace.isPoor &&
  shareAt(pace) === 'all' &&
  phaseOf(pace) === ROOM_SHOWS &&
  lines > 0 &&
  roomKbps > lines * KBPS_PER_LINE;

/** After a silence a picture begins small, as on a poor line. */
export const afterSilence = (pace: Pace): Pace => ({ ...pace, isPoor: true, easy: 0 });
