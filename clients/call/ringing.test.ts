/*
 * Plays whole calls between fake phones and a running server, from the press of the ring button
 * until nothing of the call is left. A test starts its own family, opens phones in it, rings, and
 * then disturbs lines, devices or time before it looks at both ends. What travels over a socket
 * arrives some time later, so such results are polled with `eventually`, while a plain `expect`
 * claims that something already holds at that moment. Sockets and links break separately: `line`
 * is the way to the server, `media.peers` are the links between phones. `leftovers` must come out
 * empty wherever a phone should have let go of a call.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import WebSocket from 'ws';
import type { TestPerson } from '../../server/testing';
import { type Call, CallingState, type CallRejectedEvent, DravelVideoClient, hasVideo } from '.';
import { FakeMedia } from './testing';
import { type CallFamily, eventually, heardIn, type Phone, startCallFamily } from './testing/realCalls';

const { RINGING, JOINING, JOINED, LEFT } = CallingState;

test('a ring opens only the devices of the caller, who joins when it is accepted', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const annas = await anna.ring([ben]);
  const bens = await ben.rings(annas);
  expect([anna.calls, annas.isCreatedByMe, ben.calls, bens.isCreatedByMe]).toEqual([
    [annas],
    true,
    [bens],
    false,
  ]);
  // Ringing opens the caller's camera and microphone, while the phone that is rung must not open
  // anything before its user accepts.
  expect([anna.media.running, ben.media.running]).toEqual([['camera', 'microphone'], []]);
  // A function, so that the number of links is counted afresh at each poll and can be compared
  // again after the join.
  const links = () => [anna, ben].map(({ media }) => media.peers.length);
  // Each looks for its way to the relay meanwhile.
  await eventually(links).toEqual([1, 1]);

  const states: CallingState[] = [];
  // The ring is already out here, and yet RINGING is expected first in the list: a subscriber is
  // told the present state at once.
  annas.state.callingState$.subscribe((state) => states.push(state));
  // Switched before the join, so that Ben enters with his microphone alone. That is why Anna sees
  // no video of him below, while he sees hers.
  await bens.camera.toggle();
  await bens.join();
  await eventually(() => [heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
  await eventually(() => bens.state.remoteParticipants.map(hasVideo)).toEqual([true]);
  expect(annas.state.remoteParticipants.map(hasVideo)).toEqual([false]);
  expect([annas.ringing, bens.ringing, ben.media.running]).toEqual([true, true, ['microphone']]);
  // Still one link for each phone: accepting goes on with the link that was made during the ring
  // and adds no second.
  expect(links()).toEqual([1, 1]);

  // Hanging up twice at once, as with a double press, must resolve both times, and Anna's phone
  // must pass through LEFT only once.
  await Promise.all([bens.leave(), bens.leave()]);
  await eventually(() => states).toEqual([RINGING, JOINING, JOINED, LEFT]);
  await expect(bens.join()).rejects.toThrow('The call has ended.');
  expect([...anna.leftovers, ...ben.leftovers]).toEqual([]);
});

test('a ring shows at the press, also on a line that takes seconds, and can be given up at once', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  anna.line.lag = 1000;
  // Made by hand and not with `anna.ring`, because the test needs the call itself while the
  // request is still under way.
  const call = anna.client.call('default', 'slow');
  // The server has not answered when the members are checked below, so Ben's name can come only
  // from here.
  const people = [{ id: ben.person.id, name: 'Ben' }];
  const members = [anna, ben].map(({ person }) => ({ user_id: person.id }));
  const ring = () => call.getOrCreate({ ring: true, data: { members }, people });
  // Not awaited: the checks that follow run in the same turn, before an answer could arrive, and
  // so prove that the ring shows without one.
  const ringing = ring();
  expect([anna.calls, call.ringing, call.isCreatedByMe, call.state.callingState]).toEqual([
    [call],
    true,
    true,
    RINGING,
  ]);
  expect(call.state.members.map(({ user }) => user.name)).toContain('Ben');
  await call.leave({ reject: true, reason: 'cancel' });
  expect(anna.calls).toEqual([]);
  // The request of a ring that was given up must still settle without an error.
  await ringing;
  await eventually(() => [call, ben.own(call)].every(({ state }) => state.endedAt)).toBe(true);
  expect([...anna.leftovers, ...ben.leftovers]).toEqual([]);
  // An id serves for one ring. Ringing again with the same call is refused, and the refusal must
  // leave nothing open either.
  await expect(ring()).rejects.toThrow('started before');
  expect(anna.leftovers).toEqual([]);
});

// Each row breaks a line in its own way and returns the function that mends it, so that the test
// body can do both without knowing how.
test.each<[string, (line: Phone['line']) => () => void]>([
  [
    'that was cut',
    (line) => {
      line.goDown();
      return () => {
        line.isDown = false;
      };
    },
  ],
  [
    'that died without a sign',
    (line) => {
      line.hold();
      return () => line.release();
    },
  ],
])(
  'whoever rings, or is rung, on a line %s is told so, and it rings on once the line is back',
  async (_how, kill) => {
    const { phoneOf } = await startCallFamily();
    // The service counts as lost after `silenceLimit` plus one round trip. With 200 and a round
    // trip of 30 ms that is 230 ms of silence, looked for every 50 ms, so the test need not wait
    // long.
    const quick = { silenceLimit: 200, watchInterval: 50 };
    const [anna, ben] = [await phoneOf('Anna', quick), await phoneOf('Ben', quick)];
    const isCutOff = ({ calls }: Phone) => calls.map(({ state }) => state.values.isCutOff);
    const mendAnnas = kill(anna.line);
    // Awaited only after the line is mended, since no answer can come before. The request stays
    // pending meanwhile and goes out on the next healthy socket.
    const ringing = anna.ring([ben]);
    // The press alone does not count as cut off; the phone says so only once the watch has found
    // the line silent.
    expect(isCutOff(anna)).toEqual([false]);
    await eventually(() => isCutOff(anna)).toEqual([true]);
    mendAnnas();
    await ben.rings(await ringing);
    await eventually(() => isCutOff(anna)).toEqual([false]);
    const mendBens = kill(ben.line);
    await eventually(() => isCutOff(ben)).toEqual([true]);
    mendBens();
    await eventually(() => isCutOff(ben)).toEqual([false]);
    expect(ben.calls[0]?.state.callingState).toBe(RINGING);
  },
);

test('a ring that is given up on a dead line reaches nobody once the line is back', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  anna.line.goDown();
  const ringing = anna.ring([ben]);
  // Taken from the list, because the promise of the ring has not settled on a dead line.
  await anna.calls[0]?.leave({ reject: true, reason: 'cancel' });
  await ringing;
  anna.line.isDown = false;
  // Requests go out in the order in which they were made. If the ring were still pending, it would
  // reach the server before this query and show up in the answer.
  expect((await anna.client.queryCalls()).calls).toEqual([]);
  expect((await ben.client.queryCalls()).calls).toEqual([]);
  expect(anna.leftovers).toEqual([]);
});

// The two ways in which a ring is over for its caller: by their own hand, or by the error after
// `requestLimit`, here half a second.
test.each<[string, (ringing: Promise<Call>, anna: Phone) => unknown]>([
  ['has given up', (_ringing, anna) => anna.calls[0]?.leave({ reject: true, reason: 'cancel' })],
  ['was told that it did not start', (ringing) => expect(ringing).rejects.toThrow('No connection')],
])('a ring that a lost socket still had on its way reaches nobody once its caller %s', async (_what, end) => {
  const { phoneOf, pass } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna', { requestLimit: 500 }), await phoneOf('Ben')];
  // What Anna sends from now on is stuck on its way, until `arrive` delivers it.
  const arrive = anna.line.strand();
  await end(anna.ring([ben]), anna);
  anna.line.cut();
  // An answer proves that the new socket is in use before the old one's frames arrive. In the
  // other order the test would not show that a late ring is turned away.
  await anna.client.queryCalls();
  arrive();
  await pass(0);
  expect((await ben.client.queryCalls()).calls).toEqual([]);
  expect([...anna.leftovers, ...ben.leftovers]).toEqual([]);
});

test('a group rings on until the last one declines, and the caller learns each reason', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben, cleo] = [await phoneOf('Anna'), await phoneOf('Ben'), await phoneOf('Cleo')];
  const rejections: CallRejectedEvent[] = [];
  anna.client.on('call.rejected', (event) => rejections.push(event));
  const call = await anna.ring([ben, cleo]);
  await (await ben.rings(call)).leave({ reject: true, reason: 'busy' });
  await eventually(() => rejections).toMatchObject([
    { call_cid: call.cid, reason: 'busy', call: { created_by: { id: anna.person.id } } },
  ]);
  // One refusal out of two does not end it: Cleo's phone still rings.
  expect(call.state.callingState).toBe(RINGING);
  // Without a reason the caller is told `decline`, as the last line checks.
  await (await cleo.rings(call)).leave({ reject: true });
  await eventually(() => anna.leftovers).toEqual([]);
  expect(rejections[1]?.reason).toBe('decline');
});

/**
 * All that a row of the table below may need: both phones with their calls, and the family's
 * server and clock.
 */
