import { setTimeout as sleep } from 'node:timers/promises';
import { type Call, CallingState, hasAudio } from '.';
import { type CallFamily, eventually, heardIn, type Phone, startCallFamily } from './testing/realCalls';
import { CALL_TIMING } from './timing';

const { JOINED, JOINING, LEFT, RINGING } = CallingState;
const BROKEN = 'broke off';

/** All that a phone is told of dead lines, in order. */
function whatIsTold(phone: Phone) {
  const told: string[] = [];
  const tell = (what: string) => told.at(-1) !== what && told.push(what);
  phone.client.on('call.broken_off', () => tell(BROKEN));
  phone.client.state.calls$.subscribe((calls) => {
    for (const { state } of calls) {
      state.isCutOff$.subscribe((isCutOff) => isCutOff && tell('no connection'));
      state.lostSessions$.subscribe((lost) => {
        const names = state.participants.flatMap(({ sessionId, name }) =>
          lost.includes(sessionId) ? [name] : [],
        );
        if (lost.length > 0) tell(`${names} has no connection`);
      });
    }
  });
  return told;
}

test.each<[string, (family: CallFamily & { anna: Phone; ben: Phone }) => Promise<Phone[]>]>([
  [
    "the caller's, before anybody accepts",
    async ({ anna, ben, pass }) => {
      const call = await ben.rings(await anna.ring([ben]));
      anna.line.goDown();
      await pass(4);
      await call.join();
      return [ben, anna];
    },
  ],
  [
    "the callee's, before the phones are connected",
    async ({ anna, ben }) => {
      ben.media.delay('path');
      anna.media.delay('path');
      const call = await anna.ring([ben]);
      await ben.join(call);
      await eventually(() => call.state.callingState).toBe(JOINED);
      ben.line.goDown();
      return [anna, ben];
    },
  ],
])('a line that dies around the moment of answering is told of: %s', async (_whose, die) => {
  const family = await startCallFamily();
  const quick = { statsInterval: 20, silenceLimit: 200, watchInterval: 50, outageLimit: 2000 };
  const [anna, ben] = [await family.phoneOf('Anna', quick), await family.phoneOf('Ben', quick)];
  const told = new Map([anna, ben].map((phone) => [phone, whatIsTold(phone)]));
  const [waiting, dead] = await die({ ...family, anna, ben });
  await family.pass(4);
  const name = dead!.person.name;
  await eventually(() => told.get(waiting!)).toEqual([`${name} has no connection`]);
  // Nor does the microphone seem to be off.
  expect(waiting!.calls[0]?.state.remoteParticipants.map((each) => [each.name, hasAudio(each)])).toEqual([
    [name, true],
  ]);
  await family.pass(90);
  await eventually(() => [waiting, dead].map((phone) => told.get(phone!))).toEqual([
    [`${name} has no connection`, 'broke off'],
    ['no connection', 'broke off'],
  ]);
  expect([...anna.leftovers, ...ben.leftovers]).toEqual([]);
});

