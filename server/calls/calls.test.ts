import { once } from 'node:events';
import { TestCallSocket, type TestPerson } from '../testing';
import { startFamily } from '../testing/family';
import { MAX_CALLS_AT_ONCE } from './operations';
import { MAX_SEATS } from './rules';

const cid = 'default:family';

async function startRinging(prepare?: (family: Awaited<ReturnType<typeof startFamily>>) => unknown) {
  const family = await startFamily();
  const { server, ann, ben, cleo } = family;
  const { rings, relay } = server.server!.context;
  const log: string[] = [];
  const nameOf = (id?: string) => [ann, ben, cleo].find((person) => person.id === id)?.name ?? 'all';
  rings.on('started', ({ userId }) => log.push(`${nameOf(userId)} rings`));
  rings.on('stopped', ({ userId, outcome }) => log.push(`${nameOf(userId)} ${outcome}`));
  const dismissed: string[] = [];
  const spies = [
    vi.spyOn(relay, 'dismiss').mockImplementation((_cid, userId) => void dismissed.push(nameOf(userId))),
    vi
      .spyOn(relay, 'iceServersFor')
      .mockImplementation(({ userId, host }) => [
        { urls: [`turn:${host}`], username: nameOf(userId), credential: '' },
      ]),
  ];
  onTestFinished(() => {
    for (const spy of spies) spy.mockRestore();
  });
  await prepare?.(family);
  const host = await TestCallSocket.connect(server, ann);
  const members = [ann, ben, cleo].map(({ id }) => ({ user_id: id }));
  const ring = () => host.ask('getOrCreate', { cid, session_id: 'Ann', ring: true, data: { members } });
  await ring();
  async function accept(person: TestPerson, options?: { autoPong: boolean }) {
    const line = await TestCallSocket.connect(server, person, options);
    await line.ask('join', { cid, session_id: person.name });
    return line;
  }
  return { ...family, host, log, dismissed, ring, accept };
}

test('each ring is reported once as it starts and as it stops, also for people without a connection', async () => {
  const { ben, log, ring, accept, clock, host } = await startRinging();
  await ring();
  await accept(ben);
  await clock.advance(60_000);
  expect(log).toEqual(['Ben rings', 'Cleo rings', 'Ben accepted', 'Cleo missed']);
  expect((await host.drain()).record?.ended_at).toBeUndefined();
});

test('a ring to those who blocked the caller rings on unanswered, and reaches nobody', async () => {
  const { log, host, clock, server, ben } = await startRinging(async ({ server, ann, ben, cleo }) => {
    for (const other of [ben, cleo])
      await server.call(other, 'setBlocked', { user_id: ann.id, blocked: true });
  });
  expect(host.record?.members.map(({ ring }) => ring)).toEqual([undefined, 'ringing', 'ringing']);
  expect((await TestCallSocket.connect(server, ben)).all('welcome')[0]?.calls).toEqual([]);
  await clock.advance(60_000);
  expect([log, (await host.drain()).record?.ended_at]).toEqual([[], expect.any(String)]);
});

test('blocking the caller ends the ring at once, for the one who blocks', async () => {
  const { server, ann, ben, log, host } = await startRinging();
  await server.call(ben, 'setBlocked', { user_id: ann.id, blocked: true });
  await host.drain();
  expect(log).toEqual(['Ben rings', 'Cleo rings', 'Ben rejected']);
  expect(host.all('notice')).toMatchObject([{ notice: { type: 'call.rejected', reason: 'decline' } }]);
});