type Talk = Awaited<ReturnType<CallFamily['talking']>> & CallFamily;

test.each<[string, (talk: Talk) => unknown]>([
  ['the host ends it', ({ annas }) => annas.endCall()],
  ['one signs out', ({ server, ben }) => server.api('signout', ben.person.session, {})],
  ['one is removed', ({ server, ben }) => server.remove(ben.person)],
  ["one's client is disconnected", ({ ben }) => ben.client.disconnectUser()],
  [
    'one hangs up without a connection',
    async ({ ben, bens }) => {
      ben.line.goDown();
      await bens.leave();
      // Checked while the line is still down: hanging up must free the phone without the server's
      // help. Anna learns of it after the line is back.
      expect(ben.leftovers).toEqual([]);
      ben.line.isDown = false;
    },
  ],
  [
    'one loses the network for good',
    async ({ ben, pass }) => {
      ben.line.goDown();
      // The loss of the socket alone would not do, since a call goes on over its link without the
      // service. Both have to be gone.
      ben.media.peers[0]?.disconnect();
      await pass(91);
    },
  ],
  [
    'the server and the link are both gone',
    async ({ server, anna, ben }) => {
      await server.stop();
      for (const { media } of [anna, ben]) media.peers[0]?.disconnect();
    },
  ],
])('nothing of a call stays on either phone when %s', async (_how, end) => {
  const family = await startCallFamily();
  // The server can end nothing once it has stopped, so the phones must give up by themselves.
  // These limits make that take about a second.
  const talk = await family.talking({ outageLimit: 1000, watchInterval: 50 });
  await end({ ...family, ...talk });
  await eventually(() => [...talk.anna.leftovers, ...talk.ben.leftovers]).toEqual([]);
  expect([talk.annas.state.callingState, talk.bens.state.participants]).toEqual([LEFT, []]);
});

