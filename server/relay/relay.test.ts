/*
 * Drives the relay over real sockets on loopback, from passes and allocations to relayed packets,
 * limits and dismissal. Most tests share one running relay, so they use call ids of their own to
 * keep their passes and allocations apart. Clients join with a pass, send to each other's relayed
 * ports, and settle before a test claims that nothing was heard. The last tests look at the other
 * outcomes of starting a relay and at the URLs and credentials it hands out.
 */
import { createHmac, randomBytes } from 'node:crypto';
import { createSocket } from 'node:dgram';
import { once } from 'node:events';
import { type AddressInfo, connect, createServer } from 'node:net';
import { seededRandom } from '../../testing/seededRandom';
import { MAX_WAITING_CONNECTIONS, MAX_WAITING_OF_ALL } from './listen';
import { OwnRelay } from './OwnRelay';
import { MAX_ALLOCATIONS_PER_PASS } from './Switchboard';
import { startRelay } from './startRelay';
import { Attribute, encode, Method, uint32 } from './stun';
import { LOOPBACK, TurnClient } from './testing/TurnClient';

let relay: OwnRelay;

beforeAll(async () => {
  relay = await OwnRelay.start({ port: 0, host: LOOPBACK });
});
afterAll(() => relay.close());

/**
 * The relay gives the same pass for the same call and person until it is dismissed, so repeated
 * joins count against one limit.
 */
const passOf = (cid: string, userId: string) => relay.iceServersFor({ cid, userId, host: LOOPBACK })[0]!;

/**
 * The answer when the client's address and port already hold an allocation under another pass.
 */
const PORT_IS_TAKEN = 437;

async function join(cid: string, userId: string, transport?: 'udp' | 'tcp'): Promise<TurnClient> {
  const client = new TurnClient(relay.port, transport);
  const code = await client.allocate(passOf(cid, userId));
  // The system may give it the port of an earlier test's client, whom the relay still knows. Browsers try another too.
  if (code === PORT_IS_TAKEN) return join(cid, userId, transport);
  expect(code).toBe(200);
  return client;
}

test.each([
  ['udp', 'udp'],
  ['udp', 'tcp'],
  ['tcp', 'tcp'],
] as const)('packets pass from %s to %s, also on channels', async (from, to) => {
  const [ann, ben] = [await join('talk', 'ann', from), await join('talk', 'ben', to)];
  // Sent before any channel is bound, so it arrives without a number. It must settle first, or it
  // could reach ben after his binding and come on a channel.
  ann.tell(ben.relayedPort, 'Hello');
  await ann.settle();
  expect([await ann.bind(0x4000, ben.relayedPort), await ben.bind(0x4001, ann.relayedPort)]).toEqual([
    200, 200,
  ]);
  ann.tellOn(0x4000, 'Hello again');
  ann.tellOn(0x4000, 'Bye');
  // The number is the receiver's own: ben bound 0x4001, which is 16385, for ann, whatever number
  // she sends on.
  await expect.poll(() => ben.heard).toEqual(['Hello', '#16385 Hello again', '#16385 Bye']);
});

test('a wrong password, an unknown name and an overheard request get nothing', async () => {
  const ann = await join('locked', 'ann');
  const pass = passOf('locked', 'ben');
  const forger = new TurnClient(relay.port);
  expect(await forger.allocate({ ...pass, credential: 'a guess' })).toBe(401);
  expect(await forger.allocate({ ...pass, username: 'nobody' })).toBe(401);
  // With ann's proof and key the signature holds, but the nonce is derived from the sender's
  // address and port, so it is refused as stale.
  Object.assign(forger, { proof: ann.proof, key: ann.key });
  expect((await forger.ask(Method.allocate)).code).toBe(438);

  forger.tell(ann.relayedPort, 'Let me in');
  await forger.settle();
  await ann.settle();
  expect(ann.heard).toEqual([]);
});