test('one person rings and joins only a few calls at once', async () => {
  const { server, ann, ben } = await startFamily();
  const [anns, bens] = await Promise.all([ann, ben].map((each) => TestCallSocket.connect(server, each)));
  const data = { members: [{ user_id: ann.id }, { user_id: ben.id }] };
  const at = (name: string | number) => ({ cid: `default:${name}`, session_id: `phone-${name}` });
  const ring = (name: string | number) => anns!.ask('getOrCreate', { ...at(name), ring: true, data });
  for (let count = 0; count < MAX_CALLS_AT_ONCE; count++) await ring(count);
  await bens!.ask('getOrCreate', { ...at('family'), data });

  await expect(ring('more')).rejects.toThrow('too many calls');
  await expect(anns!.ask('join', at('family'))).rejects.toThrow('too many calls');
  await expect(ring(0), 'a ring may be sent again').resolves.toEqual({});
  await anns!.ask('leave', { ...at(0), reject: true });
  await anns!.ask('join', at('family'));
});

test('someone who was removed from Vinto does not keep the others from being called', async () => {
  const { log } = await startRinging(({ server, cleo }) => server.remove(cleo));
  expect(log).toEqual(['Ben rings']);
});

test("whom the caller has blocked is not left out of the family's call", async () => {
  const { log, ben, accept } = await startRinging(({ server, ann, ben }) =>
    server.call(ann, 'setBlocked', { user_id: ben.id, blocked: true }),
  );
  await accept(ben);
  expect(log).toEqual(['Ben rings', 'Cleo rings', 'Ben accepted']);
});

test.each([
  ['the same people', true, ['Ann merged', 'Cleo merged'], [cid]],
  ['other people', false, ['Ann missed'], ['default:later', cid]],
])('a ring that is cancelled while an earlier one among %s rings', async (_who, isSame, stops, history) => {
  const { server, ann, ben, cleo, host, log } = await startRinging();
  const bens = await TestCallSocket.connect(server, ben);
  const later = { cid: 'default:later', session_id: 'Ben' };
  const members = (isSame ? [ben, ann, cleo] : [ben, ann]).map(({ id }) => ({ user_id: id }));
  await bens.ask('getOrCreate', { ...later, ring: true, data: { members } });
  log.length = 0;
  await bens.ask('leave', { ...later, reject: true, reason: 'cancel' });
  const { calls } = await host.ask('queryCalls', { limit: 9 });
  expect([log, calls.map((call) => call.cid)]).toEqual([stops, history]);
});

test('the relay serves each person with their own pass, and nobody who is out of the call', async () => {
  const { server, ben, cleo, host, dismissed, accept } = await startRinging();
  const pass = (username: string) => [{ urls: ['turn:vinto.test'], username, credential: '' }];
  const cleos = await TestCallSocket.connect(server, cleo);
  const askForPass = () => cleos.ask('getIceServers', { cid, session_id: 'Cleo' });
  expect((await askForPass()).ice_servers, 'already while it rings').toEqual(pass('Cleo'));
  const bens = await accept(ben);
  expect(dismissed).toEqual([]);
  await cleos.ask('leave', { cid, session_id: 'Cleo', reject: true });
  expect(dismissed.splice(0)).toEqual(['Cleo']);
  await expect(askForPass()).rejects.toThrow('not in this call');
  expect((await host.ask('join', { cid, session_id: 'Ann' })).ice_servers).toEqual(pass('Ann'));
  host.send({ type: 'signal', cid, to: 1, signal: { type: 'offer', sdp: '', round: 1 } });
  await expect.poll(() => bens.all('signal')[0]?.ice_servers).toEqual(pass('Ben'));
  await accept(cleo);
  await server.remove(cleo);
  expect(dismissed).toEqual(['Cleo']);
  await bens.ask('leave', { cid, session_id: 'Ben' });
  expect(dismissed.at(-1)).toBe('all');
});

test('what a lost socket still had on its way does not take the seat from the next one', async () => {
  const { server, ben, host, accept } = await startRinging();
  const lost = await TestCallSocket.connect(server, ben);
  const bens = await accept(ben);
  await host.ask('join', { cid, session_id: 'Ann' });
  await lost.ask('join', { cid, session_id: 'Ben' });
  lost.socket.close();
  host.send({ type: 'signal', cid, to: 1, signal: { type: 'restart' } });
  await expect.poll(() => bens.all('signal')).toHaveLength(1);
});

