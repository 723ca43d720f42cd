import { once } from 'node:events';
import { WebSocket } from 'ws';
import {
  CALL_SOCKET_PATH,
  type CallAnswerOf,
  type CallClientFrame,
  type CallOperationName,
  type CallRequestOf,
  type CallServerFrame,
  type RefusedFrame,
} from '../../clients/protocol';
import type { TestPerson, TestServer } from './TestServer';

type Frame = CallServerFrame | RefusedFrame;

/** A bare socket to the call service that keeps every frame. */
export class TestCallSocket {
  readonly frames: Frame[] = [];
  private lastId = 0;

  private constructor(readonly socket: WebSocket) {
    socket.on('message', (data) => this.frames.push(JSON.parse(String(data))));
    socket.on('error', () => {});
  }

  /** Settles with the first frame, be it the welcome or a refusal. */
  static async connect(
    server: Pick<TestServer, 'url' | 'serviceKey'>,
    person: TestPerson,
    { isNew, ...options }: { autoPong?: boolean; isNew?: boolean } = {},
  ) {
    const key = await server.serviceKey();
    const line = new TestCallSocket(
      new WebSocket(server.url.replace('http', 'ws') + CALL_SOCKET_PATH, options),
    );
    await once(line.socket, 'open');
    line.send({ type: 'hello', key, token: person.chatToken, host: 'vinto.test', is_new: isNew });
    await once(line.socket, 'message');
    return line;
  }

  all<Type extends Frame['type']>(type: Type) {
    return this.frames.filter((frame): frame is Extract<Frame, { type: Type }> => frame.type === type);
  }

  /** The latest record that was sent. */
  get record() {
    return this.all('call').at(-1)?.call;
  }

  send(frame: CallClientFrame) {
    this.socket.send(JSON.stringify(frame));
  }

  /** A refusal rejects with its sentence and `status`, which is 401 when the socket itself was refused. */
  async ask<Name extends CallOperationName>(
    name: Name,
    body: CallRequestOf<Name>,
  ): Promise<CallAnswerOf<Name>> {
    const id = ++this.lastId;
    this.send({ type: 'request', id, name, body });
    for (;;) {
      const reply = this.frames.find(
        (frame) => frame.type === 'refused' || ('id' in frame && frame.id === id),
      );
      if (reply?.type === 'answer') return reply.body as CallAnswerOf<Name>;
      if (reply && 'error' in reply)
        throw Object.assign(new Error(reply.error), { status: 'status' in reply ? reply.status : 401 });
      await once(this.socket, 'message');
    }
  }

  /** Whatever was sent before, either way, has been dealt with afterwards. */
  async drain() {
    await this.ask('queryCalls', { limit: 1 });
    return this;
  }
}
