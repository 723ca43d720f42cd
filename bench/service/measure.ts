/*
 * Turns a subject into numbers: delays, messages per second and memory per connection. gather
 * connects the members and knows each message by a fresh id; both of its measures rest on deliver,
 * which follows one message until every member has it. Memory is asked of the measured process
 * itself, over the channel to the child.
 */
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import { MEMBERS, type Subject } from './subjects';

/**
 * Picks one of the samples and never a mean of two: of 7 samples, a share of 0.5 takes index 3.
 * The samples must not be empty. The sort works on a copy, so the caller's order stays.
 */
export function percentile(samples: number[], share: number) {
  return samples.toSorted((a, b) => a - b)[Math.floor((samples.length - 1) * share)]!;
}

export async function timeOf(action: () => Promise<unknown>) {
  const start = performance.now();
  await action();
  return performance.now() - start;
}

/** The connected members of the group. */
export async function gather(subject: Subject) {
  const underWay = new Map<string, () => void>();
  const sockets = await Promise.all(
    Array.from({ length: MEMBERS }, (_, member) => subject.connect(member, (id) => underWay.get(id)?.())),
  );

  /** Settles once every member has the message and its sender has the answer; gives each member's delay. */
  async function deliver(member: number) {
    const id = randomUUID();
    const delays: number[] = [];
    const start = performance.now();
    // Registered before the sending, since a receipt can come ahead of the answer. push returns
    // the new length, so the 20th receipt settles the promise.
    const received = new Promise<void>((resolve) =>
      underWay.set(id, () => delays.push(performance.now() - start) === MEMBERS && resolve()),
    );
    await Promise.all([subject.send(member, id), received]);
    underWay.delete(id);
    return delays;
  }

  return {
    async messagesPerSecond(atOnce: number, ms: number) {
      const end = performance.now() + ms;
      let count = 0;
      const keepSending = async (_: unknown, lane: number) => {
        for (; performance.now() < end; count++) await deliver(lane % MEMBERS);
      };
      // Each lane sends again once its last message is delivered, which keeps atOnce under way.
      // Messages begun before the end are still finished and counted, and the time taken covers
      // them. Lanes share the members: lane 25 sends as member 5.
      const took = await timeOf(() => Promise.all(Array.from({ length: atOnce }, keepSending)));
      return (count / took) * 1000;
    },
    /** One message at a time. */
    async delays(messages: number) {
      const delays: number[] = [];
      for (let sent = 0; sent < messages; sent++) delays.push(...(await deliver(sent % MEMBERS)));
      return delays;
    },
    leave() {
      for (const socket of sockets) socket.terminate();
    },
  };
}

async function memoryOf({ process: { child } }: Subject): Promise<NodeJS.MemoryUsage> {
  child.send('measure');
  return (await once(child, 'message'))[0];
}

/** Measured before any load, while the process has no spare memory in which new connections could hide. */
export async function kilobytesPerIdleClient(subject: Subject, clients: number) {
  const before = await memoryOf(subject);
  const sockets = [];
  while (sockets.length < clients) sockets.push(await subject.connect(sockets.length % MEMBERS, () => {}));
  const after = await memoryOf(subject);
  for (const socket of sockets) socket.terminate();
  // Growth in bytes becomes kilobytes per client: 92,160,000 bytes over 900 clients are 100.
  const grown = (part: keyof NodeJS.MemoryUsage) => (after[part] - before[part]) / clients / 1024;
  return { resident: grown('rss'), heap: grown('heapUsed') + grown('external') };
}