test('nothing passes between two calls', async () => {
  const [ann, cem] = [await join('one', 'ann'), await join('two', 'cem')];
  cem.tell(ann.relayedPort, 'Psst');
  // Binding needs only the made-up address, so it is no barrier here. The packet is dropped on
  // forwarding, where the calls of both allocations are compared.
  await cem.bind(0x4000, ann.relayedPort);
  cem.tellOn(0x4000, 'Psst');
  await cem.settle();
  await ann.settle();
  expect(ann.heard).toEqual([]);
});

test('someone who is dismissed neither sends, hears nor comes back; the end of the call dismisses all', async () => {
  const [ann, ben, cem] = [
    await join('group', 'ann'),
    await join('group', 'ben'),
    await join('group', 'cem'),
  ];
  // Taken before the dismissal, because asking afterwards would create a new pass.
  const oldPass = passOf('group', 'cem');
  relay.dismiss('group', 'cem');
  // Revoking removes the user name, so a request signed with the old key counts as unknown. The
  // order crosses to another thread, hence the poll.
  await expect.poll(() => cem.permit(LOOPBACK, ann.relayedPort)).toBe(401);
  cem.tell(ann.relayedPort, 'Still here');
  ann.tell(cem.relayedPort, 'Secret');
  ben.tell(ann.relayedPort, 'Just us');
  // cem settles twice: first for the packet he sent, and at the end for whatever ann's might have
  // brought him.
  for (const client of [cem, ben, ann, cem]) await client.settle();
  expect([ann.heard, cem.heard]).toEqual([['Just us'], []]);

  await join('group', 'cem');
  expect(await new TurnClient(relay.port).allocate(oldPass)).toBe(401);

  relay.dismiss('group');
  // Port 50000 need not belong to anybody, since the signature is checked before the address.
  for (const client of [ann, ben]) await expect.poll(() => client.permit(LOOPBACK, 50000)).toBe(401);
});

test('it sends to no address that a client names', async () => {
  const service = createSocket('udp4');
  onTestFinished(() => void service.close());
  await once(service.bind(0, LOOPBACK), 'listening');
  const { port } = service.address();
  const first = once(service, 'message');

  const ann = await join('probe', 'ann');
  for (const ip of ['127.0.0.2', '192.168.1.1', '169.254.169.254', '::1'])
    expect(await ann.permit(ip, port)).toBe(403);
  ann.tell(port, 'From the relay');
  await ann.bind(0x4000, port);
  ann.tellOn(0x4000, 'From the relay');
  await ann.settle();
  // A marker sent straight to the service: if it is the first message to arrive, the relay sent
  // none before it.
  service.send('Nothing came before', port, LOOPBACK);
  expect(`${(await first)[0]}`).toBe('Nothing came before');
});

test('one person holds a bounded number of allocations, and the others of the call still get theirs', async () => {
  const first = await join('greedy', 'ann');
  // Counts from 1 because `first` already holds an allocation. The next one after the loop is
  // refused with 486.
  for (let count = 1; count < MAX_ALLOCATIONS_PER_PASS; count++) await join('greedy', 'ann');
  expect(await new TurnClient(relay.port).allocate(passOf('greedy', 'ann'))).toBe(486);
  await join('greedy', 'ben');
  // A lifetime of zero releases the allocation at once, which makes room for the join below.
  await first.ask(Method.refresh, () => [[Attribute.lifetime, uint32(0)]]);
  await join('greedy', 'ann');
});

