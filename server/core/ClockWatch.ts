import { msToNs, nsToDate, type TimestampNS } from '../../clients/protocol';
import { type Clock, DAY, HOUR, SECOND } from './clock';
import type { Database } from './Database';
import { LEAST_LEAP, type Leap, LONG_LEAP, lengthOf, type Shift, totalOf, undoLeaps } from './leaps';

interface Reading {
  time: TimestampNS;
  uptime: TimestampNS;
}

/** A machine that starts on a wrong clock asks for the right time once its network is there. */
const SETTLES_WITHIN = 600 * SECOND;
const DOUBTED_FOR = DAY;
const MAX_LEAPS = 50;
// A machine without a battery starts in 1970, or in the year it was made.
const EARLIEST_BELIEVED = msToNs(Date.UTC(2026, 0));

/**
 * The server's time: that of a clock which can be wrong. Time follows the clock ahead at once, and the leap is kept in
 * mind. When the clock goes back, time runs on until that has lasted a while. Then the leap was an error, and what was
 * stamped since comes back with the clock.
 */
export class ClockWatch implements Clock {
  /** The last that was followed. */
  private last: Reading;
  /** In their order. */
  private leaps: Leap[];
  private saved: { time: TimestampNS; leaps: Leap[] };

  constructor(
    private readonly db: Database,
    private readonly clock: Clock,
  ) {
    const sql = 'SELECT max(seen_at, time) AS time, leaps FROM clock, journal';
    const { time, leaps } = db.get(sql) as { time: TimestampNS; leaps: string };
    this.last = { time: time || clock.now(), uptime: clock.uptime() };
    this.leaps = JSON.parse(leaps);
    this.saved = { time, leaps: this.leaps };
    // With what it stamped, or a crash in between would leave times that no known leap explains.
    db.beforeCommit = () => this.save();
  }

  now(): TimestampNS {
    const reading = this.read();
    const expected = this.timeAt(reading.uptime);
    if (reading.time < expected - LEAST_LEAP) {
      this.doubtAgain(reading.time, expected);
      return expected;
    }
    if (reading.time > expected + LEAST_LEAP) this.remember({ from: expected, to: reading.time });
    this.last = reading;
    return reading.time;
  }

  uptime(): TimestampNS {
    return this.clock.uptime();
  }

  every(ms: number, task: () => Promise<void>) {
    return this.clock.every(ms, task);
  }

  /** The time up to which things may go by age. A wrong clock is to delete nothing, and a leap may be wrong. */
  agesUpTo(): TimestampNS {
    const now = this.now();
    const leaps = this.leaps.map((leap) => ({
      ...leap,
      ago: this.ranBetween(leap.deniedAt ?? leap.to, now),
    }));
    const doubted = leaps.flatMap(({ ago }) => {
      // One error may come in steps.
      const steps = leaps.filter((step) => step.ago >= ago && step.ago < ago + SETTLES_WITHIN);
      return ago < (totalOf(steps) > LONG_LEAP ? DOUBTED_FOR : SETTLES_WITHIN) ? steps : [];
    });
    return Math.min(now, this.clock.now(), ...doubted.map(({ from }) => from));
  }

  /** Follows a clock that has gone back to stay. `restamp` moves what is stored. */
  async followBack(restamp: (shifts: Shift[]) => void) {
    const { last, leaps } = this;
    const reading = this.read();
    const by = this.timeAt(reading.uptime) - reading.time;
    if (by <= LEAST_LEAP || reading.time < EARLIEST_BELIEVED) return;
    const undone = undoLeaps(leaps, last.time - by, by);
    // Little is what a clock drifts. By more it is rather slow now, until its network is back.
    const patience = undone.isLikely ? SETTLES_WITHIN : Math.min(24 * by, DOUBTED_FOR);
    if (reading.uptime - last.uptime < patience) return;
    try {
      await this.db.write(() => {
        Object.assign(this, { last: reading, leaps: undone.leaps });
        restamp(undone.shifts);
      });
    } catch (error) {
      Object.assign(this, { last, leaps });
      throw error;
    }
  }

  private read(): Reading {
    return { time: this.clock.now(), uptime: this.clock.uptime() };
  }

  private timeAt(uptime: TimestampNS) {
    return this.last.time + uptime - this.last.uptime;
  }

  /** Leaves out the leaps in between, which may be errors. */
  private ranBetween(time: TimestampNS, now: TimestampNS) {
    return now - time - totalOf(this.leaps.filter(({ to }) => to > time));
  }

  /** A clock that has gone back may leap again, before or after a restart. */
  private doubtAgain(time: TimestampNS, now: TimestampNS) {
    // Without a battery it goes back by far more than it has leapt, and that at each start.
    if (this.ranBetween(time, now) > HOUR) return;
    const isDenied = ({ to, deniedAt = to }: Leap) => to > time && now - deniedAt > LEAST_LEAP;
    if (!this.leaps.some(isDenied)) return;
    this.leaps = this.leaps.map((leap) => (isDenied(leap) ? { ...leap, deniedAt: now } : leap));
  }

  private remember(leap: Leap) {
    const leaps = [...this.leaps, leap];
    const shortest = leaps.length > MAX_LEAPS && Math.min(...leaps.map(lengthOf));
    this.leaps = leaps.filter((each) => lengthOf(each) !== shortest);
    if (lengthOf(leap) < LONG_LEAP) return;
    const [from, to] = [leap.from, leap.to].map((time) => nsToDate(time).toDateString());
    console.warn(`The date went from ${from} to ${to}. Check the clock: for one day nothing goes by age.`);
  }

  private save() {
    const { leaps } = this;
    const time = this.timeAt(this.clock.uptime());
    if (leaps === this.saved.leaps && Math.abs(time - this.saved.time) < SETTLES_WITHIN) return;
    this.db.run('UPDATE clock SET seen_at = ?, leaps = ?', time, JSON.stringify(leaps));
    this.db.afterCommit(() => {
      this.saved = { time, leaps };
    });
  }
}