test.each(['rang', 'talked'])(
  'whoever calls again after their app died while it %s is heard at once',
  async (when) => {
    const { phoneOf, pass } = await startCallFamily();
    const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
    const old = await ben.rings(await anna.ring([ben]));
    if (when === 'talked') await old.join();
    // The line goes down without a word of leaving, as when an app dies, so the server still holds
    // the old call when the same person comes back.
    anna.line.goDown();
    await pass(0);
    const again = await phoneOf(anna.person);
    const call = await again.ring([ben]);
    // The new call must take the place of the old one, not stand beside it, whether Ben was still
    // being rung or already talking.
    await eventually(() => ben.calls.map(({ cid }) => cid)).toEqual([call.cid]);
    await ben.join(call);
    await eventually(() => heardIn(call)).toEqual(['Ben']);
  },
);

test('an app that starts anew is soon out of the call in which it died', async () => {
  const { phoneOf, talking, pass } = await startCallFamily();
  const { anna, bens } = await talking();
  anna.line.goDown();
  await pass(0);
  await phoneOf(anna.person);
  // Eleven seconds after the restart the old call still stands, and the twelfth ends it. The time
  // between is for a window that is only changing sockets.
  await pass(11);
  expect(bens.state.endedAt).toBeUndefined();
  await pass(1);
  await eventually(() => bens.state.endedAt).toBeDefined();
});

