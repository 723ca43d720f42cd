import { setTimeout as sleep } from 'node:timers/promises';
import { PushReceiver } from '../../server/testing';
import { CallingState, hasAudio } from '.';
import { type CallFamily, eventually, heardIn, startCallFamily } from './testing/realCalls';
import { CALL_TIMING } from './timing';

const { JOINED, OFFLINE, RECONNECTING, RINGING } = CallingState;

const PATIENT = { linkPatience: 60_000 };

type Talk = Awaited<ReturnType<CallFamily['talking']>> & CallFamily;

test.each<[string, (talk: Talk) => unknown]>([
  ['a restart of the server', ({ server }) => server.restart()],
  ["a cut of the caller's socket", ({ anna }) => anna.line.cut()],
  ["a cut of the callee's socket", ({ ben }) => ben.line.cut()],
  ["a change of the caller's address", ({ anna }) => anna.media.peers[0]?.disconnect()],
  ["a change of the callee's address", ({ ben }) => ben.media.peers[0]?.disconnect()],
  ['a switch of network that only the system tells of', ({ ben }) => ben.client.onNetworkSwitch()],
  [
    'a socket that dies without a sign',
    async ({ anna, annas }) => {
      anna.line.hold();
      await eventually(() => annas.state.callingState).toBe(RECONNECTING);
      anna.line.release();
    },
  ],
  [
    'forty seconds without a network',
    async ({ ben, bens, pass }) => {
      ben.client.updateNetworkConnectionStatus({ type: 'offline' });
      ben.line.isDown = true;
      expect(bens.state.callingState).toBe(OFFLINE);
      await pass(40);
      ben.line.isDown = false;
      ben.client.updateNetworkConnectionStatus({ type: 'online' });
    },
  ],
  [
    'the sleep of a laptop for more than a minute',
    async ({ ben, pass }) => {
      ben.line.goDown();
      await pass(80);
      ben.line.isDown = false;
    },
  ],
])('a call goes on through %s, on the same links with new paths', async (_what, happen) => {
  const family = await startCallFamily();
  const talk = await family.talking({ watchInterval: 50, pongLimit: 1000, linkPatience: 60_000 });
  const { anna, ben, annas, bens } = talk;
  const [before] = bens.state.remoteParticipants;
  await happen({ ...family, ...talk });
  const links = () => [anna, ben].flatMap(({ media }) => media.peers);
  await eventually(() => links().map(({ rounds, connectionState }) => rounds > 1 && connectionState)).toEqual(
    ['connected', 'connected'],
  );
  await eventually(() => [annas, bens].map(({ state }) => state.callingState)).toEqual([JOINED, JOINED]);
  await family.pass(30);
  await annas.microphone.toggle();
  await eventually(() => bens.state.remoteParticipants.map(hasAudio)).toEqual([false]);
  expect(bens.state.remoteParticipants[0]?.videoStream).toBe(before?.videoStream);
});

test('a socket outlasts a look at another app, unless it has died in a sleep', async () => {
  const { phoneOf } = await startCallFamily();
  const { client, line } = await phoneOf('Ben', { silenceLimit: 600, wakeLimit: 500, pongLimit: 60_000 });
  const socketsAfterWaking = async () => {
    await sleep(600);
    client.onWake();
    await sleep(700);
    return line.socketsOpened;
  };
  expect(await socketsAfterWaking()).toBe(1);
  line.hold();
  expect(await socketsAfterWaking()).toBe(2);
});

test('media that still flow outlast a long absence of the server, and a mute meanwhile is told afterwards', async () => {
  const { server, talking } = await startCallFamily();
  const { annas, bens } = await talking({ outageLimit: 900, watchInterval: 20, requestLimit: 1000 });
  await server.stop();
  await annas.microphone.disable();
  await expect(annas.get()).rejects.toThrow('No connection');
  await server.start();
  await eventually(() => bens.state.remoteParticipants.map(hasAudio)).toEqual([false]);
});

