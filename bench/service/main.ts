/*
 * Compares the messaging service with a bare relay on the same machine and prints both values and
 * their ratio. Both offer the same connect and send, so one set of measurements fits both. Memory
 * comes first, then delivery, then the opening of chats and threads, where the relay echoes an
 * answer of equal size. Search, indexing and the disk flush have no counterpart in the relay and
 * stand alone. The order counts: the search looks through the long chat that compareOpening has
 * filled.
 */
import { closeSync, fsyncSync, mkdtempSync, openSync, rmSync, writeSync } from 'node:fs';
import { cpus, loadavg, tmpdir } from 'node:os';
import path from 'node:path';
import { MessageIndex } from '../../server/messaging/search/MessageIndex';
import { median } from '../app/table';
import { gather, kilobytesPerIdleClient, percentile, timeOf } from './measure';
import { MEMBERS, type Subject, startRelay, startService, TEXT } from './subjects';

const ROUNDS = 5;
const IDLE_CLIENTS = 900;
const SHORT_HISTORY = 100;
const LONG_HISTORY = 100_000;
const SHORT_THREAD = 50;
const LONG_THREAD = 5000;

type Service = Awaited<ReturnType<typeof startService>>;
type Relay = Awaited<ReturnType<typeof startRelay>>;

/**
 * Numbers under 100 get two decimals and larger ones none: 0.5 prints as 0.50 and 250.4 as 250.
 * Texts pass unchanged, which lets the headings share the columns.
 */
function printRow(name: string, ...cells: (string | number)[]) {
  const shown = cells.map((cell) => (typeof cell === 'string' ? cell : cell.toFixed(cell < 100 ? 2 : 0)));
  console.log(name.padEnd(58) + shown.map((cell) => cell.padStart(10)).join(''));
}

/**
 * The ratio is service over relay: for times and sizes lower is better, for rates higher.
 */
const compare = (name: string, [service, relay]: number[]) =>
  printRow(name, service!, relay!, service! / relay!);

/** In turns, so that whatever else the machine does falls on all alike. */
async function inTurns<Item, Result>(
  items: Item[],
  rounds: number,
  measure: (item: Item) => Promise<Result>,
) {
  // The list at each place belongs to the item at the same place, and callers take the results
  // apart by that position. No measurement starts before the last has settled, and a failed one
  // ends them all.
  const results = items.map((): Result[] => []);
  for (let round = 0; round < rounds; round++) {
    for (const [at, item] of items.entries()) results[at]!.push(await measure(item));
  }
  return results;
}

async function compareMemory(subjects: Subject[]) {
  const sizes = (
    await inTurns(subjects, 1, (subject) => kilobytesPerIdleClient(subject, IDLE_CLIENTS))
  ).flat();
  compare(
    'KB per idle client, resident (aim: under 100)',
    sizes.map(({ resident }) => resident),
  );
  compare(
    'KB per idle client, heap',
    sizes.map(({ heap }) => heap),
  );
}

async function compareDelivery(subjects: Subject[]) {
  const groups = await Promise.all(subjects.map(gather));
  // A warm-up whose rates are dropped, so that the first counted round does not pay for cold code.
  await inTurns(groups, 1, (group) => group.messagesPerSecond(MEMBERS, 2000));
  for (const atOnce of [MEMBERS, 10 * MEMBERS]) {
    const rates = await inTurns(groups, ROUNDS, (group) => group.messagesPerSecond(atOnce, 1000));
    compare(`messages/s, ${atOnce} under way (aim: ratio over 0.5)`, rates.map(median));
  }
  // Five rounds of 400 messages to 20 members give 40,000 delays for each subject.
  const delays = (await inTurns(groups, ROUNDS, (group) => group.delays(400))).map((rounds) => rounds.flat());
  compare('ms from send to receipt, median (aim: ratio under 3)', delays.map(median));
  compare(
    'ms from send to receipt, 99th percentile',
    delays.map((samples) => percentile(samples, 0.99)),
  );
  for (const group of groups) group.leave();
}

/** The relay has no history to open: it carries an answer of the same size there and back. */
async function compareOpening(service: Service, relay: Relay) {
  await service.fillChat('short', SHORT_HISTORY);
  await service.fillChat('long', LONG_HISTORY);
  // The echo carries one page, not the history: openChat asks for 25 messages at most.
  const answer = JSON.stringify(await service.openChat('long'));
  const actions = [() => service.openChat('short'), () => service.openChat('long'), () => relay.echo(answer)];
  const [short, long, echo] = (await inTurns(actions, 500, timeOf)).map(median);
  compare(`ms to open a chat of ${SHORT_HISTORY} messages`, [short!, echo!]);
  compare(`ms to open a chat of ${LONG_HISTORY} (aim: the same)`, [long!, echo!]);
}