test('a call in another window or on another phone goes on when one starts the app again, and calls from there', async () => {
  const { phoneOf, server, talking, pass } = await startCallFamily();
  const { anna, annas, bens } = await talking();
  const cleo = await phoneOf('Cleo');
  // Once from another window of the same phone and once from a second phone: neither may cost Anna
  // the call she is in.
  for (const person of [anna.person, await server.secondPhone(anna.person)])
    await cleo.rings(await (await phoneOf(person)).ring([cleo]));
  // The ring goes out on the new socket before the phone has taken its seat again.
  anna.line.cut();
  await anna.ring([cleo]);
  // A window that is between two sockets comes back in time.
  anna.line.goDown();
  await pass(0);
  await phoneOf(anna.person);
  // Four seconds is within the twelve that the test before this one measures, so this window
  // returns in time to keep its seat.
  await pass(4);
  anna.line.isDown = false;
  await eventually(() => annas.state.callingState).toBe(JOINED);
  // Well past those twelve seconds, to show that the seat was really kept and the end not merely
  // put off.
  await pass(30);
  expect([heardIn(annas), heardIn(bens)]).toEqual([['Ben'], ['Anna']]);
});

test('another window that is between two sockets loses neither its ring nor a call in which it is heard', async () => {
  const { phoneOf, talking, pass } = await startCallFamily();
  const { anna, annas, ben, bens } = await talking({ vouchInterval: 10 });
  const cleo = await phoneOf('Cleo');
  const ringing = await phoneOf(anna.person);
  const ring = await ringing.ring([cleo]);
  // Both windows lose their sockets, but only the one that rings comes back in time. For the
  // other, Ben's phone has to speak.
  for (const { line } of [anna, ringing]) line.goDown();
  await pass(0);
  await phoneOf(anna.person);
  await pass(4);
  ringing.line.isDown = false;
  // Awaiting an answer makes sure that the new socket is up before more time passes.
  await ringing.client.queryCalls();
  // Ben's phone says that it hears hers.
  await ben.client.queryCalls();
  // Real time, not the family's clock: with a `vouchInterval` of 10 ms it leaves Ben's phone room
  // to vouch several times before the thirty seconds pass.
  await sleep(100);
  await pass(30);
  anna.line.isDown = false;
  await eventually(() => annas.state.callingState).toBe(JOINED);
  expect([cleo.own(ring).state.callingState, heardIn(bens)]).toEqual([RINGING, ['Anna']]);
});

test('whoever calls again from another phone is heard, unless somebody else is still in the old call', async () => {
  const { phoneOf, server } = await startCallFamily();
  // Only Ben gets the short limits, since it is his phone that must notice that Anna's old session
  // is gone.
  const quick = { statsInterval: 20, silenceLimit: 200, watchInterval: 50 };
  const [anna, ben, cleo] = [await phoneOf('Anna'), await phoneOf('Ben', quick), await phoneOf('Cleo')];
  const old = await anna.ring([ben, cleo]);
  const bens = await ben.join(old);
  await eventually(() => heardIn(bens)).toEqual(['Anna']);
  const cleos = await cleo.join(old);
  await eventually(() => heardIn(bens)).toEqual(['Anna', 'Cleo']);
  anna.line.goDown();
  // Ben's first link is the one to Anna, who was in the call before Cleo. His link to Cleo stays.
  ben.media.peers[0]?.disconnect();
  const again = await (await phoneOf(await server.secondPhone(anna.person))).ring([ben]);
  await eventually(() => bens.state.values.lostSessions).toEqual([old.state.localParticipant?.sessionId]);
  await sleep(200);
  // Cleo is still in the old call, so Ben keeps it and Anna's new one merely rings beside it. Once
  // Cleo leaves, nobody holds him there and the old call goes.
  expect(ben.calls).toEqual([bens, await ben.rings(again)]);
  await cleos.leave();
  await eventually(() => ben.calls).toEqual([ben.own(again)]);
  // The new call is only ringing, so the devices of the old one must be closed by now.
  expect(ben.media.running).toEqual([]);
});

