import { nsToMs } from '../../clients/protocol';
import { seededRandom } from '../../testing/seededRandom';
import { TestClock } from '../testing/TestClock';
import { ClockWatch } from './ClockWatch';
import { HOUR, SECOND } from './clock';
import { Database } from './Database';
import type { Shift } from './leaps';

const HOUR_MS = 3_600_000;
const MINUTE = 60 * SECOND;

beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));
afterEach(() => void vi.restoreAllMocks());

/** Stamps as the journal does, and keeps the real times beside. */
class Stamps {
  readonly clock = new TestClock();
  readonly all: { time: number; real: number }[] = [];
  private readonly db = new Database(':memory:');
  private watch = new ClockWatch(this.db, this.clock);

  restart() {
    this.watch = new ClockWatch(this.db, this.clock);
  }

  add() {
    const sql = 'UPDATE journal SET time = max(time + 1024, ?) RETURNING time';
    return this.db.write(() => {
      const [time = 0] = this.db.column<number>(sql, this.watch.now());
      this.all.push({ time, real: this.clock.uptime() });
    });
  }

  /** How much older than it is the first stamp counts, or younger. */
  get tooOld() {
    const [{ time, real } = { time: 0, real: 0 }] = this.all;
    return this.watch.agesUpTo() - time - (this.clock.uptime() - real);
  }

  async pass(hours: number, move = this.move) {
    await this.clock.advance(hours * HOUR_MS);
    await this.db.write(() => this.watch.now());
    await this.watch.followBack(move);
  }

  private readonly move = (shifts: Shift[]) => {
    for (const { since, by } of shifts) {
      for (const stamp of this.all) if (stamp.time > since) stamp.time -= by;
      this.db.run('UPDATE journal SET time = time - ? WHERE time > ?', by, since);
    }
  };
}

test('however a clock goes wrong, once it is right nothing lies in the future, out of order or too far back', async () => {
  const { below, pick } = seededRandom(1);
  for (let round = 0; round < 200; round++) {
    const stamps = new Stamps();
    const story: string[] = [];
    await stamps.add();
    for (let step = 0; step < 6; step++) {
      const hours = step === 5 ? 0 : pick([0, 0, -5, 2, 20, 120, 960, 8760]);
      stamps.clock.setWrongBy(hours * HOUR_MS);
      const restarts = below(3) === 0;
      if (restarts) stamps.restart();
      await stamps.add();
      // Behind for longer, a clock is believed.
      const lasts = hours < 0 ? 0.1 : pick([0.01, 0.1, 1, 3]);
      await stamps.pass(lasts);
      await stamps.add();
      story.push(`${hours} h ahead for ${lasts} h${restarts ? ' after a restart' : ''}`);
    }
    await stamps.pass(25);
    await stamps.add();

    const now = stamps.clock.now();
    const times = stamps.all.map(({ time }) => time);
    const fault =
      times.some((time) => time > now + MINUTE) ||
      times.some((time, at) => time < (times[at - 1] ?? 0) - MINUTE) ||
      stamps.all.some(({ time, real }) => time < real - MINUTE);
    expect(fault, story.join(', ')).toBe(false);
  }
});

describe.each([false, true])('with a restart at each step: %s', (restarts) => {
  test.each<[string, hoursAhead: number[], minutes: number[]]>([
    ['by hours, then by weeks', [20, 960], [5, 300]],
    ['again before it was right for long', [20, 0, 20], [7, 7, 7]],
    ['by weeks, then by a day more', [960, 984], [20, 300]],
    ['by days in two steps', [30, 60], [5, 300]],
  ])('nothing goes before its time where the clock is ahead %s', async (_, hoursAhead, minutes) => {
    const stamps = new Stamps();
    await stamps.add();
    for (const [at, hours] of [...hoursAhead, 0].entries()) {
      stamps.clock.setWrongBy(hours * HOUR_MS);
      if (restarts) stamps.restart();
      for (let minute = 0; minute < (minutes[at] ?? 30); minute++) {
        await stamps.pass(1 / 60);
        expect(stamps.tooOld).toBeLessThan(11 * MINUTE);
      }
    }
    for (const hours of [25, 1]) await stamps.pass(hours);
    expect(stamps.tooOld).toBeGreaterThan(-MINUTE);
  });
});

test('a machine that sleeps most of the time lets things go all the same', async () => {
  const stamps = new Stamps();
  await stamps.add();
  for (let hour = 1; hour < 100; hour++) {
    stamps.clock.setWrongBy(hour * HOUR_MS);
    await stamps.pass(0.05);
  }
  expect(stamps.tooOld).toBeGreaterThan(80 * HOUR);
});

test('a machine that is off at night, and begins in 1970 each morning, lets things go all the same', async () => {
  const stamps = new Stamps();
  await stamps.add();
  for (let day = 0; day < 10; day++) {
    await stamps.clock.advance(8 * HOUR_MS);
    stamps.clock.setWrongBy(-nsToMs(stamps.clock.uptime()));
    stamps.restart();
    await stamps.pass(0.01);
    stamps.clock.setWrongBy(0);
    for (const hours of [0, 16]) await stamps.pass(hours);
  }
  expect(stamps.tooOld).toBeGreaterThan(-MINUTE);
});

test.each([0, 8])(
  'a clock that is slow for hours moves nothing, after a pause of %i hours',
  async (paused) => {
    const stamps = new Stamps();
    stamps.clock.setWrongBy(paused * HOUR_MS);
    await stamps.pass(0);
    await stamps.pass(30);
    for (const slow of [2, 0]) {
      stamps.clock.setWrongBy((paused - slow) * HOUR_MS);
      await stamps.add();
      await stamps.pass(3);
      await stamps.add();
    }
    for (const { time, real } of stamps.all)
      expect(Math.abs(time - real - paused * HOUR)).toBeLessThan(MINUTE);
  },
);

test('a server that was idle and starts on a slow clock has lost ten minutes at most', async () => {
  const stamps = new Stamps();
  await stamps.add();
  for (let at = 0; at < 5; at++) await stamps.pass(0.15);
  stamps.clock.setWrongBy(-5 * HOUR_MS);
  stamps.restart();
  await stamps.add();
  const { time, real } = stamps.all.at(-1)!;
  expect(real - time).toBeLessThan(11 * MINUTE);
});

test('a restart loses none of the time that ran on without the clock', async () => {
  const stamps = new Stamps();
  for (const days of [40, 3]) {
    stamps.clock.setWrongBy(days * 24 * HOUR_MS);
    await stamps.add();
    await stamps.pass(3);
  }
  stamps.clock.setWrongBy(0);
  stamps.restart();
  await stamps.pass(0.2);
  for (const { time, real } of stamps.all) expect(Math.abs(time - real)).toBeLessThan(MINUTE);
});

test('where moving the times fails, time runs on, and the next try succeeds', async () => {
  const stamps = new Stamps();
  stamps.clock.setWrongBy(20 * HOUR_MS);
  await stamps.add();
  stamps.clock.setWrongBy(0);
  const failing = stamps.pass(1, () => {
    throw new Error('The disk is full.');
  });
  await expect(failing).rejects.toThrow('full');
  await stamps.add();
  await stamps.pass(0);
  await stamps.add();
  for (const { time, real } of stamps.all) expect(Math.abs(time - real)).toBeLessThan(MINUTE);
});
