import Sqlite from 'better-sqlite3';
import { FairQueue } from './FairQueue';
import { MIGRATIONS } from './migrations';

interface Job {
  work(): unknown;
  resolve(result: unknown): void;
  reject(error: unknown): void;
}

/** After this, a commit leaves what still waits to the next one, and other requests get their turn between the two. */
const LONGEST_COMMIT_MS = 10;
const LONGEST_CLOSING_MS = 1000;

/**
 * SQLite with prepared statements kept by their text. All writing goes through `write`; no transaction stays open
 * between two turns, so a reader only ever sees what is on the disk.
 */
export class Database {
  /** Adds to every commit what must not lag behind it. */
  beforeCommit = () => {};
  private readonly sqlite: Sqlite.Database;
  private readonly statements = new Map<string, Sqlite.Statement>();
  private readonly jobs = new FairQueue<Job>();
  private effects: (() => void)[] = [];
  private due?: NodeJS.Immediate;

  constructor(file: string, migrations = MIGRATIONS) {
    this.sqlite = new Sqlite(file);
    this.sqlite.pragma('journal_mode = WAL');
    // Without the flush a power cut could take back what was acknowledged, and its numbers would be given twice.
    this.sqlite.pragma('synchronous = FULL');
    this.sqlite.pragma('secure_delete = ON');
    this.sqlite.pragma('temp_store = MEMORY');
    // With them on, dropping a table to rebuild it empties those that depend on it; a transaction cannot switch them.
    this.sqlite.pragma('foreign_keys = OFF');
    this.migrate(migrations);
    this.sqlite.pragma('foreign_keys = ON');
  }

  get<Row>(sql: string, ...values: unknown[]): Row | undefined {
    return this.prepare(sql).get(...values) as Row | undefined;
  }

  all<Row>(sql: string, ...values: unknown[]): Row[] {
    return this.prepare(sql).all(...values) as Row[];
  }

  /** For more rows than should be in memory at once. Nothing can be written until the reader has had enough. */
  each<Row>(sql: string, ...values: unknown[]): Iterable<Row> {
    return this.prepare(sql).iterate(...values) as Iterable<Row>;
  }

  /** The first column of every row. */
  column<Value>(sql: string, ...values: unknown[]): Value[] {
    const statement = this.prepare(sql).pluck();
    try {
      return statement.all(...values) as Value[];
    } finally {
      statement.pluck(false);
    }
  }

  /** Gives the number of changed rows. */
  run(sql: string, ...values: unknown[]): number {
    return this.prepare(sql).run(...values).changes;
  }

  /**
   * Does the synchronous `work` wholly or not at all, and settles once it is on the disk. The writes of one turn
   * share a commit, which is what costs the time. Where many wait, each `owner` gets their turn.
   */
  write<Result>(work: () => Result, owner = ''): Promise<Result> {
    return new Promise((resolve, reject) => {
      this.jobs.add(owner, { work, resolve, reject });
      this.commitSoon();
    });
  }

  /** Does synchronous reading in one go: by itself, every statement locks the file and lets go of it again. */
  read<Result>(work: () => Result): Result {
    this.run('BEGIN');
    try {
      return work();
    } finally {
      this.run('COMMIT');
    }
  }

  /** How many writes of one person are still to be done. */
  waitingOf(owner: string): number {
    return this.jobs.countOf(owner);
  }

  /** Inside `write`: runs after the commit, in the order asked, and never if the work fails. */
  afterCommit(effect: () => void) {
    this.effects.push(effect);
  }

  /** Deleted words linger in the write-ahead log until it is emptied. False while a backup tool is reading. */
  emptyLog(): boolean {
    const patience = this.sqlite.pragma('busy_timeout', { simple: true });
    // Waiting for that reader would hold up the whole server.
    this.sqlite.pragma('busy_timeout = 0');
    try {
      return this.sqlite.pragma('wal_checkpoint(TRUNCATE)', { simple: true }) === 0;
    } finally {
      this.sqlite.pragma(`busy_timeout = ${patience}`);
    }
  }

  get bytes(): number {
    return (
      this.column<number>('SELECT page_count * page_size FROM pragma_page_count, pragma_page_size')[0] ?? 0
    );
  }

  /** Writes the file anew: rows that moved between pages have left copies which deleting them does not reach. */
  rewrite() {
    this.sqlite.exec('VACUUM');
    this.emptyLog();
  }

  get isOpen(): boolean {
    return this.sqlite.open;
  }

  /** By now nobody waits for an answer, so whoever had asked for very much asks again. */
  close() {
    const end = performance.now() + LONGEST_CLOSING_MS;
    while (!this.jobs.isEmpty && performance.now() < end) this.commit();
    this.sqlite.close();
  }

  private prepare(sql: string) {
    let statement = this.statements.get(sql);
    if (!statement) {
      statement = this.sqlite.prepare(sql);
      this.statements.set(sql, statement);
    }
    return statement;
  }

  private commitSoon() {
    this.due ??= setImmediate(() => {
      this.due = undefined;
      this.commit();
    });
  }

  private commit() {
    const first = this.jobs.next();
    if (!first) return;
    const jobs = [first];
    const end = performance.now() + LONGEST_COMMIT_MS;
    try {
      this.run('BEGIN IMMEDIATE');
      for (const job of jobs) {
        this.attempt(job);
        const next = performance.now() < end && this.jobs.next();
        if (next) jobs.push(next);
      }
      this.beforeCommit();
      this.run('COMMIT');
    } catch (error) {
      if (this.sqlite.inTransaction) this.run('ROLLBACK');
      this.effects = [];
      for (const job of jobs) job.reject(error);
    }
    for (const effect of this.effects.splice(0)) {
      try {
        effect();
      } catch (error) {
        console.error(error);
      }
    }
    if (!this.jobs.isEmpty) this.commitSoon();
  }

  private attempt(job: Job) {
    const effectsBefore = this.effects.length;
    this.run('SAVEPOINT job');
    try {
      const result = job.work();
      this.afterCommit(() => job.resolve(result));
    } catch (error) {
      // A full disk ends the whole transaction, and with it the other jobs.
      if (!this.sqlite.inTransaction) throw error;
      this.run('ROLLBACK TO job');
      this.effects.length = effectsBefore;
      job.reject(error);
    }
    this.run('RELEASE job');
  }

  private migrate(migrations: string[]) {
    const done = this.sqlite.pragma('user_version', { simple: true }) as number;
    if (done > migrations.length) throw new Error('The data folder was written by a newer Vinto.');
    if (done === migrations.length) return;
    this.sqlite.transaction(() => {
      for (const migration of migrations.slice(done)) this.sqlite.exec(migration);
      const orphan = this.get<{ table: string }>('PRAGMA foreign_key_check');
      if (orphan)
        throw new Error(`The update would damage the table "${orphan.table}". Nothing was changed.`);
      this.sqlite.pragma(`user_version = ${migrations.length}`);
    })();
  }
}