test('a ring ends when it is cancelled, after a minute, and when its caller is gone', async () => {
  const { phoneOf, pass } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const cancelled = await anna.ring([ben]);
  await ben.rings(cancelled);
  await cancelled.leave({ reject: true, reason: 'cancel' });
  await eventually(() => ben.calls).toEqual([]);

  // `pass` counts in seconds: after 45 the ring still stands, and with 15 more it has lasted its
  // minute and ends on both phones.
  await ben.rings(await anna.ring([ben]));
  await pass(45);
  // A round trip gives an end that was sent too early the time to arrive, so that the next check
  // cannot pass by being too quick.
  await ben.client.queryCalls();
  expect(ben.calls).toHaveLength(1);
  await pass(15);
  await eventually(() => [...anna.leftovers, ...ben.leftovers]).toEqual([]);

  await ben.rings(await anna.ring([ben]));
  anna.line.goDown();
  // Far short of the minute, so it is the caller's lost connection that ends this ring and not its
  // age.
  await pass(17);
  await eventually(() => ben.calls).toEqual([]);
});

test('a ring whose caller was told that it failed does not go on ringing', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna', { requestLimit: 1000 }), await phoneOf('Ben')];
  anna.line.hold();
  // The expectation is attached at once, so that the rejection does not go unhandled while the
  // test waits for Ben's phone.
  const failed = expect(anna.ring([ben])).rejects.toThrow('No connection');
  // The ring does get through: what the held line keeps from Anna is the answer. So her phone
  // reports a failure while Ben's is ringing.
  await eventually(() => ben.calls.length).toBe(1);
  await failed;
  anna.line.release();
  // When a request runs out of time, the service changes its socket if it seemed healthy, because
  // whatever the request took on the server lasts as long as that socket.
  await eventually(() => ben.leftovers).toEqual([]);
  expect(anna.leftovers).toEqual([]);
});

test('of two phones of one person that accept together one gets the call, and the other lets go', async () => {
  const { phoneOf, server } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const tablet = await phoneOf(await server.secondPhone(ben.person));
  const annasTablet = await phoneOf(await server.secondPhone(anna.person));
  const call = await anna.ring([ben]);
  const ringing = [await ben.rings(call), await tablet.rings(call)];
  // One of the two must fail, so the outcomes are collected and not thrown.
  const outcomes = await Promise.allSettled(ringing.map((each) => each.join()));
  // The phones stand in the same order as `ringing`. If the tablet is refused, the index is 1 and
  // picks the tablet; if nobody is, it is -1, `loser` is undefined and the last check fails.
  const loser = [ben, tablet][outcomes.findIndex(({ status }) => status === 'rejected')];
  await eventually(() => heardIn(call)).toEqual(['Ben']);
  expect([loser?.leftovers, annasTablet.leftovers]).toEqual([[], []]);
});

test('a phone that only leaves a ring does not decline it for the others', async () => {
  const { phoneOf, server } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const call = await anna.ring([ben]);
  // Without `reject` this lets go of the ring on this phone only. The tablet, which connects
  // later, must therefore still be rung.
  await (await ben.rings(call)).leave();
  await ben.client.queryCalls();
  const lateTablet = await phoneOf(await server.secondPhone(ben.person));
  expect([ben.calls.length, lateTablet.calls.length]).toEqual([0, 1]);
});

test('an accept that crosses the cancel fails and opens nothing for good', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const call = await anna.ring([ben]);
  const bens = await ben.rings(call);
  // Holds back the camera until `allowCamera` is called, as when the user is slow to answer the
  // browser's question.
  const allowCamera = ben.media.delay('camera');
  ben.line.hold();
  await call.leave({ reject: true, reason: 'cancel' });
  // The answer shows that the server has dealt with the cancel before Ben accepts, while his held
  // line keeps the news from him.
  await anna.client.queryCalls();
  const joining = bens.join();
  ben.line.release();
  await expect(joining).rejects.toThrow('The call has ended.');
  allowCamera();
  // The camera is granted only after the join has failed. Both devices were captured in the end,
  // and neither may stay open.
  await eventually(() => ben.media.captured.length).toBe(2);
  expect(ben.leftovers).toEqual([]);
});

