import type { AnswerOf, OperationName, RequestOf } from '../../protocol';
import { noNetworkError, RequestError } from '../../shared';
import type { Socket, SocketHandlers, Transport } from '../transport/Transport';

/** Stands between a client and the answer to one request. */
export type Meddler = <Answer>(send: () => Promise<Answer>, name: OperationName) => Promise<Answer>;

/** A phone's line to the real service, which a test can cut, hold up and make lose things. */
export class Line implements Transport {
  readonly requests: OperationName[] = [];
  socketsOpened = 0;
  isDown = false;
  /** Applies to every request that has no meddler of its own. */
  meddle: Meddler = (send) => send();
  private readonly once = new Map<OperationName, Meddler>();
  private readonly cuts = new Set<() => void>();
  private heldFrames?: (() => void)[];

  constructor(private readonly real: Transport) {}

  async request<Name extends OperationName>(
    name: Name,
    body: RequestOf<Name>,
    token: string,
  ): Promise<AnswerOf<Name>> {
    if (this.isDown) throw noNetworkError();
    this.requests.push(name);
    const meddle = this.once.get(name) ?? this.meddle;
    this.once.delete(name);
    return meddle(() => this.real.request(name, body, token), name);
  }

  async upload(...args: Parameters<Transport['upload']>) {
    if (this.isDown) throw noNetworkError();
    return this.real.upload(...args);
  }

  openSocket(handlers: SocketHandlers): Socket {
    this.socketsOpened += 1;
    const socket = this.real.openSocket({
      ...handlers,
      onOpen: () => (this.isDown ? handlers.onClose() : handlers.onOpen()),
      onFrame: (frame) => {
        if (this.heldFrames) this.heldFrames.push(() => handlers.onFrame(frame));
        else handlers.onFrame(frame);
      },
    });
    this.cuts.add(handlers.onClose);
    return socket;
  }

  cutSocket(): void {
    for (const cut of this.cuts) cut();
    this.cuts.clear();
  }

  goDown(): void {
    this.isDown = true;
    this.cutSocket();
  }

  /** The socket falls silent without closing. */
  holdFrames(): void {
    this.heldFrames ??= [];
  }

  releaseFrames(): void {
    const frames = this.heldFrames ?? [];
    this.heldFrames = undefined;
    for (const deliver of frames) deliver();
  }

  /** The service turns the next such request down. */
  refuse(name: OperationName): void {
    this.once.set(name, () => Promise.reject(new RequestError('No.', 403)));
  }

  /** The next such request is carried out, and its answer never comes. */
  loseAnswer(name: OperationName): void {
    this.once.set(name, async (send) => {
      await send();
      throw noNetworkError();
    });
  }

  /** Settles once the service has answered the next such request; the result lets the answer through. */
  holdAnswer(name: OperationName): Promise<() => void> {
    return new Promise((answered) => {
      this.once.set(name, async (send) => {
        const answer = await send();
        await new Promise<void>(answered);
        return answer;
      });
    });
  }
}
