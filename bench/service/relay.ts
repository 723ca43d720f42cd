import type { AddressInfo } from 'node:net';
import { type WebSocket, WebSocketServer } from 'ws';

// The yardstick: checks nothing, stores nothing, and hands every frame to everybody on the same path.
const rooms = new Map<string | undefined, Set<WebSocket>>();
const server = new WebSocketServer({ host: '127.0.0.1', port: 0 });

server.on('listening', () =>
  console.log(`The relay is running at ws://127.0.0.1:${(server.address() as AddressInfo).port}`),
);

server.on('connection', (socket, { url }) => {
  const room = rooms.get(url) ?? new Set();
  rooms.set(url, room.add(socket));
  socket.on('close', () => room.delete(socket));
  socket.on('message', (data) => {
    for (const member of room) member.send(data, { binary: false });
  });
});