test('two who call each other at once end up in one call, each with the camera they chose', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  // The second argument is the choice of camera: Anna rings with it, Ben without.
  await Promise.all([anna.ring([ben], true), ben.ring([anna], false)]);
  await eventually(() => [anna, ben].map(({ calls }) => calls.map(heardIn))).toEqual([[['Ben']], [['Anna']]]);
  // Ben's side looks at what was ever captured, not at what runs now, so that a camera opened for
  // a moment would be noticed too.
  expect([anna.media.running, ben.media.captured.some(({ device }) => device === 'camera')]).toEqual([
    ['camera', 'microphone'],
    false,
  ]);
  for (const { client, calls } of [anna, ben]) expect((await client.queryCalls()).calls).toEqual(calls);
});

test('a call that comes in while the user starts another takes its place, and nobody is heard unseen', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben, cleo] = [await phoneOf('Anna'), await phoneOf('Ben'), await phoneOf('Cleo')];
  const shown = await ben.rings(await anna.ring([ben]));
  const hidden = await ben.ring([cleo]);
  // Ben's own ring must end for Cleo as well, or she could accept a call that Ben no longer sees.
  await eventually(() => cleo.own(hidden).state.endedAt).toBeDefined();
  expect([ben.calls, ben.media.running, cleo.leftovers]).toEqual([[shown], [], []]);
});

test('a call that is joined before its ring has arrived is told anew to those who watch the list', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  const flags: boolean[][] = [];
  ben.client.state.calls$.subscribe((calls) => flags.push(calls.map(({ ringing }) => ringing)));
  ben.line.hold();
  const joining = ben.join(await anna.ring([ben]));
  ben.line.release();
  await joining;
  // Nothing at first, then the call joined without a known ring, then the same call once its ring
  // is in. The list holds the same call both times, so only a fresh notice lets watchers see the
  // changed flag.
  expect(flags).toEqual([[], [false], [true]]);
});

test('a second call waits behind the running one, and rings on after it', async () => {
  const { phoneOf, talking } = await startCallFamily();
  const { ben, bens } = await talking();
  const second = await ben.rings(await (await phoneOf('Cleo')).ring([ben]));
  expect(ben.calls).toEqual([bens, second]);
  await bens.leave();
  expect([ben.calls, second.state.callingState, ben.media.running]).toEqual([[second], RINGING, []]);
});

test('an accept that is refused returns to the ring, and can be pressed again', async () => {
  const { phoneOf } = await startCallFamily();
  const [anna, ben] = [await phoneOf('Anna'), await phoneOf('Ben')];
  // Five open calls are as many as Ben may have here, so accepting Anna's would be the sixth.
  const others = await Promise.all(Array.from({ length: 5 }, () => ben.open('default', [])));
  const call = await ben.rings(await anna.ring([ben]));
  await expect(call.join()).rejects.toThrow('too many calls');
  expect(call.state.callingState).toBe(RINGING);
  for (const other of others) await other.leave();
  // Neither the refused accept nor the calls just left may keep a device open while the phone is
  // back to ringing.
  expect(ben.media.running).toEqual([]);
  await call.join();
  await eventually(() => heardIn(call)).toEqual(['Anna']);
});

test('past calls are listed newest first with who answered, for thirty days, and without removed people', async () => {
  const { phoneOf, talking, server, clock } = await startCallFamily();
  const { anna, ben, annas } = await talking();
  await annas.leave();
  const cleo = await phoneOf('Cleo');
  // Sets the two calls five seconds apart, so that their order is certain and a query can start
  // between them.
  await clock.advance(5000);
  const missed = await cleo.ring([anna]);
  await server.remove(cleo.person);
  // Without an argument it asks from 1970 on, which leaves the server's own thirty days as the
  // only limit.
  const list = async (since = new Date(0)) => {
    const filter_conditions = {
      members: { $in: [anna.person.id] },
      created_at: { $gte: since.toISOString() },
    };
    const { calls } = await anna.client.queryCalls({ filter_conditions });
    return calls.map(({ cid, state }) => [
      cid,
      state.members.length,
      Object.keys(state.session!.accepted_by),
    ]);
  };
  // Cleo was removed, so her call has one member left, and nobody accepted it. The older one has
  // both members, and Ben as the one who answered.
  expect(await list()).toEqual([
    [missed.cid, 1, []],
    [annas.cid, 2, [ben.person.id]],
  ]);
  // The lower bound is inclusive: it takes in the call made at that very moment and leaves out the
  // one five seconds older.
  expect(await list(missed.state.createdAt)).toHaveLength(1);
  expect(anna.calls).toEqual([]);
  await clock.advance(29 * 86_400_000);
  expect(await list()).toHaveLength(2);
  // Day 29 still lists both calls, and one more day removes even the newer one.
  await clock.advance(86_400_000);
  expect(await list()).toEqual([]);
});

