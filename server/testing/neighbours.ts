// Loaded into the server's own process: people whose waiting is counted in work of the server's one thread, and not in
// time, of which a busy machine takes its share.
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { OPERATIONS_PATH, type OperationName, type RequestOf } from '../../clients/protocol';
import { TestCallSocket } from './TestCallSocket';
import type { TestPerson } from './TestServer';

export interface Neighbours {
  url: string;
  serviceKey: string;
  /** Two who chat, and one who calls the first of them. */
  people: [TestPerson, TestPerson, TestPerson];
  cid: string;
}

/** Since the last one. */
export interface Report {
  /** The longest that one of their requests waited. */
  waitedMs: number;
  request: string;
  requests: number;
  /** The most memory that the process ever had. */
  peakMB: number;
}

const PAUSE_MS = 5;

let report: Report;
const beginReport = () => {
  report = { waitedMs: 0, request: '', requests: 0, peakMB: 0 };
};

/** What this thread has worked so far, in steps of up to four milliseconds. */
function workedMs() {
  try {
    return Number(readFileSync(`/proc/self/task/${process.pid}/schedstat`, 'latin1').split(' ')[0]) / 1e6;
  } catch {
    return performance.now();
  }
}

/** The system's own figure begins with what the process held that started this one. */
function peakMB() {
  try {
    const [, kilobytes] = readFileSync('/proc/self/status', 'latin1').match(/VmHWM:\s+(\d+)/)!;
    return Number(kilobytes) / 1024;
  } catch {
    return process.resourceUsage().maxRSS / 1024;
  }
}

async function wait<Result>(request: string, action: () => Promise<Result>) {
  const before = workedMs();
  const result = await action();
  const waitedMs = workedMs() - before;
  report.requests += 1;
  if (waitedMs > report.waitedMs) Object.assign(report, { waitedMs, request });
  await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
  return result;
}

async function chat({ url, cid }: Neighbours, person: TestPerson) {
  const ask = <Name extends OperationName>(name: Name, body: RequestOf<Name>) =>
    wait(name, async () => {
      const headers = { 'content-type': 'application/json', authorization: `Bearer ${person.chatToken}` };
      const answer = await fetch(`${url}${OPERATIONS_PATH}/${name}`, {
        method: 'POST',
        headers,
        body: JSON.stringify(body),
      });
      if (!answer.ok) throw new Error(`${name}: ${await answer.text()}`);
      await answer.arrayBuffer();
    });
  for (;;) {
    await ask('sendMessage', { cid, id: randomUUID(), content: { text: 'Hello' } });
    await ask('queryMessages', { cid, limit: 25 });
    await ask('markRead', { cid });
  }
}

async function call({ url, serviceKey, people }: Neighbours, person: TestPerson) {
  const line = await TestCallSocket.connect({ url, serviceKey: async () => serviceKey }, person);
  const data = { members: [person, people[0]].map(({ id }) => ({ user_id: id })) };
  const seat = { cid: 'default:neighbours', session_id: 'phone' };
  await wait('getOrCreate', () => line.ask('getOrCreate', { ...seat, data }));
  for (;;) {
    await wait('join', () => line.ask('join', seat));
    await wait('leave', () => line.ask('leave', seat));
    line.frames.length = 0;
  }
}

process.on('message', (message: Neighbours | 'report') => {
  if (message === 'report') {
    process.send!({ ...report, peakMB: peakMB() });
    return beginReport();
  }
  beginReport();
  const [ann, ben, cleo] = message.people;
  // An error ends the process, and so the test.
  for (const life of [chat(message, ann), chat(message, ben), call(message, cleo)]) void life;
});
process.on('disconnect', () => process.exit());
