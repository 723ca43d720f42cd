import type { Change, Cursor, Seq, ServiceEvent, TimestampNS } from '../../clients/protocol';
import type { Clock } from '../core/clock';
import type { Database } from '../core/Database';
import type { Hub } from './live/Hub';

export interface Stamp {
  seq: Seq;
  time: TimestampNS;
}

interface JournalRow extends Stamp {
  epoch: string;
  horizon: Seq;
}

/** Numbers the changes and tells those whom they concern. It keeps no log: catching up reads the rows' versions. */
export class Journal {
  private collecting?: { userId: string; events: ServiceEvent[] };

  constructor(
    private readonly db: Database,
    private readonly clock: Clock,
    private readonly hub: Hub,
  ) {}

  get state() {
    return this.db.get('SELECT * FROM journal') as JournalRow;
  }

  /** At every start. A restored backup gives out numbers a second time, but never under the same epoch. */
  beginEpoch() {
    this.db.run('INSERT INTO past_epochs SELECT epoch, seq FROM journal');
    this.db.run('DELETE FROM past_epochs WHERE seq < (SELECT horizon FROM journal)');
    this.db.run('UPDATE journal SET epoch = lower(hex(randomblob(12)))');
  }

  /** Whether all that a client has seen up to there happened here, and all that came after is still known. */
  leadsOnFrom(cursor: Cursor): boolean {
    const { state } = this;
    const end =
      cursor.epoch === state.epoch
        ? state
        : this.db.get<{ seq: Seq }>('SELECT seq FROM past_epochs WHERE epoch = ?', cursor.epoch);
    return end !== undefined && cursor.seq >= state.horizon && cursor.seq <= end.seq;
  }

  /** Both parts rise strictly, even when the clock is set back. The step is one that such large numbers still show. */
  next(): Stamp {
    const sql = 'UPDATE journal SET seq = seq + 1, time = max(time + 1024, ?) RETURNING seq, time';
    return this.db.get(sql, this.clock.now()) as Stamp;
  }

  /** Inside a write. The sockets get it after the commit. */
  publish(userIds: string[], change: Change) {
    const event = { ...change, seq: this.next().seq };
    if (this.collecting && userIds.includes(this.collecting.userId)) this.collecting.events.push(event);
    this.db.afterCommit(() => this.hub.deliver(userIds, event));
  }

  /** Runs `work`, and adds to its result the events that it published to this person. */
  collect<Result>(userId: string, work: () => Result): Result & { events: ServiceEvent[] } {
    const events: ServiceEvent[] = [];
    this.collecting = { userId, events };
    try {
      return { ...work(), events };
    } finally {
      this.collecting = undefined;
    }
  }

  asOf<Answer>(answer: Answer) {
    return { ...answer, seq: this.state.seq };
  }
}