test('whoever was not let in learns that when they ring, and is let in later all the same', async () => {
  const { server, apiKey } = await startCallFamily();
  const user = await server.admit('Anna');
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const tokenProvider = vi.fn(() => Promise.reject<string>(new Error('You have not been let in.')));
  const options = { baseURL: server.url, WebSocket, timing: { requestLimit: 500 } };
  const client = new DravelVideoClient({ apiKey, user, tokenProvider, options });
  onTestFinished(async () => {
    await client.disconnectUser();
    warn.mockRestore();
  });
  // The caller must read the token source's own message here. A request that times out gives the
  // general `No connection` only if the source has refused nothing.
  await expect(client.queryCalls()).rejects.toThrow('You have not been let in.');
  tokenProvider.mockImplementation(async () => user.chatToken);
  // The client has to recover on its own. A query that fails meanwhile is turned into undefined,
  // so that polling goes on until the empty list arrives.
  await eventually(() => client.queryCalls().catch(() => {})).toEqual({ calls: [] });
});

test("the shared client is one user's: the next person on the phone ends it and its call", async () => {
  const { phoneOf, server, apiKey } = await startCallFamily();
  const [anna, ben, cleo] = [await server.admit('Anna'), await server.admit('Ben'), await phoneOf('Cleo')];
  const media = new FakeMedia();
  // `owner` is whose token is handed over. It differs from `user` only in the last check, where
  // Anna's name comes with Ben's token and must be refused.
  const sharedFor = (user: TestPerson, owner = user) =>
    DravelVideoClient.getOrCreateInstance({
      apiKey,
      user,
      tokenProvider: async () => owner.chatToken,
      options: { baseURL: server.url, WebSocket, media },
    });
  // The shared client outlives a test unless it is ended, and would then be met by the next one
  // that asks for it.
  onTestFinished(() => DravelVideoClient.sharedInstance?.disconnectUser());
  const annas = sharedFor(anna);
  expect(sharedFor(anna)).toBe(annas);
  const call = await cleo.ring([{ person: anna }]);
  await annas.call('default', call.id).join();
  await eventually(() => heardIn(call)).toEqual(['Anna']);

  expect(sharedFor(ben)).not.toBe(annas);
  // Checked without waiting: by the time the next person has their client, the one before must
  // already have lost its calls, its user and its devices.
  expect([annas.state.calls, annas.state.connectedUser, media.running]).toEqual([[], undefined, []]);
  await expect(annas.queryCalls()).rejects.toThrow('not connected');
  await eventually(() => cleo.leftovers).toEqual([]);
  await expect(sharedFor(anna, ben).queryCalls()).rejects.toThrow('not connected');
});

test('a ring on a phone that has not been connected yet waits for its first connection', async () => {
  const client = new DravelVideoClient({
    apiKey: 'key',
    user: { id: 'anna' },
    // Fails as `fetch` does without a network, so this client never gets as far as a socket and
    // needs no server.
    tokenProvider: () => Promise.reject(new TypeError('Failed to fetch')),
    options: { media: new FakeMedia(), timing: { firstRetry: 10, outageLimit: 50, watchInterval: 20 } },
  });
  onTestFinished(() => client.disconnectUser());
  // Twice the `outageLimit` of 50 ms passes before the ring and again after it. Silence is counted
  // only from the first frame received, so a phone that has had none must not give up its ring.
  await sleep(100);
  const call = client.call('default', 'early');
  // Not awaited, since it cannot be answered here. The empty catch takes the rejection that comes
  // when the client is disconnected at the end.
  call
    .getOrCreate({ ring: true, data: { members: [{ user_id: 'anna' }, { user_id: 'ben' }] } })
    .catch(() => {});
  await sleep(100);
  expect(call.state.callingState).toBe(RINGING);
});
