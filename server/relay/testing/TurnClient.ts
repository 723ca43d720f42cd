/*
 * Speaks TURN to a relay from inside a test, over UDP or TCP. A request goes out through `ask`,
 * which waits on an emitter under the hex of its transaction id. `receive` sorts what comes back:
 * channel frames and data messages end up as text in `heard`, other parsed messages wake the
 * waiting `ask`. `allocate` belongs first, since it fills `proof` and `key`, which later requests
 * carry.
 */
import { randomBytes } from 'node:crypto';
import { createSocket } from 'node:dgram';
import { EventEmitter, on } from 'node:events';
import { connect } from 'node:net';
import {
  Attribute,
  encode,
  encodeAddress,
  type Field,
  frame,
  isChannelNumber,
  Method,
  packetSize,
  parse,
  portOf,
  signingKey,
  uint32,
} from '../stun';

export const LOOPBACK = '127.0.0.1';

type Fields = (id: Buffer) => Field[];

/** Just enough of a TURN client to misbehave. It closes when its test ends. */
export class TurnClient {
  readonly heard: string[] = [];
  readonly send: (packet: Buffer) => void;
  relayedPort = 0;
  proof: Field[] = [];
  key?: Buffer;
  private readonly answers = new EventEmitter();

  constructor(port: number, transport: 'udp' | 'tcp' = 'udp') {
    if (transport === 'udp') {
      const socket = createSocket('udp4').on('message', (packet) => this.receive(packet));
      this.send = (packet) => socket.send(packet, port, LOOPBACK);
      onTestFinished(() => void socket.close());
    } else {
      const socket = connect(port, LOOPBACK).setNoDelay();
      let rest = Buffer.alloc(0);
      socket.on('data', (chunk) => {
        rest = Buffer.concat([rest, chunk]);
        // A chunk may hold part of a packet or several. The size is read only once four bytes are
        // there: with 30 bytes waiting and a packet of 20, the 20 are handed on and 10 stay for
        // the next chunk.
        for (; rest.length >= 4 && rest.length >= packetSize(rest); rest = rest.subarray(packetSize(rest)))
          this.receive(rest.subarray(0, packetSize(rest)));
      });
      // In two pieces, as a stream may deliver it.
      this.send = (packet) => [packet.subarray(0, 3), packet.subarray(3)].map((part) => socket.write(part));
      onTestFinished(() => void socket.destroy());
    }
  }

  /** Gives the code of the answer, 200 for a success. */
  async allocate({ username, credential }: { username: string; credential: string }) {
    // On a new client this goes out without proof, only to learn the realm and the nonce from the
    // answer. The second request repeats it signed.
    const { fields } = await this.ask(Method.allocate);
    const realm = fields.get(Attribute.realm)!;
    this.key = signingKey(username, realm.toString(), credential);
    this.proof = [
      [Attribute.user, username],
      [Attribute.realm, realm],
      [Attribute.nonce, fields.get(Attribute.nonce)!],
    ];
    const answer = await this.ask(Method.allocate);
    if (answer.code === 200) this.relayedPort = portOf(answer.fields.get(Attribute.relayed)!);
    return answer.code;
  }

  async permit(ip: string, port: number) {
    return (await this.ask(Method.permit, (id) => [[Attribute.peer, encodeAddress(ip, port, id)]])).code;
  }

  async bind(channel: number, port: number) {
    // The channel number fills the upper two of four bytes: 0x4000 becomes 40 00 00 00.
    const fields: Fields = (id) => [
      [Attribute.channel, uint32(channel << 16)],
      [Attribute.peer, encodeAddress(LOOPBACK, port, id)],
    ];
    return (await this.ask(Method.bindChannel, fields)).code;
  }

  tell(port: number, text: string, ip = LOOPBACK) {
    const id = randomBytes(12);
    const peer: Field = [Attribute.peer, encodeAddress(ip, port, id)];
    this.send(encode(Method.send, id, [peer, [Attribute.data, text]]));
  }

  tellOn(channel: number, text: string) {
    this.send(frame(channel, Buffer.from(text)));
  }

  /** Once this is answered, the relay has dealt with all that this client sent before. */
  async settle() {
    await this.ask(Method.binding);
  }

  /** Asks again until it is answered, as a client over UDP must. */
  async ask(type: number, fieldsFor: Fields = () => []) {
    const id = randomBytes(12);
    const packet = encode(type, id, [...fieldsFor(id), ...this.proof], this.key);
    // Listens before sending, so that even an immediate answer is caught.
    const answers = on(this.answers, id.toString('hex'));
    // Each repeat has the same id, so an answer to whichever copy settles the request. There is no
    // limit: without an answer this waits on.
    const repeat = setInterval(() => this.send(packet), 500).unref();
    this.send(packet);
    const fields: Map<number, Buffer> = (await answers.next()).value[0];
    clearInterval(repeat);
    // Removes the listener; a second answer to a repeated packet then goes nowhere.
    await answers.return?.();
    const error = fields.get(Attribute.error);
    // Byte 2 holds the hundreds and byte 3 the rest: 4 and 1 give 401.
    return { fields, code: error ? error[2]! * 100 + error[3]! : 200 };
  }

  private receive(packet: Buffer) {
    const message = parse(packet);
    const channel = packet.readUInt16BE(0);
    // Channel frames have no STUN header, only number and length. Cutting at the length drops any
    // padding: "hi" on 0x4000 is heard as "#16384 hi".
    if (isChannelNumber(channel))
      this.heard.push(`#${channel} ${packet.subarray(4, 4 + packet.readUInt16BE(2))}`);
    else if (message?.type === Method.data) this.heard.push(`${message.fields.get(Attribute.data)}`);
    else if (message) this.answers.emit(message.id.toString('hex'), message.fields);
  }
}
