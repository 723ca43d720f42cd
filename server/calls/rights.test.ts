import { type CallOperationName, type CallRequestOf, TrackType } from '../../clients/protocol';
import { PushReceiver, TestCallSocket, type TestPerson } from '../testing';
import { startFamily } from '../testing/family';

const cid = 'default:family';
const membersOf = (...people: TestPerson[]) => ({ members: people.map(({ id }) => ({ user_id: id })) });

/** Ann is the host and Ben is in her call. Cleo, a member too, still rings. */
async function startCall() {
  const family = await startFamily();
  const { server, ann, ben, cleo } = family;
  const [blocked, removed, other] = [
    await server.admit('Bo'),
    await server.admit('Rex'),
    await server.admit('Ola'),
  ];
  await server.call(blocked, 'setBlocked', { user_id: ann.id, blocked: true });
  const connect = (person: TestPerson) => TestCallSocket.connect(server, person);
  const lines = {
    host: await connect(ann),
    seated: await connect(ben),
    ringing: await connect(cleo),
    blocked: await connect(blocked),
    removed: await connect(removed),
    inAnotherCall: await connect(other),
    waiting: await connect(await server.join('Wanda')),
    stranger: await connect({ ...ann, chatToken: 'made up' }),
  };
  const data = membersOf(ann, ben, cleo, blocked, removed);
  await lines.host.ask('getOrCreate', { cid, session_id: 'host', ring: true, data });
  for (const role of ['seated', 'host', 'removed'] as const)
    await lines[role].ask('join', { cid, session_id: role });
  await server.remove(removed);
  const elsewhere = { cid: 'default:other', session_id: 'inAnotherCall' };
  await lines.inAnotherCall.ask('getOrCreate', elsewhere);
  await lines.inAnotherCall.ask('join', elsewhere);
  return { ...family, lines, blocked, removed, connect };
}

type Role = keyof Awaited<ReturnType<typeof startCall>>['lines'];

const HOST: Role[] = ['host'];
const SEATED: Role[] = [...HOST, 'seated'];
const MEMBERS: Role[] = [...SEATED, 'ringing'];

type Row<Name extends CallOperationName> = [allowed: Role[], body?: Partial<CallRequestOf<Name>>];

// In an order in which no row spoils a later one.
const rightsOver = (user_id: string): { [Name in CallOperationName]: Row<Name> } => ({
  getOrCreate: [MEMBERS],
  get: [MEMBERS],
  queryCalls: [[...MEMBERS, 'blocked', 'inAnotherCall'], { limit: 25 }],
  addDevice: [[...MEMBERS, 'blocked', 'inAnotherCall'], new PushReceiver('webpush').device],
  holdRing: [SEATED],
  getIceServers: [MEMBERS],
  vouch: [SEATED, { seats: [1] }],
  publish: [SEATED, { tracks: [TrackType.AUDIO] }],
  sendReaction: [SEATED, { reaction: { type: 'reaction', emoji_code: ':like:' } }],
  requestPermissions: [SEATED, { permissions: ['screenshare'] }],
  revokePermissions: [HOST, { user_id, permissions: ['screenshare'] }],
  grantPermissions: [HOST, { user_id, permissions: ['screenshare'] }],
  goLive: [HOST],
  stopLive: [HOST],
  startHLS: [[]],
  stopHLS: [HOST],
  startRecording: [[]],
  queryRecordings: [MEMBERS],
  join: [MEMBERS],
  end: [HOST],
  leave: [MEMBERS],
});

test('every operation is open to exactly those who may use it', async () => {
  const { lines, ben } = await startCall();
  const roles = Object.keys(lines) as Role[];
  for (const [name, [allowed, body]] of Object.entries(rightsOver(ben.id))) {
    const admitted: Role[] = [];
    for (const role of roles) {
      await lines[role].ask(name as CallOperationName, { cid, session_id: role, ...body } as never).then(
        () => admitted.push(role),
        (error) => expect([401, 403, 404, 501], `${name} by ${role}`).toContain(error.status),
      );
    }
    expect({ name, admitted }).toEqual({ name, admitted: allowed });
  }
  for (const role of ['blocked', 'inAnotherCall', 'waiting', 'stranger'] as const)
    expect(JSON.stringify(lines[role].frames), role).not.toContain(cid);
});

