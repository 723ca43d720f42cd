/*
 * Puts five phones of four people through a seeded row of presses, rings, line cuts, failed links
 * and server restarts, and then checks that they all come to rest. Presses are started without
 * waiting, so they overlap with the mishaps of later steps. Once the lines are mended, what the
 * phones show (seenBy) is compared with what the server's records imply (toldBy), until both
 * agree. Last, every call is left, and neither leftovers on a phone nor an open call may remain.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { TestCallSocket } from '../../server/testing';
import type { CallRecord } from '../protocol';
import { type Call, CallingState } from '.';
import { eventually, type Phone, startCallFamily } from './testing/realCalls';

const SEED = Number(process.env.CHAOS_SEED ?? 1);
const RUNS = Number(process.env.CHAOS_RUNS ?? 3);
const STEPS = 120;

/**
 * The state is multiplied and reduced at each draw, and the product stays far below the largest
 * exact integer. The + 1 keeps seed 0 from starting at state 0, where every draw would give 0.
 * Seed 1 starts at 7920 and moves to 382306320, so a first below(2) gives 0.
 */
function randomFrom(seed: number) {
  let state = seed * 7919 + 1;
  const below = (limit: number) => {
    state = (state * 48_271) % 2_147_483_647;
    return state % limit;
  };
  return { below, pick: <Item>(items: Item[]) => items[below(items.length)]! };
}

/** What a person does with the first listed call, which is the one that the app shows. */
function press(call: Call, choice: number) {
  const isRinging = call.state.callingState === CallingState.RINGING;
  if (choice === 0) return call.microphone.toggle();
  if (choice === 1) return call.camera.toggle();
  // With below(9) as the choice, 3 to 8 end here: six draws in nine answer an incoming ring, and
  // do nothing to any other call. Only 2 gets as far as leaving.
  if (choice > 2) return isRinging && !call.isCreatedByMe ? call.join() : undefined;
  return call.leave(
    isRinging ? { reject: true, reason: call.isCreatedByMe ? 'cancel' : 'decline' } : undefined,
  );
}

const seenBy = ({ calls, media }: Phone) => ({
  calls: calls.map(({ cid, state }) => ({
    cid,
    state: state.callingState,
    seats: state.participants
      .map(({ sessionId, publishedTracks }) => `${sessionId} ${publishedTracks}`)
      .sort(),
  })),
  links: media.openPeers.map(({ connectionState, hasFailed }) =>
    hasFailed && media.losesFailedLinks ? 'silent' : connectionState,
  ),
});

function toldBy(records: CallRecord[], { client }: Phone): ReturnType<typeof seenBy> {
  const calls = client.state.calls.map(({ cid }) => {
    const seats = records.find((record) => record.cid === cid)?.seats ?? [];
    return {
      cid,
      state: CallingState.JOINED,
      seats: seats.map(({ session_id, tracks }) => `${session_id} ${tracks}`).sort(),
    };
  });
  // One link is expected for each seat but the phone's own: three seats give two 'connected'. A
  // link that seenBy calls 'silent' can therefore never match.
  return { calls, links: calls.flatMap(({ seats }) => seats.slice(1).map(() => 'connected' as const)) };
}

/**
 * With CHAOS_SEED=40 and CHAOS_RUNS=3 the seeds are 40, 41 and 42.
 */
const seeds = Array.from({ length: RUNS }, (_, run) => SEED + run);

test.each(seeds)(
  'after rings, presses, cuts and restarts in any order all sides agree (seed %i)',
  async (seed) => {
    const { below, pick } = randomFrom(seed);
    const { server, clock, phoneOf, pass } = await startCallFamily();
    const people = [
      await phoneOf('Anna'),
      await phoneOf('Ben'),
      await phoneOf('Cleo'),
      await phoneOf('David'),
    ];
    // The fifth phone joins phones but not people, so that rings and observers take each person
    // once.
    const phones = [...people, await phoneOf(await server.secondPhone(people[0]!.person))];
    // Anna's and Cleo's browsers.
    for (const { media } of [phones[0]!, phones[2]!]) media.losesFailedLinks = true;
    const underWay: Promise<unknown>[] = [];

    const ring = (phone: Phone) =>
      phone.ring(
        people.filter(({ person }) => person.id !== phone.person.id && below(3) > 0),
        below(2) === 0,
      );
    const act = (phone: Phone) => {
      const [call] = phone.calls;
      // Being refused is a normal outcome amid cuts and restarts. Without the catch one refusal
      // would fail the wait for underWay.
      underWay.push(Promise.resolve(call ? press(call, below(9)) : ring(phone)).catch(() => 'refused'));
    };
    const mend = ({ line }: Phone) => {
      line.isDown = false;
      line.release();
    };
    /** Nobody hangs up, and a new app knows nothing of it. */
    async function startAnew(phone: Phone) {
      phone.line.goDown();
      await phone.client.disconnectUser();
      phones[phones.indexOf(phone)] = await phoneOf(phone.person);
    }
    // Six of the fourteen entries mend, so lines do not stay dead for most of the run. A restart
    // needs a second draw and comes in one of three such picks.
    const mishaps: ((phone: Phone) => unknown)[] = [
      startAnew,
      ({ line }) => line.cut(),
      ({ line }) => line.hold(),
      ({ line }) => line.goDown(),
      ({ media }) => media.openPeers[0]?.disconnect(),
      ({ media }) => media.openPeers[0]?.fail(),
      () => clock.advance(below(20) * 1000),
      () => below(3) === 0 && server.restart(),
      ...Array.from({ length: 6 }, () => mend),
    ];
    for (let step = 0; step < STEPS; step++) {
      if (below(2) === 0) act(pick(phones));
      else await pick(mishaps)(pick(phones));
      if (below(2) === 0) await sleep(below(15));
    }

    // Mending comes before the wait, as a press may still be waiting on a line that is down or
    // held.
    phones.forEach(mend);
    await Promise.all(underWay);
    await Promise.all(
      phones.map(({ client }) =>
        client
          .call('default', 'none')
          .get()
          .catch(() => 'connected'),
      ),
    );
    await pass(91);
    // On sockets of their own: asking through a phone would mend one that had missed a record.
    const observers = await Promise.all(people.map(({ person }) => TestCallSocket.connect(server, person)));
    const records = async () => {
      const answers = await Promise.all(observers.map((line) => line.ask('queryCalls', { limit: 100 })));
      return [...new Map(answers.flatMap(({ calls }) => calls).map((call) => [call.cid, call])).values()];
    };
    const expectAgreement = async () => {
      const [seen, known] = [phones.map(seenBy), await records()];
      expect(seen).toEqual(phones.map((phone) => toldBy(known, phone)));
      const listed = seen.flatMap(({ calls }) => calls.map(({ cid }) => cid)).sort();
      // Each seat must be matched by one phone that lists the call: a call with two seats has to
      // appear twice on both sides.
      expect(listed).toEqual(known.flatMap(({ cid, seats }) => seats.map(() => cid)).sort());
    };
    await vi.waitFor(expectAgreement, { timeout: 15_000, interval: 100 });

    for (const call of phones.flatMap(({ calls }) => calls)) await call.leave();
    await eventually(() => phones.flatMap(({ leftovers }) => leftovers)).toEqual([]);
    await eventually(async () => (await records()).filter(({ ended_at }) => !ended_at)).toEqual([]);
    // Guards against an empty success: agreement would also hold if no ring had ever been
    // accepted.
    expect((await records()).some(({ members }) => members.some(({ accepted_at }) => accepted_at))).toBe(
      true,
    );
  },
);