test('what a lost socket still had on its way rings for nobody who has left since, and brings nobody back', async () => {
  const { server, ben, cleo, host, log, accept } = await startRinging();
  await accept(cleo);
  const lost = await TestCallSocket.connect(server, ben);
  const bens = await accept(ben);
  await bens.ask('leave', { cid, session_id: 'Ben' });
  await expect(lost.ask('join', { cid, session_id: 'Ben' })).rejects.toThrow('You have left');
  expect((await host.drain()).record?.seats.map(({ session_id }) => session_id)).toEqual(['Cleo']);

  log.length = 0;
  const late = { cid: 'default:late', session_id: 'again' };
  await expect(bens.ask('leave', late)).rejects.toThrow('no such call');
  const data = { members: [ben, cleo].map(({ id }) => ({ user_id: id })) };
  await expect(lost.ask('getOrCreate', { ...late, ring: true, data })).rejects.toThrow('You have left');
  expect(log).toEqual([]);
});

test("a busy server does not take a closed socket's late word for one about the phone's next socket", async () => {
  const { server, ben } = await startRinging();
  const { db } = server.server!.context;
  const lost = await TestCallSocket.connect(server, ben);
  const bens = await TestCallSocket.connect(server, ben);
  const workHard = () => {
    const end = performance.now() + 12;
    while (performance.now() < end);
  };
  const work = Array.from({ length: 20 }, () => db.write(workHard, ben.id));
  lost.send({ type: 'request', id: 1, name: 'leave', body: { cid, session_id: 'Ben' } });
  lost.socket.close();
  await Promise.all(work);
  await bens.drain();
  await expect(bens.ask('join', { cid, session_id: 'Ben' })).resolves.toMatchObject({ ice_servers: [{}] });
});

/** Ben has accepted, and his phone dies without a sign. */
async function startDying() {
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  const family = await startRinging();
  const { ben, host, accept, clock } = family;
  const { socket } = await accept(ben, { autoPong: false });
  const isFoundDead = once(socket, 'close');
  async function beSilent(seconds: number) {
    for (let second = 0; second < seconds; second += 3) {
      vi.advanceTimersByTime(3000);
      await clock.advance(3000);
      await host.drain();
    }
  }
  const isOverAfter = async (seconds: number) => {
    await clock.advance(seconds * 1000);
    return (await host.drain()).record?.ended_at !== undefined;
  };
  return { ...family, beSilent, isFoundDead, isOverAfter };
}

test('a phone whose app has started anew is soon out of the call, though its dead socket was found later', async () => {
  const { server, ben, beSilent, isFoundDead, isOverAfter } = await startDying();
  await beSilent(3);
  await TestCallSocket.connect(server, ben, { isNew: true });
  await beSilent(6);
  await isFoundDead;
  expect([await isOverAfter(5), await isOverAfter(2)]).toEqual([false, true]);
});

test('a phone that falls silent is out of the call after ninety seconds, unless another still hears it', async () => {
  const { host, beSilent, isFoundDead, isOverAfter } = await startDying();
  await beSilent(9);
  await isFoundDead;
  expect(await isOverAfter(80)).toBe(false);
  await host.ask('join', { cid, session_id: 'Ann' });
  await host.ask('vouch', { cid, session_id: 'Ann', seats: [1] });
  expect(await isOverAfter(89)).toBe(false);
  expect(await isOverAfter(2)).toBe(true);
});

test('a full call takes nobody more, until somebody leaves', async () => {
  const { server, ann } = await startFamily();
  const line = await TestCallSocket.connect(server, ann);
  const join = (seat: number) => line.ask('join', { cid, session_id: `phone-${seat}` });
  await line.ask('getOrCreate', { cid, session_id: 'phone-0' });
  for (let seat = 0; seat < MAX_SEATS; seat++) await join(seat);
  await expect(join(MAX_SEATS)).rejects.toThrow('The call is full.');
  await expect(join(2), 'who has a seat may come back').resolves.toBeDefined();
  await line.ask('leave', { cid, session_id: 'phone-1' });
  await join(MAX_SEATS);
});