test('who is still heard keeps the seat, however long the socket stays away', async () => {
  const { talking, pass } = await startCallFamily();
  const { ben, annas, bens } = await talking({ vouchInterval: 10, watchInterval: 20 });
  ben.line.goDown();
  for (let minute = 0; minute < 2; minute += 0.25) {
    await pass(15);
    await sleep(50);
  }
  ben.line.isDown = false;
  await eventually(() => bens.state.callingState).toBe(JOINED);
  expect([heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});

test('a call outlasts one tunnel after another, though the socket was never back between them', async () => {
  const { talking, pass } = await startCallFamily();
  const quick = { statsInterval: 20, silenceLimit: 100, watchInterval: 20, outageLimit: 1000 };
  const { anna, ben, annas, bens } = await talking(quick);
  const links = [anna, ben].map(({ media }) => media.peers[0]!);
  const isLost = () => [annas.state.values.lostSessions.length > 0, bens.state.values.isCutOff];
  ben.line.goDown();
  for (let tunnel = 0; tunnel < 4; tunnel++) {
    for (const link of links) link.disconnect();
    await eventually(isLost).toEqual([true, true]);
    await pass(40);
    await sleep(300);
    for (const link of links) link.heal();
    await eventually(isLost).toEqual([false, false]);
    // What Anna's phone has said of Ben's has then arrived, too.
    await anna.client.queryCalls();
  }
  ben.line.isDown = false;
  await eventually(() => bens.state.callingState).toBe(JOINED);
  expect([heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});

test('once sound comes again, a socket that was opened in the tunnel is not waited for', async () => {
  const { talking } = await startCallFamily();
  const { anna, ben, bens } = await talking({ statsInterval: 20, silenceLimit: 100, returnLimit: 60_000 });
  const links = [anna, ben].map(({ media }) => media.peers[0]!);
  for (const link of links) link.disconnect();
  ben.line.lag = 60_000;
  ben.line.cut();
  await eventually(() => [bens.state.values.isCutOff, ben.line.socketsOpened]).toEqual([true, 2]);
  ben.line.lag = 0;
  for (const link of links) link.heal();
  await eventually(() => bens.state.callingState).toBe(JOINED);
});

test('each side knows whose line is dead until it is back, and that the call broke off when it is not', async () => {
  const { talking, pass } = await startCallFamily();
  const quick = { statsInterval: 20, silenceLimit: 300, watchInterval: 50, outageLimit: 2000 };
  const { anna, ben, annas, bens } = await talking(quick);
  const outages = () =>
    [annas, bens].map(({ state: { values } }) => [values.isCutOff, values.lostSessions.length]);
  const brokenOff: string[] = [];
  for (const { client, person } of [anna, ben])
    client.on('call.broken_off', () => brokenOff.push(person.name));
  const enterTunnel = () => {
    ben.line.goDown();
    for (const { media } of [anna, ben]) media.peers[0]?.disconnect();
  };
  enterTunnel();
  await eventually(outages).toEqual([
    [false, 1],
    [true, 0],
  ]);
  ben.line.isDown = false;
  await eventually(outages).toEqual([
    [false, 0],
    [false, 0],
  ]);
  enterTunnel();
  await eventually(() => annas.state.values.lostSessions.length).toBe(1);
  await pass(91);
  await eventually(() => [...brokenOff].sort()).toEqual(['Anna', 'Ben']);
});

test('when a call breaks off, a ring that waited behind it and is as dead does not seem to go on', async () => {
  const { phoneOf, talking } = await startCallFamily();
  const { anna, ben, bens } = await talking({ statsInterval: 20, outageLimit: 1000, watchInterval: 50 });
  await ben.rings(await (await phoneOf('Cleo')).ring([ben]));
  const remaining: number[] = [];
  ben.client.on('call.broken_off', () => remaining.push(ben.calls.length));
  // A dead socket is found later than the silence.
  ben.line.hold();
  for (const { media } of [anna, ben]) media.peers[0]?.disconnect();
  await sleep(200);
  ben.line.goDown();
  await eventually(() => bens.state.callingState).toBe(CallingState.LEFT);
  expect(remaining).toEqual([0]);
});

test('nothing has broken off when one hangs up as soon as the line is back', async () => {
  const { talking } = await startCallFamily();
  const { anna, ben, annas, bens } = await talking({
    statsInterval: 1000,
    silenceLimit: 200,
    watchInterval: 20,
  });
  const tell = vi.fn();
  anna.client.on('call.broken_off', tell);
  const links = [anna, ben].map(({ media }) => media.peers[0]!);
  anna.line.goDown();
  for (const link of links) link.disconnect();
  await eventually(() => annas.state.values.isCutOff).toBe(true);
  for (const link of links) link.heal();
  await bens.leave();
  anna.line.isDown = false;
  await eventually(() => annas.state.callingState).toBe(CallingState.LEFT);
  expect(tell).not.toHaveBeenCalled();
});

test('a ring outlasts a restart of the server, and an accept made meanwhile counts', async () => {
  const { server, phoneOf, pass } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const call = await anna.ring([ben]);
  const bens = await ben.rings(call);
  await server.restart();
  await anna.client.queryCalls();
  await anna.client.queryCalls();
  await pass(30);
  expect(call.state.callingState).toBe(RINGING);
  await server.stop();
  await Promise.all([bens.join(), server.start()]);
  await eventually(() => [heardIn(call), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});

test('a phone that loses the service stops ringing without declining, and rings again when it is back', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben', { outageLimit: 1000 })];
  const call = await anna.ring([ben]);
  await ben.rings(call);
  ben.line.goDown();
  await eventually(() => ben.leftovers).toEqual([]);
  ben.line.isDown = false;
  await ben.rings(call);
  await ben.join(call);
  await eventually(() => heardIn(call)).toEqual(['Ben']);
});

test('who stays away loses the seat while the others go on, and comes back on new links', async () => {
  const { phoneOf, pass } = await startCallFamily();
  const [anna, ben, cleo] = [await phoneOf('Anna'), await phoneOf('Ben'), await phoneOf('Cleo')];
  const call = await anna.ring([ben, cleo]);
  const [, cleos] = await Promise.all([ben.join(call), cleo.join(call)]);
  await eventually(() => heardIn(call)).toEqual(['Ben', 'Cleo']);
  cleo.line.goDown();
  await pass(51);
  await eventually(() => [heardIn(call), anna.media.openPeers.length]).toEqual([['Ben'], 1]);
  cleo.line.isDown = false;
  await eventually(() => heardIn(call)).toEqual(['Ben', 'Cleo']);
  await eventually(() => [heardIn(cleos), cleo.media.openPeers.length]).toEqual([['Anna', 'Ben'], 2]);
});

test('a phone whose first token could not be had still rings', async () => {
  const { phoneOf, server } = await startCallFamily();
  const [anna, person] = [await phoneOf('Anna'), await server.admit('Ben')];
  vi.spyOn(server, 'refresh').mockRejectedValueOnce(new Error('Something went wrong.'));
  const ben = await phoneOf(person);
  await ben.rings(await anna.ring([ben]));
});

test("a call over a line that takes 3.5 s for each answer rings and runs, at a fifth of the app's times", async () => {
  const { phoneOf } = await startCallFamily();
  const fifth = Object.fromEntries(Object.entries(CALL_TIMING).map(([name, ms]) => [name, ms / 5]));
  const [anna, ben] = await Promise.all([phoneOf('Anna', fifth, 700), phoneOf('Ben', fifth, 700)]);
  const annas = await anna.ring([ben]);
  const bens = await ben.join(await ben.rings(annas));
  await eventually(() => [heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
  expect([anna, ben].map(({ line }) => line.socketsOpened)).toEqual([1, 1]);
  ben.line.cut();
  await eventually(() => bens.state.callingState).toBe(JOINED);
  expect(ben.line.socketsOpened).toBe(2);
});

test('a phone that could not register for rings does so once the service is back', async () => {
  const { phoneOf, server } = await startCallFamily();
  const ben = await phoneOf('Ben');
  ben.client.updateNetworkConnectionStatus({ type: 'offline' });
  await expect(ben.client.addDevice(new PushReceiver('webpush').device)).rejects.toThrow('No connection');
  ben.client.updateNetworkConnectionStatus({ type: 'online' });
  const registered = () => server.server?.context.push.devicesWhere('person_id = ?', ben.person.id);
  await eventually(registered).toMatchObject([{ provider: 'webpush' }]);
});

test.each([
  ['who was called', [false, true]],
  ['who called', [true, false]],
  ['both', [true, true]],
])(
  'where a link that has once failed sends nothing any more, for %s, that link alone is replaced',
  async (_who, loses) => {
    const { phoneOf } = await startCallFamily();
    const [anna, ben, cleo] = [await phoneOf('Anna'), await phoneOf('Ben'), await phoneOf('Cleo')];
    for (const [index, { media }] of [anna, ben].entries()) media.losesFailedLinks = loses[index]!;
    const annas = await anna.ring([ben, cleo]);
    const bens = await ben.join(await ben.rings(annas));
    await eventually(() => heardIn(annas)).toEqual(['Ben']);
    const dead = [anna, ben].map(({ media }) => media.openPeers[0]!);
    const cleos = await cleo.join(annas);
    const all = () => [annas, bens, cleos].map(heardIn);
    await eventually(all).toEqual([
      ['Ben', 'Cleo'],
      ['Anna', 'Cleo'],
      ['Anna', 'Ben'],
    ]);
    const others = [...cleo.media.openPeers];
    // Firefox never answers once the connection is closed.
    const looks = dead.map((link) => vi.spyOn(link, 'getStats').mockReturnValue(new Promise(() => {})));
    await eventually(() => looks.every(({ mock }) => mock.calls.length > 0)).toBe(true);
    for (const link of dead) link.fail();
    await eventually(() => dead.map(({ connectionState }) => connectionState)).toEqual(['closed', 'closed']);
    await eventually(() =>
      [anna, ben, cleo].flatMap(({ media }) => media.openPeers.map(({ connectionState }) => connectionState)),
    ).toEqual(Array(6).fill('connected'));
    await eventually(all).toEqual([
      ['Ben', 'Cleo'],
      ['Anna', 'Cleo'],
      ['Anna', 'Ben'],
    ]);
    expect(cleo.media.openPeers).toEqual(others);
    for (const link of [anna, ben].flatMap(({ media }) => media.openPeers)) link.heardLevel = 0.3;
    await eventually(() =>
      [annas, bens].flatMap(({ state }) => state.remoteParticipants.map(({ isSpeaking }) => isSpeaking)),
    ).toEqual(Array(4).fill(true));
  },
);

test.each([
  ['called', 0],
  ['was called', 1],
])(
  'such a link is replaced at once, too, if it has only just failed when it connects, for who %s',
  async (_who, index) => {
    const { phoneOf } = await startCallFamily();
    const phones = [await phoneOf('Anna', PATIENT), await phoneOf('Ben', PATIENT)] as const;
    const { media } = phones[index]!;
    media.losesFailedLinks = true;
    const findPath = media.delay('path');
    const call = await phones[0].ring([phones[1]]);
    await phones[1].join(await phones[1].rings(call));
    await eventually(() => media.peers[0]?.rounds).toBe(1);
    const [link] = media.peers;
    link?.disconnect();
    await eventually(() => link?.rounds).toBe(2);
    link?.fail();
    findPath();
    await eventually(() => link?.connectionState).toBe('closed');
    await eventually(() =>
      phones.flatMap(({ media: { openPeers } }) => openPeers.map(({ connectionState }) => connectionState)),
    ).toEqual(['connected', 'connected']);
  },
);

test('an offer that was lost is made again', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben', { linkPatience: 50 })];
  const call = await anna.open('default', [ben]);
  anna.line.losesSignals = true;
  const bens = await ben.join(call);
  await eventually(() => anna.line.lostSignals).toContain('offer');
  anna.line.losesSignals = false;
  await eventually(() => [heardIn(call), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});

test('phones connect however slowly one of them answers', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben', { linkPatience: 50 })];
  const call = await anna.open('default', [ben]);
  anna.line.lag = 500;
  const bens = await ben.join(call);
  await eventually(() => [heardIn(call), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});

test('an offer that is sent again, as its answer was lost, brings the paths that were found since', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben', { linkPatience: 50 })];
  const call = await anna.open('default', [ben]);
  ben.line.losesSignals = true;
  const bens = await ben.join(call);
  await eventually(() => ben.line.lostSignals).toContain('answer');
  const [annas, offering] = [anna, ben].map(({ media }) => media.openPeers[0]!);
  const sdp = `${offering!.localDescription?.sdp}\r\na=candidate:1`;
  offering!.localDescription = { type: 'offer', sdp };
  await eventually(() => annas!.remoteDescription?.sdp).toBe(sdp);
  ben.line.losesSignals = false;
  await eventually(() => [heardIn(call), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});
