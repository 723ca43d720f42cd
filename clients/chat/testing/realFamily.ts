import WebSocket from 'ws';
import {
  startTestServer,
  type TestPerson,
  type TestServer,
  type TestServerOptions,
} from '../../../server/testing';
import { nowNs } from '../../protocol';
import { generateRandomId } from '../../shared';
import type { ClientOptions } from '../ClientConfig';
import { ChannelPaginator } from '../channels/ChannelPaginator';
import type { ChatChannel } from '../channels/ChatChannel';
import { DravelChat } from '../DravelChat';
import { HttpInstance } from '../http/HttpInstance';
import type { PollDraft } from '../polls/PollComposer';
import type { Message } from '../records';
import type { Timing } from '../Timers';
import { HttpTransport } from '../transport/HttpTransport';
import { Line } from './Line';

export interface Phone {
  id: string;
  person: TestPerson;
  client: DravelChat;
  line: Line;
}

const QUICK: Partial<Timing> = {
  firstRetry: 10,
  longestRetry: 100,
  markReadInterval: 20,
  deliveryDelay: 10,
};

/** People and their clients on a real server. For Node only, and so not part of this folder's entry. */
export class RealFamily {
  private readonly phones: Phone[] = [];

  private constructor(
    readonly server: TestServer,
    private readonly key: string,
  ) {}

  static async start(options?: TestServerOptions): Promise<RealFamily> {
    const server = await startTestServer(options);
    return new RealFamily(server, await server.serviceKey());
  }

  /** Not connected yet. */
  phoneOf(person: TestPerson, options: ClientOptions = {}): Phone {
    const baseURL = this.server.url;
    const line = new Line(new HttpTransport(new HttpInstance(baseURL), WebSocket));
    const timing = { ...QUICK, ...options.client?.timing };
    const client = new DravelChat(this.key, {
      ...options,
      client: { ...options.client, baseURL, transport: line, timing },
    });
    const phone = { id: person.id, person, client, line };
    this.phones.push(phone);
    return phone;
  }

  /** A name admits a new person. */
  async connect(who: string | TestPerson, options?: ClientOptions): Promise<Phone> {
    const person = typeof who === 'string' ? await this.server.admit(who) : who;
    const phone = this.phoneOf(person, options);
    await phone.client.connectUser(person, () => this.server.refresh(person));
    return phone;
  }

  /** Anna and Ben, each with their new group open. */
  async pair(optionsOfAnna?: ClientOptions) {
    const anna = await this.connect('Anna', optionsOfAnna);
    const ben = await this.connect('Ben');
    const annas = await createGroup(anna, [ben]);
    return { anna, ben, annas, bens: await open(ben, annas) };
  }

  /** Messages "1", "2" and so on, past the clients. Gives their ids. */
  async fill(author: Phone, channel: ChatChannel, count: number): Promise<string[]> {
    const ids = Array.from({ length: count }, generateRandomId);
    for (const [index, id] of ids.entries()) {
      await this.server.call(author.person, 'sendMessage', {
        cid: channel.cid!,
        id,
        content: { text: `${index + 1}` },
      });
    }
    return ids;
  }

  async disconnectAll(): Promise<void> {
    for (const { client } of this.phones.splice(0)) await client.disconnectUser();
  }

  async close(): Promise<void> {
    await this.disconnectAll();
    await this.server.close();
  }
}

/** One server for the tests of a file, whose clients end with each test. */
export function withRealFamily(options?: TestServerOptions): () => RealFamily {
  let family: RealFamily;
  beforeAll(async () => {
    family = await RealFamily.start(options);
  });
  afterEach(() => family.disconnectAll());
  afterAll(() => family.close());
  return () => family;
}

export async function createGroup(creator: Phone, others: Phone[], name = 'Family'): Promise<ChatChannel> {
  const members = [creator, ...others].map(({ id }) => ({ user_id: id }));
  const channel = creator.client.channel('messaging', generateRandomId(), { members, custom: { name } });
  await channel.watch();
  return channel;
}

export async function open({ client }: Phone, { id }: ChatChannel): Promise<ChatChannel> {
  const channel = client.channel('messaging', id);
  await channel.watch();
  return channel;
}

export function listOf({ client, id }: Phone, pageSize?: number): ChannelPaginator {
  const paginator = new ChannelPaginator({
    client,
    id: 'chats',
    filters: { members: { $in: [id] } },
    pageSize,
  });
  client.channelManager.insertPaginator({ paginator });
  client.channelManager.registerSubscriptions();
  return paginator;
}

export function compose(channel: ChatChannel, text: string, fields?: Partial<Message>): Message {
  const now = nowNs();
  const { user } = channel.getClient();
  const id = generateRandomId();
  return {
    id,
    cid: channel.cid!,
    type: 'regular',
    status: 'sending',
    text,
    user,
    created_at: now,
    updated_at: now,
    ...fields,
  };
}

/** Gives the message as it is held after the service took it. */
export async function say(channel: ChatChannel, text: string, fields?: Partial<Message>): Promise<Message> {
  const localMessage = compose(channel, text, fields);
  await channel.messageOperations.send({ localMessage });
  return channel.messages.get(localMessage.id)?.message ?? localMessage;
}

/** Writes and sends a poll of three options. Gives its id. */
export async function sendPoll(
  { messageComposer }: ChatChannel,
  rules?: Partial<PollDraft>,
): Promise<string> {
  const { pollComposer } = messageComposer;
  const options = ['Sea', 'Hills', 'Home'].map((text) => ({ id: text, text }));
  pollComposer.initState();
  await pollComposer.updateFields({ data: { name: 'Where to?', options, ...rules } });
  const { id } = pollComposer;
  await messageComposer.createPoll();
  await messageComposer.send();
  return id;
}

export const textsOf = ({ messagePaginator }: Pick<ChatChannel, 'messagePaginator'>) =>
  messagePaginator.items?.map(({ text }) => text);

export const statesOf = ({ messagePaginator }: Pick<ChatChannel, 'messagePaginator'>) =>
  messagePaginator.items?.map(({ text, status }) => `${text}: ${status}`);

/** The same chat as another phone holds it. */
export const chatOf = ({ client }: Phone, { id }: ChatChannel) => client.channel('messaging', id);

/** For what may never end, or fail. */
export const queued = (promise: Promise<unknown>) => void promise.catch(() => {});

export const eventually = <Value>(read: () => Value) => expect.poll(read, { timeout: 10_000, interval: 10 });
