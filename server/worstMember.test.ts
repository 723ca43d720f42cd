import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import type { IncomingMessage } from 'node:http';
import { connect, type Socket } from 'node:net';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { onTestFinished } from 'vitest';
import { WebSocket } from 'ws';
import type { z } from 'zod';
import { CALL_SOCKET_PATH, type CallOperationName, OPERATIONS_PATH, SOCKET_PATH } from '../clients/protocol';
import { OPERATIONS as CALL_OPERATIONS } from './calls/operations';
import { OPERATIONS } from './messaging/operations';
import { startTestServer, TestCallSocket, type TestPerson, type TestServer } from './testing';
import { OPEN_POLL } from './testing/family';
import { type Choice, hardText, type Known, requestsOf } from './testing/largestRequest';
import type { Neighbours, Report } from './testing/neighbours';

const AT_ONCE = 8;
const MAX_WAIT_MS = 100;
/** While thousands of small things come in. */
const MAX_WAIT_IN_FLOOD_MS = 250;
const MAX_MEMORY_MB = 500;

const nodeOptions = ['--import', pathToFileURL(path.join(__dirname, 'testing', 'neighbours.ts')).href];

const FULL = { text: hardText(5000), attachments: Array(8).fill({ type: 'file', text: hardText(5000) }) };

async function repeat(count: number, action: (at: number) => Promise<unknown>) {
  let at = 0;
  const keepOn = async () => {
    while (at < count) await action(at++);
  };
  await Promise.all(Array.from({ length: 50 }, keepOn));
}

/** A server with people who live on it, and Max, of whom they should notice nothing. */
async function startNeighbours() {
  const server = await startTestServer({ childProcess: true, nodeOptions });
  onTestFinished(() => server.close());
  const max = await server.admin('Max');
  const people = [await server.admit('Ann'), await server.admit('Ben'), await server.admit('Cleo')] as const;
  const member_ids = [max, ...people].map(({ id }) => id);
  const { child } = server.process!;

  async function startLiving() {
    const request = { id: 'family', member_ids, message_limit: 0 };
    const { cid } = (await server.call(people[0], 'watchChannel', request)).channel;
    const neighbours: Neighbours = {
      url: server.url,
      serviceKey: await server.serviceKey(),
      people: [...people],
      cid,
    };
    child.send(neighbours);
  }

  async function expectCalm(name: string, attack: () => Promise<unknown>, maxWaitMs = MAX_WAIT_MS) {
    let report: Report;
    let tries = 0;
    do {
      await attack();
      child.send('report');
      report = (await once(child, 'message'))[0] as Report;
      // What the service does wrong it does every time. A machine that is short of memory or cores does it now and then.
    } while (report.waitedMs >= maxWaitMs && ++tries < 3);
    expect(report.requests, name).toBeGreaterThan(0);
    expect(report.waitedMs, `${report.request} during ${name}`).toBeLessThan(maxWaitMs);
    expect(report.peakMB, name).toBeLessThan(MAX_MEMORY_MB);
  }
  return { server, max, member_ids, startLiving, expectCalm };
}

/** Ten chats as full as one of their members can make them. Gives what requests can name of them. */
async function fillChats(server: TestServer, person: TestPerson, member_ids: string[]): Promise<Known> {
  const cids: string[] = [];
  while (cids.length < 10) {
    const request = { id: `chat-${cids.length}`, member_ids, message_limit: 0 };
    cids.push((await server.call(person, 'watchChannel', request)).channel.cid);
  }
  const cid = cids[0]!;
  const say = (content: object, where = cid, id: string = randomUUID()) =>
    server.call(person, 'sendMessage', { cid: where, id, content });

  const ids: string[] = [];
  const quoted_message_id = 'quoted';
  await say(FULL, cid, quoted_message_id);
  await repeat(100, async () => ids.push((await say({ ...FULL, quoted_message_id })).message.id));
  await repeat(1500, () => say({ text: 'Yes', quoted_message_id }));
  await repeat(50, () => say({ ...FULL, parent_id: quoted_message_id }));
  await repeat(100, (at) => say(FULL, cids[1 + (at % 9)]));
  const options = Array.from({ length: 50 }, (_, at) => `${at} `.padEnd(200, 'x'));
  const asked = { cid, id: 'poll', poll: { ...OPEN_POLL, options } };
  const { poll } = await server.call(person, 'createPoll', asked);
  await say({ poll_id: poll.id });

  const others = member_ids.filter((id) => id !== person.id);
  const address = [`http://127.0.0.1/${'x'.repeat(4000)}`];
  const addresses = ['url', 'title_link', 'og_scrape_url', 'image_url', 'thumb_url', 'asset_url'];
  return {
    ...{ cid: cids, cids, ids, message_id: [quoted_message_id, ...ids], around: ids },
    ...{ quoted_message_id: [quoted_message_id], parent_id: [quoted_message_id] },
    ...{ poll_id: [poll.id], option_id: poll.options.map(({ id }) => id) },
    ...{ user_id: others, user_ids: others, member_ids, attachment_types: ['file'] },
    ...Object.fromEntries(addresses.map((name) => [name, address])),
  };
}

/** Every form of a request, and each from the largest down. */
function* choices(): Generator<Choice> {
  const forms = [0, 1, 2, 3].flatMap((at) => [{ at }, { at, without: 'all' as const }]);
  const gaps = Array.from({ length: 10 }, (_, without) => ({ at: 0, without }));
  for (const form of [...forms, ...gaps])
    for (const letters of [50_000, 5000, 500])
      for (const share of [1, 0.3, 0.1, 0.01]) yield { ...form, letters, share };
}