test.each<[string, (phone: Phone) => () => void]>([
  [
    'refuses everything',
    ({ line }) => {
      line.goDown();
      return () => {
        line.isDown = false;
      };
    },
  ],
  [
    'swallows everything',
    ({ line }) => {
      line.hold();
      return () => line.release();
    },
  ],
  [
    'has no network at all',
    ({ client }) => {
      client.updateNetworkConnectionStatus({ type: 'offline' });
      return () => client.updateNetworkConnectionStatus({ type: 'online' });
    },
  ],
])('whoever accepts on a line that %s is in the call as soon as it is back', async (_how, kill) => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben', { requestLimit: 1000 })];
  const annas = await anna.ring([ben]);
  const bens = await ben.rings(annas);
  const mend = kill(ben);
  const joining = bens.join();
  await sleep(1200);
  expect(bens.state.callingState).toBe(JOINING);
  mend();
  await joining;
  await eventually(() => [heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});

type Accept = CallFamily & { annas: Call; bens: Call; ben: Phone };

test.each<[string, (accept: Accept) => unknown, CallingState, string[]]>([
  ['the caller has given up', ({ annas }) => annas.leave({ reject: true, reason: 'cancel' }), LEFT, [BROKEN]],
  ['the ring has run out', ({ pass }) => pass(60), LEFT, [BROKEN]],
  ['the same person has hung up', ({ bens }) => bens.leave(), LEFT, []],
  [
    'another phone has answered',
    async ({ annas, ben, phoneOf, server }) =>
      (await phoneOf(await server.secondPhone(ben.person))).join(annas),
    JOINING,
    [],
  ],
])(
  'an accept on a dead line ends without another ring when %s meanwhile',
  async (_what, happen, next, word) => {
    const family = await startCallFamily();
    const [anna, ben] = [await family.phoneOf('Anna'), await family.phoneOf('Ben')];
    const annas = await anna.ring([ben]);
    const bens = await ben.rings(annas);
    const told = whatIsTold(ben);
    const annasStates: CallingState[] = [];
    annas.state.callingState$.subscribe((state) => annasStates.push(state));
    ben.line.goDown();
    const joining = bens.join().catch(() => 'ended');
    const bensStates: CallingState[] = [];
    // A screen draws only what has come to rest.
    bens.state.callingState$.subscribe(() => queueMicrotask(() => bensStates.push(bens.state.callingState)));
    await happen({ ...family, annas, bens, ben });
    ben.line.isDown = false;
    expect(await joining).toBe('ended');
    await eventually(() => ben.leftovers).toEqual([]);
    expect(bensStates).not.toContain(RINGING);
    // Nothing else on the screen would say why the call is gone.
    await eventually(() => told).toEqual(word);
    await eventually(() => annasStates.slice(0, 2)).toEqual([RINGING, next]);
  },
);

test.each<[string, (phone: Phone, call: Call) => Promise<unknown>]>([
  ['declined', (phone, call) => phone.own(call).leave({ reject: true })],
  ['answered and hung up', async (phone, call) => (await phone.join(call)).leave()],
])(
  'an accept on a dead line takes nobody into a group after they have %s on another phone',
  async (_what, answer) => {
    const { phoneOf, server } = await startCallFamily();
    const [anna, ben, cleo] = [await phoneOf('Anna'), await phoneOf('Ben'), await phoneOf('Cleo')];
    const call = await anna.ring([ben, cleo]);
    await cleo.join(await cleo.rings(call));
    await ben.rings(call);
    ben.line.goDown();
    const joining = ben.join(call).catch(() => 'ended');
    const other = await phoneOf(await server.secondPhone(ben.person));
    await other.rings(call);
    await answer(other, call);
    await other.client.queryCalls();
    ben.line.isDown = false;
    expect(await joining).toBe('ended');
    expect(ben.leftovers).toEqual([]);
  },
);

test.each<
  [string, (family: CallFamily & { call: Call; ben: Phone }) => Promise<unknown> | undefined, string[]]
>([
  ['only rang', () => undefined, []],
  ['was accepted', async ({ call, ben }) => void ben.join(call).catch(() => 'ended'), [BROKEN]],
  [
    'was accepted, and then answered on another phone',
    async ({ call, ben, phoneOf, server }) => {
      ben.join(call).catch(() => 'ended');
      await (await phoneOf(await server.secondPhone(ben.person))).join(call);
    },
    [],
  ],
])('a call that %s on a dead line ends with a word only where it is needed', async (_what, act, word) => {
  const family = await startCallFamily();
  const quick = { silenceLimit: 200, watchInterval: 50 };
  const [anna, ben] = [await family.phoneOf('Anna'), await family.phoneOf('Ben', quick)];
  const call = await anna.ring([ben]);
  await ben.rings(call);
  const told = whatIsTold(ben);
  const arrive = ben.line.strand();
  ben.line.hold();
  await act({ ...family, call, ben });
  await eventually(() => told).toEqual(['no connection']);
  await call.leave({ reject: true, reason: 'cancel' });
  await anna.client.queryCalls();
  ben.line.release();
  await eventually(() => ben.leftovers).toEqual([]);
  expect(told).toEqual(['no connection', ...word]);
  arrive();
});

test('nobody is told of a dead line for a slow one, and whoever has a slow one learns that the other is dead', async () => {
  const { clock, phoneOf } = await startCallFamily();
  // Half the app's times, and a round trip of more than three seconds. A busy machine adds up to half a second.
  const half = Object.fromEntries(Object.entries(CALL_TIMING).map(([name, ms]) => [name, ms / 2]));
  const lag = 1625;
  const ticking = setInterval(() => void clock.advance(400), 200);
  onTestFinished(() => clearInterval(ticking));
  const [anna, ben] = await Promise.all([phoneOf('Anna', half, lag), phoneOf('Ben', half, lag)]);
  const told = [anna, ben].map(whatIsTold);
  const findPath = ben.media.delay('path');
  const annas = await anna.ring([ben]);
  const bens = await ben.join(await ben.rings(annas));
  await sleep(7500);
  findPath();
  await eventually(() => [heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
  // With several pings under way there would be an answer every second.
  ben.line.lag = 0;
  await sleep(2 * lag);
  ben.line.lag = lag;
  await sleep(2 * lag);
  expect(told).toEqual([[], []]);
  // Without a sign, like the sound.
  anna.line.hold();
  await sleep(lag);
  for (const { media } of [anna, ben]) media.peers[0]?.disconnect();
  await sleep(7500);
  expect(told).toEqual([['no connection'], ['Anna has no connection']]);
}, 60_000);

test('an accept that the service has heard, and whose answer was lost, ends with a word as well', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const annas = await anna.ring([ben]);
  const bens = await ben.rings(annas);
  const told = whatIsTold(ben);
  ben.line.hold();
  const joining = bens.join().catch(() => 'ended');
  await eventually(() => annas.state.callingState).toBe(JOINED);
  ben.line.goDown();
  ben.line.lose();
  await annas.leave();
  await anna.client.queryCalls();
  ben.line.isDown = false;
  expect(await joining).toBe('ended');
  await eventually(() => told).toEqual([BROKEN]);
  expect(ben.leftovers).toEqual([]);
});

test.each<[string, (phone: Phone, call: Call) => Promise<unknown>, string[]]>([
  ['declined', (phone, call) => phone.own(call).leave({ reject: true, reason: 'decline' }), []],
  ['answered, and had nobody to talk to', async (phone, call) => (await phone.join(call)).leave(), [BROKEN]],
])(
  'a caller on a dead line whose ring was %s learns that it broke off only if it did',
  async (_what, act, word) => {
    const { phoneOf } = await startCallFamily();
    const quick = { silenceLimit: 200, watchInterval: 50 };
    const [anna, ben] = [await phoneOf('Anna', quick), await phoneOf('Ben')];
    const annas = await anna.ring([ben]);
    await ben.rings(annas);
    const told = whatIsTold(anna);
    anna.line.hold();
    await eventually(() => told).toEqual(['no connection']);
    await act(ben, annas);
    await ben.client.queryCalls();
    anna.line.release();
    await eventually(() => anna.leftovers).toEqual([]);
    expect(told).toEqual(['no connection', ...word]);
  },
);
