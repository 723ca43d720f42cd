import { EventEmitter } from 'node:events';
import { msToNs, nsToDate, type TimestampNS } from '../../clients/protocol';
import { type Clock, DAY, HOUR } from './clock';
import type { Database } from './Database';

interface ClockRow {
  seen_at: TimestampNS;
  jumped_from: TimestampNS;
  jumped_to: TimestampNS;
}

const JUMP = 2 * DAY;
const DOUBTED_FOR = DAY;
// A machine without a battery starts in 1970, or in the year it was made.
const EARLIEST_BELIEVED = msToNs(Date.UTC(2026, 0));

/**
 * Keeps a wrong clock from deleting anything. A long pause between two starts looks like a jump too, and costs a day
 * without ageing. "putRight" is emitted inside the write that finds the clock back from the future.
 */
export class ClockWatch extends EventEmitter<{ putRight: [] }> {
  /** The clock's last reading, unless that was far behind and not believed. */
  private last: { time: TimestampNS; uptime: TimestampNS };

  constructor(
    private readonly db: Database,
    private readonly clock: Clock,
  ) {
    super();
    this.last = { time: this.row.seen_at || clock.now(), uptime: clock.uptime() };
  }

  /** Inside a write: the time up to which things may go by age. */
  agesUpTo(): TimestampNS {
    const now = this.clock.now();
    this.follow(now);
    const { jumped_from, jumped_to } = this.row;
    return Math.abs(now - jumped_to) < DOUBTED_FOR ? jumped_from : now;
  }

  private get row() {
    return this.db.get('SELECT * FROM clock') as ClockRow;
  }

  private follow(now: TimestampNS) {
    const { db } = this;
    const uptime = this.clock.uptime();
    const elapsed = uptime - this.last.uptime;
    const expected = this.last.time + elapsed;
    if (now > expected + JUMP) {
      db.run('UPDATE clock SET jumped_from = ?, jumped_to = ?', expected, now);
      const [from, to] = [expected, now].map((time) => nsToDate(time).toDateString());
      console.warn(`The date went from ${from} to ${to}. Check the clock: for one day nothing goes by age.`);
    } else if (now < expected - JUMP) {
      if (!this.believesSetBack(now, elapsed)) return;
      db.run('UPDATE clock SET jumped_from = 0, jumped_to = 0');
      this.emit('putRight');
    }
    db.run(`UPDATE clock SET seen_at = @now WHERE abs(seen_at - @now) > ${HOUR}`, { now });
    db.afterCommit(() => {
      this.last = { time: now, uptime };
    });
  }

  /** Following a clock that is wrongly behind would make everything old once it is right again. */
  private believesSetBack(now: TimestampNS, behindFor: TimestampNS) {
    const { jumped_from, jumped_to } = this.row;
    const undoesJump = jumped_from - HOUR < now && now < jumped_to;
    return now > EARLIEST_BELIEVED && (undoesJump || behindFor > DOUBTED_FOR);
  }
}
