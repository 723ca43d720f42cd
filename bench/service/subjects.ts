/*
 * Starts the service and the relay as processes of their own and gives both the same connect and
 * send. In the relay a message goes in and out over sockets; in the service it goes in as an HTTP
 * request and comes out as an event on the members' sockets. The service's members have fixed
 * roles: member 0 creates chats and shares, member 1 is the reader, and the rest write the bulk of
 * the messages.
 */
import { randomUUID } from 'node:crypto';
import { once } from 'node:events';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { Pool } from 'undici';
import { WebSocket } from 'ws';
import {
  OPERATIONS_PATH,
  type OperationName,
  type RequestOf,
  type ServerFrame,
  SOCKET_PATH,
} from '../../clients/protocol';
import { type ServerProcess, spawnServer, startTestServer, type TestPerson } from '../../server/testing';

export const MEMBERS = 20;

export const TEXT = 'We will be there at about six, shall we bring anything?';
/**
 * Loads the probe into both processes ahead of their own code. It needs --expose-gc for the
 * collection it makes before each answer.
 */
const nodeOptions = ['--expose-gc', '--import', pathToFileURL(path.join(__dirname, 'memoryProbe.mjs')).href];

/** What is measured alike in the service and in the relay. */
export interface Subject {
  process: ServerProcess;
  /** Connects a member of the group; `receive` gets the id of each message. */
  connect(member: number, receive: (id: string) => void): Promise<WebSocket>;
  /** Settles once the sender has been answered, where there is an answer. */
  send(member: number, id: string): Promise<unknown>;
  close(): Promise<unknown>;
}

async function open(url: string) {
  const socket = new WebSocket(url);
  await once(socket, 'open');
  return socket;
}

export async function startRelay() {
  const process = await spawnServer({}, { entry: path.join(__dirname, 'relay.ts'), nodeOptions });
  const url = `ws://127.0.0.1:${process.port}`;
  const sockets: WebSocket[] = [];
  // Has a path of its own, so that echoes come back to this socket only and reach no member of the
  // group.
  const alone = await open(`${url}/alone`);
  const subject: Subject = {
    process,
    async connect(member, receive) {
      const socket = await open(`${url}/group`);
      // send uses the socket connected last for a member, so connect has to come first. The idle
      // clients leave closed sockets in these places until gather connects the members anew.
      sockets[member] = socket;
      return socket.on('message', (data) => receive(JSON.parse(String(data)).id));
    },
    send: async (member, id) => sockets[member]!.send(JSON.stringify({ id, text: TEXT })),
    close: () => process.end('SIGTERM'),
  };
  /** There and back. */
  async function echo(text: string) {
    alone.send(text);
    // Parsed and dropped, because call parses the service's answers too and both sides should pay
    // for it. Only one echo may be under way, since the next message is taken for the answer.
    JSON.parse(String((await once(alone, 'message'))[0]));
  }
  return { ...subject, echo };
}

export async function startService() {
  const server = await startTestServer({ childProcess: true, nodeOptions });
  const key = await server.serviceKey();
  const people: TestPerson[] = [];
  while (people.length < MEMBERS) people.push(await server.admit(`Member ${people.length + 1}`));
  const pool = new Pool(server.url);

  async function call<Name extends OperationName>(member: number, name: Name, request: RequestOf<Name>) {
    const { statusCode, body } = await pool.request({
      method: 'POST',
      path: `${OPERATIONS_PATH}/${name}`,
      headers: { 'content-type': 'application/json', authorization: `Bearer ${people[member]!.chatToken}` },
      body: JSON.stringify(request),
    });
    if (statusCode !== 200) throw new Error(await body.text());
    return body.json();
  }
  const create = (id: string) =>
    call(0, 'watchChannel', { id, member_ids: people.map((person) => person.id), message_limit: 0 });
  const sendTo = (chat: string, member: number, id: string = randomUUID(), parent_id?: string) =>
    call(member, 'sendMessage', { cid: `messaging:${chat}`, id, content: { parent_id, text: TEXT } });
  await create('group');

  const subject: Subject = {
    process: server.process!,
    async connect(member, receive) {
      // Only the first 'http' is replaced, which turns http into ws and https into wss.
      const socket = await open(server.url.replace('http', 'ws') + SOCKET_PATH);
      socket.send(JSON.stringify({ type: 'hello', key, token: people[member]!.chatToken }));
      // Waits for the server's first frame after the hello, so a member counts as connected only
      // once the server has replied. What that frame says is not looked at.
      await once(socket, 'message');
      return socket.on('message', (data) => {
        const frame: ServerFrame = JSON.parse(String(data));
        if (frame.type !== 'events') return;
        // One frame can carry several events, so each new message in it is reported by itself.
        for (const event of frame.events) if (event.type === 'message.new') receive(event.message.id);
      });
    },
    send: (member, id) => sendTo('group', member, id),
    async close() {
      await pool.destroy();
      await server.close();
    },
  };
  /**
   * The reader has read none of it, which is the hardest case for the unread count. All others write, since the server
   * keeps only so much of one person.
   */
  async function fill(chat: string, messages: number, parentId?: string) {
    let left = messages;
    const write = async () => {
      // The 200 lanes share one counter. Nothing is awaited between its test and its decrement, so
      // exactly as many messages go out as asked. Of 100 messages, the first finds left at 99 and
      // comes from member 2 + 99 % 18 = 11. Members 0 and 1 are never chosen.
      while (left-- > 0) await sendTo(chat, 2 + (left % (MEMBERS - 2)), randomUUID(), parentId);
    };
    await Promise.all(Array.from({ length: 200 }, write));
  }
  async function fillChat(id: string, messages: number) {
    await create(id);
    await fill(id, messages);
  }
  async function fillThread(id: string, replies: number) {
    // The parent has to be there before its replies. It takes the thread's name as its id, and the
    // reader is its author.
    await sendTo('group', 1, id);
    await fill('group', replies, id);
  }
  const openThread = (parent_id: string) => call(1, 'getThread', { parent_id, message_limit: 25 });
  const openChat = (id: string) => call(1, 'watchChannel', { id, message_limit: 25 });
  /** Sends a photo and a file, and pins the message. */
  async function share(chat: string) {
    const id = randomUUID();
    const attachments = ['image', 'file'].map((type) => ({ type, asset_url: 'https://files.example/a' }));
    await call(0, 'sendMessage', { cid: `messaging:${chat}`, id, content: { attachments } });
    // Waits for the sending, since only a message that exists can be pinned.
    await call(0, 'setPinned', { message_id: id, pinned: true });
  }
  const search = (chat: string, conditions: Partial<RequestOf<'searchMessages'>>) =>
    call(1, 'searchMessages', { cids: [`messaging:${chat}`], limit: 25, ...conditions });
  return { ...subject, fillChat, fillThread, openChat, openThread, share, search };
}