type Ask = (name: string, request: object) => Promise<{ status: number }>;

/** Sends the largest that the service takes, in every form, many at once. */
async function attack(name: string, schema: z.ZodType, ask: Ask, known: () => Known) {
  const requestFor = requestsOf(schema);
  const sent = new Set<string>();
  for (const choice of choices()) {
    const form = [choice.at, ...Object.keys(requestFor(choice, known()))].join();
    const send = () => ask(name, requestFor(choice, known()));
    if (sent.has(form) || [400, 413].includes((await send()).status)) continue;
    sent.add(form);
    await Promise.all(Array.from({ length: AT_ONCE }, send));
  }
}

// They take away the ground of the others.
const LAST = ['deleteMessage', 'removeMembers', 'deleteChannel'];

test('however much one member asks for, the others are served at once', { timeout: 400_000 }, async () => {
  const { server, max, member_ids, startLiving, expectCalm } = await startNeighbours();
  const known = await fillChats(server, max, member_ids);
  const inCalls = () => ({
    ...{ user_id: member_ids, member_ids, session_id: ['phone'] },
    cid: ['default:his', `default:${randomUUID()}`],
  });

  await startLiving();
  const line = await TestCallSocket.connect(server, max);
  const ask: Ask = (name, request) =>
    line.ask(name as CallOperationName, request as never).then(
      () => ({ status: 200 }),
      (error) => error,
    );
  async function post(name: string, request: object) {
    const headers = { 'content-type': 'application/json', authorization: `Bearer ${max.chatToken}` };
    const options = { method: 'POST', headers, body: JSON.stringify(request) };
    // A body that is far too large is cut off.
    const answer = await fetch(`${server.url}${OPERATIONS_PATH}/${name}`, options).catch(() => undefined);
    await answer?.arrayBuffer();
    return { status: answer?.status ?? 413 };
  }
  const attacks = [
    ...Object.entries(CALL_OPERATIONS).map(([name, { schema }]) => ({ name, schema, ask, known: inCalls })),
    ...Object.entries(OPERATIONS).map(([name, { schema }]) => ({
      name,
      schema,
      ask: post,
      known: () => known,
    })),
  ].sort((a, b) => LAST.indexOf(a.name) - LAST.indexOf(b.name));

  for (const { name, schema, ask, known } of attacks)
    await expectCalm(name, async () => {
      await attack(name, schema, ask, known);
      line.frames.length = 0;
    });
});

const FLOOD_MS = 1500;
const LINES = 20;

/** One member's connections, on each of which the same comes again and again, as fast as the server takes it. */
async function flood(open: () => Promise<Socket>, piece: Buffer) {
  const bytes = Buffer.concat(Array(Math.ceil(100_000 / piece.length)).fill(piece));
  const lines = new Set<Socket>();
  let isOver = false;
  async function pour(): Promise<void> {
    const line = await open();
    lines.add(line);
    const write = () => {
      while (line.write(bytes));
    };
    line.on('drain', write).on('error', () => {});
    line.resume().on('close', () => {
      lines.delete(line);
      if (!isOver) pour().catch(() => {});
    });
    write();
  }
  await Promise.all(Array.from({ length: LINES }, pour));
  await new Promise((resolve) => setTimeout(resolve, FLOOD_MS));
  isOver = true;
  for (const line of lines) line.destroy();
}

/** As a client sends it, but for the mask, which is all zeros. */
const frameOf = (text: string) =>
  Buffer.concat([Buffer.from([0x81, 0x80 + text.length, 0, 0, 0, 0]), Buffer.from(text)]);

test('however many small things one member sends, the others are served at once', {
  timeout: 200_000,
}, async () => {
  const { server, max, startLiving, expectCalm } = await startNeighbours();
  const hello = { type: 'hello', key: await server.serviceKey(), token: max.chatToken, host: 'vinto.test' };
  const openSocket = (path: string) => async () => {
    const socket = new WebSocket(server.url.replace('http', 'ws') + path).on('error', () => {});
    const [{ socket: line }] = (await once(socket, 'upgrade')) as [IncomingMessage];
    socket.send(JSON.stringify(hello));
    // No more are let in while what earlier ones have left is still gone through.
    await Promise.race([once(socket, 'message'), once(socket, 'close')]);
    return line;
  };
  const openLine = async () => connect(server.port, '127.0.0.1');
  const query = { type: 'request', id: 1, name: 'queryCalls', body: { limit: 100 } };
  const request = `GET /api/me HTTP/1.1\r\nHost: vinto\r\nAuthorization: Bearer ${max.session}\r\n\r\n`;
  const floods: [string, () => Promise<Socket>, Buffer][] = [
    ['pings', openSocket(SOCKET_PATH), frameOf('{"type":"ping"}')],
    ['requests on sockets', openSocket(CALL_SOCKET_PATH), frameOf(JSON.stringify(query))],
    ['requests that wait for no answer', openLine, Buffer.from(request)],
  ];
  await startLiving();
  for (const [name, open, piece] of floods)
    await expectCalm(name, () => flood(open, piece), MAX_WAIT_IN_FLOOD_MS);

  const flooding = Promise.allSettled(floods.map(([, open, piece]) => flood(open, piece)));
  await new Promise((resolve) => setTimeout(resolve, FLOOD_MS / 2));
  const start = performance.now();
  await server.stop();
  expect(performance.now() - start).toBeLessThan(10_000);
  await flooding;
});
