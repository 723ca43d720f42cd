import { createHmac, randomBytes } from 'node:crypto';
import {
  Attribute,
  encode,
  encodeAddress,
  encodeError,
  FAILURE,
  type Field,
  frame,
  isChannelNumber,
  isSignedWith,
  type Message,
  Method,
  parse,
  portOf,
  SUCCESS,
  signingKey,
  uint32,
} from './stun';

/** Lets one person use the relay for one call. */
export interface Pass {
  cid: string;
  username: string;
  credential: string;
}

/** The way back to one socket of a client. */
export interface Link {
  name: string;
  ip: string;
  port: number;
  send(packet: Buffer): void;
}

interface Holder {
  cid: string;
  key: Buffer;
  allocations: Set<Allocation>;
}

interface Allocation {
  link: Link;
  holder: Holder;
  port: number;
  expiry: NodeJS.Timeout;
  channelOfPort: Map<number, number>;
  portOfChannel: Map<number, number>;
}

/** The fields of a success, or the code of a refusal. */
type Outcome = Field[] | number;

const Refusal = { malformed: 400, unknown: 401, forbidden: 403, mismatch: 437, staleNonce: 438, full: 486 };

const REALM = 'vinto';
const LIFETIME_S = 600;
const FIRST_PORT = 49152;
const PORT_COUNT = 16000;
const MAX_ALLOCATIONS = 8000;
/** A phone takes one for each peer, network and transport, and anew at each restart. */
export const MAX_ALLOCATIONS_PER_PASS = 256;
/** Twenty people on two networks each take 3040 while all of them look for new paths. */
const MAX_ALLOCATIONS_PER_CALL = MAX_ALLOCATIONS / 2;
const MAX_CHANNELS = 64;
const SIGNED_METHODS: number[] = [Method.allocate, Method.refresh, Method.permit, Method.bindChannel];

/**
 * A closed TURN server: packets pass in memory, and only between two allocations of one call. The relayed
 * addresses are made up and have no socket, so nothing can be sent to an address that a client names.
 */
export class Switchboard {
  private readonly holders = new Map<string, Holder>();
  private readonly byLink = new Map<string, Allocation>();
  private readonly byPort = new Map<number, Allocation>();
  private readonly nonceKey = randomBytes(16);
  private readonly madeUpBytes: Buffer;
  private lastPort = 0;

  /** `catchUp` admits and revokes whatever has been ordered so far. */
  constructor(
    private readonly madeUpIp: string,
    private readonly catchUp: () => void,
  ) {
    this.madeUpBytes = encodeAddress(madeUpIp, 0, Buffer.alloc(12)).subarray(4);
  }

  admit({ cid, username, credential }: Pass): void {
    this.holders.set(username, { cid, key: signingKey(username, REALM, credential), allocations: new Set() });
  }

  revoke(username: string): void {
    for (const allocation of this.holders.get(username)?.allocations ?? []) this.release(allocation);
    this.holders.delete(username);
  }

  serves(link: Link): boolean {
    return this.byLink.has(link.name);
  }

  forget(link: Link): void {
    const allocation = this.byLink.get(link.name);
    if (allocation) this.release(allocation);
  }

  receive(packet: Buffer, link: Link): void {
    if (packet.length < 4) return;
    const own = this.byLink.get(link.name);
    const channel = packet.readUInt16BE(0);
    if (isChannelNumber(channel)) {
      this.forward(own, own?.portOfChannel.get(channel), packet.subarray(4, 4 + packet.readUInt16BE(2)));
      return;
    }
    const message = parse(packet);
    if (message?.type === Method.send) {
      this.forward(own, this.peerPort(message), message.fields.get(Attribute.data));
    } else if (message?.type === Method.binding) {
      link.send(encode(Method.binding | SUCCESS, message.id, [mappedAddress(link, message)]));
    } else if (message && SIGNED_METHODS.includes(message.type)) {
      this.catchUp();
      link.send(this.answer(message, link));
    }
  }

  private forward(from?: Allocation, toPort?: number, data?: Buffer): void {
    const to = toPort === undefined ? undefined : this.byPort.get(toPort);
    if (!from || !data || to?.holder.cid !== from.holder.cid) return;
    const channel = to.channelOfPort.get(from.port);
    if (channel) {
      to.link.send(frame(channel, data));
    } else {
      const id = randomBytes(12);
      const sender: Field = [Attribute.peer, encodeAddress(this.madeUpIp, from.port, id)];
      to.link.send(encode(Method.data, id, [sender, [Attribute.data, data]]));
    }
  }

