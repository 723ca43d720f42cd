import { once } from 'node:events';
import { createConnection } from 'node:net';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { SOCKET_PATH } from '../../clients/protocol';
import { connect, TestSocket } from '../testing';
import { startFamily } from '../testing/family';
import { MAX_SOCKETS_PER_MEMBER, MAX_STRANGERS_PER_ADDRESS } from './Sockets';

async function opened(client: TestSocket) {
  await once(client.socket, 'open');
  return client;
}

test.each(['OPTIONS /', 'GET /%', 'GET /api/me', `POST ${SOCKET_PATH}`])(
  'an upgrade with "%s" keeps no connection',
  async (start) => {
    const { server } = await startFamily();
    const line = createConnection(server.port, '127.0.0.1').on('error', () => {});
    const closed = new Promise((resolve) => line.resume().on('close', resolve));
    line.write(
      `${start} HTTP/1.1\r\nHost: vinto\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n` +
        'Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n',
    );
    await closed;
    const http = server.server!.app.server;
    await expect.poll(() => new Promise((tell) => http.getConnections((_, count) => tell(count)))).toBe(0);
  },
);

test('a flood of pings ends the socket of a stranger, and not that of a member', async () => {
  const { server, ann } = await startFamily();
  const [member, stranger] = [await connect(server, ann), await opened(new TestSocket(server))];
  for (let sent = 0; sent < 1000; sent++)
    for (const { socket } of [member, stranger]) socket.send('{"type":"ping"}');
  await Promise.all([stranger.closed, member.drain()]);
  expect(stranger.frames.length).toBeLessThan(250);
  expect(member.frames).toHaveLength(1001);
});

test('a frame may come in some pieces, but not in a thousand', async () => {
  const { server, ann } = await startFamily();
  const { socket, closed, frames } = await connect(server, ann);
  const send = (pieces: number) => {
    for (let sent = 1; sent < pieces; sent++) socket.send('', { fin: false });
    socket.send('{"type":"ping"}');
  };
  send(30);
  await expect.poll(() => frames.at(-1)).toEqual({ type: 'pong' });
  send(1000);
  await closed;
});

test('sockets that never say hello give way to later ones', async () => {
  const { server, ann, ben } = await startFamily();
  const early = await connect(server, ann);
  for (let count = 0; count < MAX_STRANGERS_PER_ADDRESS + 10; count++) await opened(new TestSocket(server));
  expect((await connect(server, ben)).welcome.type).toBe('welcome');
  await expect.poll(() => server.server!.context.sockets.all.length).toBe(MAX_STRANGERS_PER_ADDRESS + 1);
  await early.drain();
});

test("one member's many sockets give way to each other, and not those of the others", async () => {
  const { server, ann, ben } = await startFamily();
  const early = await connect(server, ben);
  const own = [];
  while (own.length < MAX_SOCKETS_PER_MEMBER + 2) own.push(await connect(server, ann));
  await Promise.all([own[0]!.closed, own[1]!.closed]);
  await Promise.all([own[2]!.drain(), early.drain()]);
});

describe('what has arrived of thousands of frames', () => {
  function sendMany({ socket }: TestSocket) {
    for (let sent = 0; sent < 5000; sent++) socket.pong();
  }

  test('goes with the socket of a stranger', async () => {
    const { server } = await startFamily();
    const stranger = await opened(new TestSocket(server));
    sendMany(stranger);
    await stranger.closed;
    for (let turn = 0; turn < 500; turn++) await nextTurn();
    expect(server.server!.context.sockets.all).toEqual([]);
  });

  test('lets its member open only so many more sockets, and does not keep the others out', async () => {
    const { server, ann, ben } = await startFamily();
    for (let count = 0; count < 2 * MAX_SOCKETS_PER_MEMBER; count++) sendMany(await connect(server, ann));
    const late = new TestSocket(server);
    void late.ask({ type: 'hello', key: await server.serviceKey(), token: ann.chatToken });
    await late.closed;
    expect((await connect(server, ben)).welcome.type).toBe('welcome');
  });
});