/**
 * Both threads hang in the group chat, below parents whose ids are 'short' and 'long'.
 */
async function compareThreads(service: Service, relay: Relay) {
  await service.fillThread('short', SHORT_THREAD);
  await service.fillThread('long', LONG_THREAD);
  const answer = JSON.stringify(await service.openThread('long'));
  const actions = [
    () => service.openThread('short'),
    () => service.openThread('long'),
    () => relay.echo(answer),
  ];
  const [short, long, echo] = (await inTurns(actions, 500, timeOf)).map(median);
  compare(`ms to open a thread of ${SHORT_THREAD} replies`, [short!, echo!]);
  compare(`ms to open a thread of ${LONG_THREAD} (aim: the same)`, [long!, echo!]);
}

const SEARCHES = {
  files: { attachment_types: ['file', 'audio'] },
  media: { attachment_types: ['image', 'video'] },
  'pinned messages': { pinned: true },
};

/** In the long chat, before and after it has a page of each kind. */
async function measureSearch(service: Service) {
  const timesOf = async (searches: object[]) =>
    (await inTurns(searches, 50, (search) => timeOf(() => service.search('long', search)))).map(median);
  // Taken before anything is shared, while the chat holds nothing but copies of TEXT. Each of them
  // has the word 'anything', but none has 'else'.
  const misses = await timesOf([...Object.values(SEARCHES), { text: 'anything else' }]);
  // Thirty shares outnumber the 25 results of a page, so each kind has enough to fill one.
  for (let shared = 0; shared < 30; shared++) await service.share('long');
  const hits = await timesOf([...Object.values(SEARCHES), { text: 'BRING anything' }]);
  console.log();
  printRow(`ms for a first page among ${LONG_HISTORY} (aim: under 20)`, 'found', 'nothing');
  for (const [at, name] of [...Object.keys(SEARCHES), 'a text'].entries())
    printRow(`  ${name}`, hits[at]!, misses[at]!);
}

/** Noting a message in the index is all that search adds to sending. It is set against sending at its quickest. */
async function measureIndexing(service: Service) {
  const group = await gather(service);
  // Turns messages per second into milliseconds per message: 2000 a second become 0.5 ms.
  const sending = 1000 / (await group.messagesPerSecond(10 * MEMBERS, 2000));
  group.leave();
  // Runs the effect at once, as no transaction surrounds the notes here.
  const index = new MessageIndex({ afterCommit: (effect) => effect() });
  const noting = await timeOf(async () => {
    for (let position = 0; position < LONG_HISTORY; position++)
      index.note({ cid: 'long', position, deleted_at: null, body: JSON.stringify({ text: TEXT }) });
  });
  // The time covers all 100,000 notes: 1000 ms are 0.01 ms for each, and against 0.5 ms of sending
  // that is 2 %.
  printRow('% of sending that search takes (aim: under 10)', (100 * noting) / LONG_HISTORY / sending);
}

/** No acknowledged message can be quicker than this. */
async function timeOfDiskFlush() {
  const folder = mkdtempSync(path.join(tmpdir(), 'vinto-flush-'));
  const file = openSync(path.join(folder, 'probe'), 'w');
  const flush = async () => {
    // Writes over the same 4096 bytes each time, so the file does not grow from one flush to the
    // next.
    writeSync(file, Buffer.alloc(4096), 0, 4096, 0);
    fsyncSync(file);
  };
  const times = (await inTurns([flush], 200, timeOf)).flat();
  closeSync(file);
  rmSync(folder, { recursive: true });
  return median(times);
}

async function main() {
  console.log(
    `${MEMBERS} members on loopback; ${cpus().length} cores, load ${loadavg()[0]!.toFixed(1)} at the start\n`,
  );
  const [service, relay] = await Promise.all([startService(), startRelay()]);
  try {
    printRow('', 'service', 'relay', 'ratio');
    // Has to come before the loads below, which would leave spare memory in both processes.
    await compareMemory([service, relay]);
    await compareDelivery([service, relay]);
    await compareOpening(service, relay);
    await compareThreads(service, relay);
    printRow('ms for one flush to this disk', await timeOfDiskFlush());
    await measureSearch(service);
    await measureIndexing(service);
  } finally {
    await Promise.all([service.close(), relay.close()]);
  }
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