test.each([
  ['one address', 1, MAX_WAITING_CONNECTIONS],
  ['many addresses', 20, MAX_WAITING_OF_ALL],
])('silent connections of %s are bounded, and shut out nobody else', async (name, addresses, bound) => {
  // Holds an allocation before the silent ones connect, so it does not count as waiting and is not
  // pushed out.
  const early = await join(name, 'ben', 'tcp');
  // Spread over 20 addresses, 505 connections are about 25 each, far below the bound for one
  // address, so only the bound for all can act.
  const open = (_: unknown, at: number) =>
    connect({ port: relay.port, host: LOOPBACK, localAddress: `127.0.${addresses}.${1 + (at % addresses)}` });
  const silent = Array.from({ length: bound + 5 }, open).map((socket) => socket.resume());
  onTestFinished(() => {
    for (const socket of silent) socket.destroy();
  });
  // The timeout stays below the relay's idle limit of 10 seconds, after which the other silent
  // connections would close too and spoil the count.
  await expect.poll(() => silent.filter(({ closed }) => closed).length, { timeout: 8000 }).toBe(5);
  (await join(name, 'ann', 'tcp')).tell(early.relayedPort, 'Hello');
  await expect.poll(() => early.heard).toEqual(['Hello']);
});

test('garbage, signed or not, leaves a running call as it was', async () => {
  const [ann, ben, noisy] = [
    await join('calm', 'ann'),
    await join('calm', 'ben'),
    await join('noise', 'cem'),
  ];
  // A fixed seed repeats the choice of methods, fields and lengths. The message ids still differ
  // from run to run.
  const { below, pick } = seededRandom(7);
  const [methods, attributes] = [Object.values(Method), Object.values(Attribute)];
  const junk = (length: number) => Buffer.from(Array.from({ length }, () => below(256)));

  for (let round = 0; round < 5000; round++) {
    const fields = [0, 1].map((): [number, Buffer] => [pick(attributes), junk(below(24))]);
    const broken = encode(pick(methods), randomBytes(12), fields);
    broken[below(broken.length)] = below(256);
    // A valid signature carries junk past the first check into the handling of each method, unless
    // a junk field displaces one of the proof's: the parser keeps the first of equals.
    noisy.send(encode(pick(methods), randomBytes(12), [...fields, ...noisy.proof], noisy.key));
    noisy.send(broken.subarray(0, below(4) ? undefined : 1 + below(broken.length)));
    if (round % 50) continue;
    const stream = connect(relay.port, LOOPBACK).on('error', () => {});
    stream.resume().end(Buffer.concat([broken, junk(99)]));
    await noisy.settle();
  }
  ann.tell(ben.relayedPort, 'Still there?');
  await expect.poll(() => ben.heard).toEqual(['Still there?']);
});

test('a port that is taken gives a sentence, and no relay', async () => {
  // Occupying TCP alone is enough, since the relay takes its TCP port before the UDP one.
  const other = createServer();
  onTestFinished(() => void other.close());
  await once(other.listen(0, LOOPBACK), 'listening');
  const { port } = other.address() as AddressInfo;
  const failed = await startRelay({ port, host: LOOPBACK });
  expect(failed.advice).toContain(`Port ${port} is in use`);
  expect(failed.iceServersFor({ cid: 'call', userId: 'ann', host: LOOPBACK })).toEqual([]);
});

test('its addresses carry the name under which the client knows the server', () => {
  const urlsFor = (host: string) => relay.iceServersFor({ cid: 'call', userId: 'ann', host })[0]!.urls;
  expect(urlsFor('vinto.example')).toEqual(
    ['udp', 'tcp'].map((by) => `turn:vinto.example:${relay.port}?transport=${by}`),
  );
  // A bare IPv6 address gains brackets, and one that has them is left alone.
  for (const host of ['::1', '[::1]']) expect(urlsFor(host)[0]).toContain(`turn:[::1]:${relay.port}`);
});

test('an outside server gets credentials that run out and that only the shared secret makes', async () => {
  const urls = ['turns:turn.example:443'];
  const outside = await startRelay({ urls, secret: 'shared' });
  const [server] = outside.iceServersFor({ cid: 'call', userId: 'ann', host: LOOPBACK });
  const { username } = server!;
  expect(server).toEqual({
    urls,
    username,
    credential: createHmac('sha1', 'shared').update(username).digest('base64'),
  });
  // The user name starts with the expiry in seconds, and parsing stops at the colon behind it.
  expect(Number.parseInt(username, 10) * 1000).toBeGreaterThan(Date.now());
});