  private answer(request: Message, link: Link): Buffer {
    const { type, id, fields } = request;
    const refuse = (code: number, more: Field[], key?: Buffer) =>
      encode(type | FAILURE, id, [[Attribute.error, encodeError(code)], ...more], key);
    // Bound to the address, so that a request which was overheard is of no use from another.
    const nonce = createHmac('sha256', this.nonceKey).update(link.name).digest('hex').slice(0, 16);
    const challenge: Field[] = [
      [Attribute.realm, REALM],
      [Attribute.nonce, nonce],
    ];
    const holder = this.holders.get(fields.get(Attribute.user)?.toString() ?? '');
    if (!holder || !isSignedWith(request, holder.key)) return refuse(Refusal.unknown, challenge);
    if (fields.get(Attribute.nonce)?.toString() !== nonce) return refuse(Refusal.staleNonce, challenge);

    const outcome = this.perform(request, link, holder);
    return typeof outcome === 'number'
      ? refuse(outcome, [], holder.key)
      : encode(type | SUCCESS, id, outcome, holder.key);
  }

  private perform(request: Message, link: Link, holder: Holder): Outcome {
    const own = this.byLink.get(link.name);
    if (own && own.holder !== holder) return Refusal.mismatch;
    // A request that is sent again, because its answer was lost, gets the same allocation.
    if (request.type === Method.allocate) return this.describe(own ?? this.allocate(link, holder), request);
    if (!own) return Refusal.mismatch;
    if (request.type === Method.refresh) return this.refresh(own, request);
    const peerPort = this.peerPort(request);
    if (peerPort === undefined) return Refusal.forbidden;
    // A permission needs no record: everybody in the call has it, and nobody else can get it.
    return request.type === Method.permit ? [] : bindChannel(own, peerPort, request);
  }

  private allocate(link: Link, holder: Holder): Allocation | undefined {
    if (holder.allocations.size >= MAX_ALLOCATIONS_PER_PASS) return undefined;
    if (this.countIn(holder.cid) >= MAX_ALLOCATIONS_PER_CALL || this.byPort.size >= MAX_ALLOCATIONS)
      return undefined;
    do this.lastPort = (this.lastPort + 1) % PORT_COUNT;
    while (this.byPort.has(FIRST_PORT + this.lastPort));
    const allocation: Allocation = {
      link,
      holder,
      port: FIRST_PORT + this.lastPort,
      expiry: setTimeout(() => this.release(allocation), LIFETIME_S * 1000).unref(),
      channelOfPort: new Map(),
      portOfChannel: new Map(),
    };
    holder.allocations.add(allocation);
    this.byLink.set(link.name, allocation);
    this.byPort.set(allocation.port, allocation);
    return allocation;
  }

  private countIn(cid: string): number {
    let count = 0;
    for (const holder of this.holders.values()) if (holder.cid === cid) count += holder.allocations.size;
    return count;
  }

  private describe(allocation: Allocation | undefined, request: Message): Outcome {
    if (!allocation) return Refusal.full;
    return [
      [Attribute.relayed, encodeAddress(this.madeUpIp, allocation.port, request.id)],
      mappedAddress(allocation.link, request),
      [Attribute.lifetime, uint32(LIFETIME_S)],
    ];
  }

  private refresh(allocation: Allocation, { fields }: Message): Outcome {
    const isEnding = fields.get(Attribute.lifetime)?.equals(uint32(0));
    if (isEnding) this.release(allocation);
    else allocation.expiry.refresh();
    return [[Attribute.lifetime, uint32(isEnding ? 0 : LIFETIME_S)]];
  }

  private release(allocation: Allocation): void {
    clearTimeout(allocation.expiry);
    allocation.holder.allocations.delete(allocation);
    this.byLink.delete(allocation.link.name);
    this.byPort.delete(allocation.port);
  }

  /** Nothing for any address but the made-up one. */
  private peerPort({ fields }: Message): number | undefined {
    const address = fields.get(Attribute.peer);
    return address && this.madeUpBytes.equals(address.subarray(4)) ? portOf(address) : undefined;
  }
}

const mappedAddress = ({ ip, port }: Link, { id }: Message): Field => [
  Attribute.mapped,
  encodeAddress(ip, port, id),
];

function bindChannel({ channelOfPort, portOfChannel }: Allocation, port: number, request: Message): Outcome {
  const field = request.fields.get(Attribute.channel);
  const channel = field?.length === 4 ? field.readUInt16BE(0) : 0;
  const isRenewal = channelOfPort.get(port) === channel;
  const isFree = !channelOfPort.has(port) && !portOfChannel.has(channel) && channelOfPort.size < MAX_CHANNELS;
  if (!isChannelNumber(channel) || !(isRenewal || isFree)) return Refusal.malformed;
  channelOfPort.set(port, channel);
  portOfChannel.set(channel, port);
  return [];
}
