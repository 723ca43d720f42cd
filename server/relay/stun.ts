// The packets of STUN (RFC 8489) and TURN (RFC 8656), as far as a browser or a phone uses them.
import { createHash, createHmac, timingSafeEqual } from 'node:crypto';
import { crc32 } from 'node:zlib';
import ipaddr from 'ipaddr.js';

export const Method = {
  binding: 0x1,
  allocate: 0x3,
  refresh: 0x4,
  permit: 0x8,
  bindChannel: 0x9,
  send: 0x16,
  data: 0x17,
} as const;

/** Added to a request's method, they give the type of its answer. */
export const SUCCESS = 0x100;
export const FAILURE = 0x110;

export const Attribute = {
  user: 0x6,
  integrity: 0x8,
  error: 0x9,
  channel: 0xc,
  lifetime: 0xd,
  peer: 0x12,
  data: 0x13,
  realm: 0x14,
  nonce: 0x15,
  relayed: 0x16,
  mapped: 0x20,
  fingerprint: 0x8028,
} as const;

export type Field = [attribute: number, value: Buffer | string];

export interface Message {
  type: number;
  id: Buffer;
  fields: Map<number, Buffer>;
  /** The bytes that the integrity field vouches for. */
  signed?: Buffer;
}

const COOKIE = Buffer.from('2112a442', 'hex');
const PORT_MASK = 0x2112;
const HEAD_SIZE = 20;
const DIGEST_SIZE = 20;

const padded = (length: number) => (length + 3) & ~3;
const digest = (key: Buffer, bytes: Buffer) => createHmac('sha1', key).update(bytes).digest();

export const uint32 = (value: number) => Buffer.from([value >>> 24, value >>> 16, value >>> 8, value]);
export const isChannelNumber = (value: number) => value >> 14 === 1;

/** A number, a length and padded content: the form of a field and of a packet on a channel alike. */
export const frame = (number: number, content: Buffer) =>
  Buffer.concat([uint32((number << 16) | content.length), content], 4 + padded(content.length));

/** How long the packet at the start of a stream is. Needs its first four bytes. */
export const packetSize = (bytes: Buffer) =>
  (isChannelNumber(bytes.readUInt16BE(0)) ? 4 : HEAD_SIZE) + padded(bytes.readUInt16BE(2));

/** Gives nothing for what is not a whole message. Fields behind the signature are unsigned, and left out. */
export function parse(packet: Buffer): Message | undefined {
  if (packet.length < HEAD_SIZE || !COOKIE.equals(packet.subarray(4, 8))) return undefined;
  if (packet.readUInt16BE(2) + HEAD_SIZE !== packet.length) return undefined;
  const message: Message = { type: packet.readUInt16BE(0), id: packet.subarray(8, 20), fields: new Map() };
  for (let at = HEAD_SIZE; at + 4 <= packet.length && !message.signed; ) {
    const attribute = packet.readUInt16BE(at);
    const end = at + 4 + packet.readUInt16BE(at + 2);
    if (end > packet.length) return undefined;
    if (!message.fields.has(attribute)) message.fields.set(attribute, packet.subarray(at + 4, end));
    if (attribute === Attribute.integrity) {
      message.signed = Buffer.from(packet.subarray(0, at));
      message.signed.writeUInt16BE(at + 4 + DIGEST_SIZE - HEAD_SIZE, 2);
    }
    at = padded(end);
  }
  return message;
}

/** Appends a field that is computed over the packet, whose stated length must count that field already. */
function seal(packet: Buffer, attribute: number, size: number, compute: (bytes: Buffer) => Buffer) {
  packet.writeUInt16BE(packet.length + 4 + size - HEAD_SIZE, 2);
  return Buffer.concat([packet, frame(attribute, compute(packet))]);
}

export function encode(type: number, id: Buffer, fields: Field[], key?: Buffer): Buffer {
  const body = fields.map(([attribute, value]) => frame(attribute, Buffer.from(value)));
  const plain = Buffer.concat([uint32(type << 16), COOKIE, id, ...body]);
  const signed = key ? seal(plain, Attribute.integrity, DIGEST_SIZE, (bytes) => digest(key, bytes)) : plain;
  return seal(signed, Attribute.fingerprint, 4, (bytes) => uint32(crc32(bytes) ^ 0x5354554e));
}

export const signingKey = (username: string, realm: string, password: string) =>
  createHash('md5').update(`${username}:${realm}:${password}`).digest();

export function isSignedWith({ fields, signed }: Message, key: Buffer): boolean {
  const proof = fields.get(Attribute.integrity);
  return !!signed && proof?.length === DIGEST_SIZE && timingSafeEqual(proof, digest(key, signed));
}

export function encodeAddress(ip: string, port: number, id: Buffer): Buffer {
  const mask = Buffer.concat([COOKIE, id]);
  const bytes = ipaddr.process(ip.replace(/%.*/, '')).toByteArray();
  const family = bytes.length === 4 ? 1 : 2;
  const masked = bytes.map((byte, index) => byte ^ mask.readUInt8(index));
  return Buffer.concat([uint32((family << 16) | (port ^ PORT_MASK)), Buffer.from(masked)]);
}

export const portOf = (address: Buffer) => address.readUInt16BE(2) ^ PORT_MASK;

export const encodeError = (code: number) => Buffer.from([0, 0, Math.floor(code / 100), code % 100]);