test('what a member may not ask for is refused with a sentence', async () => {
  const { lines, ann, ben, cleo, removed, server, connect } = await startCall();
  const { host, seated, ringing } = lines;
  const own = { cid, session_id: 'seated' };
  const ring = (data: object) => seated.ask('getOrCreate', { ...own, cid: 'default:new', ring: true, data });
  const tablet = await connect(await server.secondPhone(ben));
  await host.ask('revokePermissions', {
    cid,
    user_id: ben.id,
    permissions: ['send-video', 'create-reaction'],
  });
  await host.ask('grantPermissions', { cid, user_id: ben.id, permissions: ['update-call-permissions'] });
  const refusals: [string, () => Promise<unknown>][] = [
    ['that you are in', () => ring(membersOf(ann, cleo))],
    ['nobody to call', () => ring(membersOf(ben, ben))],
    ['no longer in Vinto', () => ring(membersOf(ben, removed))],
    ['not in Vinto', async () => ring(membersOf(ben, cleo, await server.join('Will')))],
    ['started before', () => seated.ask('getOrCreate', { ...own, ring: true })],
    ['"cid"', () => seated.ask('get', { cid: 'other:type' })],
    ['"reason"', () => ringing.ask('leave', { ...own, reject: true, reason: 'bored' as never })],
    ['is taken', () => ringing.ask('join', own)],
    ['not in this call', () => ringing.ask('publish', { ...own, tracks: [] })],
    ['another phone', () => tablet.ask('join', own)],
    ['may not', () => seated.ask('publish', { ...own, tracks: [TrackType.VIDEO] })],
    ['may not', () => seated.ask('sendReaction', { ...own, reaction: { type: 'a', emoji_code: 'b' } })],
    ['may not', () => seated.ask('revokePermissions', { cid, user_id: ann.id, permissions: ['send-audio'] })],
    ['cannot do that', () => seated.ask('constructor' as never, own as never)],
  ];
  for (const [sentence, attempt] of refusals) await expect(attempt(), sentence).rejects.toThrow(sentence);
  await ringing.ask('leave', own);
  expect((await host.drain()).record?.seats).toHaveLength(2);
});

test('a signal passes only between seats of one call, under the sender that the server knows', async () => {
  const { lines } = await startCall();
  const signal = { type: 'restart' } as const;
  for (const line of Object.values(lines)) {
    line.send({ type: 'signal', cid, to: 2, signal, from: 7 } as never);
    line.send({ type: 'signal', cid: 'default:other', to: 2, signal });
    await line.drain().catch(() => 'refused');
  }
  const received = await lines.host.drain();
  expect(received.all('signal').filter(({ from }) => from !== 2)).toMatchObject([{ cid, from: 1, signal }]);
  expect(Object.values(lines).filter((line) => line.all('signal').length > 0)).toEqual([lines.host]);
});

test('no signal leaves the backstage, or passes between two viewers', async () => {
  const { server, ann, ben, cleo } = await startFamily();
  const lines = await Promise.all([ann, ben, cleo].map((person) => TestCallSocket.connect(server, person)));
  const [host, viewer] = lines as [TestCallSocket, TestCallSocket];
  const cid = 'livestream:show';
  const data = { ...membersOf(ben, cleo), starts_at: new Date(0).toISOString() };
  await host.ask('getOrCreate', { cid, session_id: 'a', data });
  for (const [index, line] of lines.entries()) await line.ask('join', { cid, session_id: `s${index}` });
  const reached = async () => {
    for (const to of [1, 3]) viewer.send({ type: 'signal', cid, to, signal: { type: 'restart' } });
    await viewer.drain();
    return Promise.all(lines.map(async (line) => (await line.drain()).all('signal').length));
  };
  expect(await reached()).toEqual([0, 0, 0]);
  await host.ask('goLive', { cid });
  expect(await reached()).toEqual([1, 0, 0]);
});

test('a phone that is signed out while its request waits for its turn rings nobody', async () => {
  const { server, ann, ben } = await startFamily();
  const { db } = server.server!.context;
  const [caller, called] = [
    await TestCallSocket.connect(server, ann),
    await TestCallSocket.connect(server, ben),
  ];
  const waiting = vi.spyOn(db, 'write').mockImplementationOnce(async (...job) => {
    await server.api('signout', ann.session, {});
    return db.write(...job);
  });
  onTestFinished(() => waiting.mockRestore());
  const ring = { cid, session_id: 'host', ring: true, data: membersOf(ann, ben) };
  await expect(caller.ask('getOrCreate', ring)).rejects.toMatchObject({ status: 401 });
  await Promise.allSettled([waiting.mock.results[0]!.value]);
  expect((await called.drain()).record).toBeUndefined();
});
