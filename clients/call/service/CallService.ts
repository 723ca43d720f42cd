import {
  CALL_SOCKET_PATH,
  type CallAnswerOf,
  type CallClientFrame,
  type CallOperationName,
  type CallRecord,
  type CallRequestOf,
  type CallServerFrame,
  type CallUser,
  FILES_PATH,
  type RefusedFrame,
  type Signal,
} from '../../protocol';
import {
  type Cancel,
  Connection,
  noNetworkError,
  notConnectedError,
  type OpenSocket,
  openWebSocket,
  RequestError,
  type TokenSource,
  type WebSocketClass,
} from '../../shared';
import type { CallTimers } from '../timing';

export type OpenCallSocket = OpenSocket<CallClientFrame, CallServerFrame | RefusedFrame>;

export interface ServiceOptions {
  /** The service's origin; without it, the page's own. */
  baseURL?: string;
  /** For engines without one of their own, such as Node 20. */
  WebSocket?: WebSocketClass;
  openSocket?: OpenCallSocket;
}

interface Listener {
  onFrame(frame: CallServerFrame): void;
  onHealthy(): void;
  onLost(): void;
  onRefused(): void;
}

interface Pending {
  frame: Extract<CallClientFrame, { type: 'request' }>;
  isSent: boolean;
  /** How long it waits for a connection, and then for its answer. */
  patience: number;
  cancelLimit: Cancel;
  resolve(answer: unknown): void;
  reject(error: Error): void;
}

const hostOf = (origin: string) => (origin ? new URL(origin).hostname.replace(/^\[|\]$/g, '') : 'localhost');

/** The socket to the call service. Requests keep their order, and are sent again on a new socket until answered. */
export class CallService {
  isOnline = true;
  private readonly connection: Connection<CallClientFrame, CallServerFrame>;
  private readonly pending = new Map<number, Pending>();
  private readonly origin: string;
  private lastId = 0;
  private heardAt = 0;
  private isEnded = false;

  constructor(
    key: string,
    private readonly tokens: TokenSource,
    private readonly timers: CallTimers,
    { baseURL = globalThis.location?.origin ?? '', WebSocket, openSocket }: ServiceOptions,
    private readonly listener: Listener,
  ) {
    this.origin = baseURL.replace(/\/+$/, '');
    const address = this.origin + CALL_SOCKET_PATH;
    this.connection = new Connection({
      service: 'call',
      // Nobody waits for this connection, so nobody would try again.
      isPatient: true,
      timers,
      openSocket: openSocket ?? ((handlers) => openWebSocket(address, handlers, WebSocket)),
      hello: (token) => ({ type: 'hello', key, token, host: hostOf(baseURL), is_new: this.heardAt === 0 }),
      onFrame: (frame) => this.receive(frame),
      onStatus: ({ isHealthy, refusal }) => {
        if (isHealthy) for (const pending of this.pending.values()) this.ask(pending);
        else if (!refusal) listener.onLost();
      },
      onHealthy: () => listener.onHealthy(),
      onGivenUp: (error) => {
        this.failAll(error);
        listener.onRefused();
      },
    });
  }

  get isHealthy(): boolean {
    return this.connection.isHealthy;
  }

  /** Milliseconds since anything came from it. A first connection may just be slow to open. */
  get silentFor(): number {
    return this.heardAt > 0 ? Date.now() - this.heardAt : 0;
  }

  get roundTrip(): number {
    return this.connection.connection?.roundTrip ?? 0;
  }

  /** A slow line is always silent for a round trip at a time. */
  get isLost(): boolean {
    return this.silentFor >= this.timers.timing.silenceLimit + this.roundTrip;
  }

  /** Connects, or checks that the socket still works. */
  check(): void {
    if (!this.isEnded && this.isOnline) this.connection.open(this.tokens).catch(() => {});
  }

  /** After a sleep a socket can be dead without a sign. Any other answers at once, and a new one would be slower. */
  wake(): void {
    const { timers, roundTrip } = this;
    this.check();
    timers.after(timers.timing.wakeLimit + roundTrip, () => {
      if (this.isHealthy && this.isLost) this.reconnect();
    });
  }

  /** Does nothing while no socket is wanted. */
  reconnect(): void {
    this.connection.reconnect();
  }

  setOnline(isOnline: boolean): void {
    this.isOnline = isOnline;
    if (isOnline) this.check();
    else this.connection.close();
  }

  /**
   * `apply` takes the answer in before the frame after it, which the promise cannot guarantee. A patient request waits for
   * as long as a call goes on without the service, also on a phone that has no network.
   */
  request<Name extends CallOperationName>(
    name: Name,
    body: CallRequestOf<Name>,
    apply?: (answer: CallAnswerOf<Name>) => void,
    isPatient = false,
  ): Promise<CallAnswerOf<Name>> {
    if (this.isEnded) return Promise.reject(notConnectedError());
    if (!this.isOnline && !isPatient) return Promise.reject(noNetworkError());
    const { outageLimit, requestLimit } = this.timers.timing;
    const patience = isPatient ? outageLimit : requestLimit;
    const frame = { type: 'request', id: ++this.lastId, name, body } as const;
    const answer = new Promise<CallAnswerOf<Name>>((settle, reject) => {
      const resolve = (given: CallAnswerOf<Name>) => {
        try {
          apply?.(given);
          settle(given);
        } catch (error) {
          reject(error);
        }
      };
      const cancelLimit = this.limit(frame.id, patience);
      const pending = { frame, resolve, reject, isSent: false, patience, cancelLimit };
      this.pending.set(frame.id, pending);
      if (this.isHealthy) this.ask(pending);
    });
    this.check();
    return answer;
  }

  /** Nobody waits for the answer, and a late one costs no socket: it is soon said again. */
  tell<Name extends CallOperationName>(name: Name, body: CallRequestOf<Name>): void {
    if (this.isHealthy) this.send({ type: 'request', id: ++this.lastId, name, body });
  }

  /** Takes back a join, a ring, and the making of a call that no socket has carried yet. Tells whether there was the last. */
  withdraw(sessionId: string): boolean {
    const own = [...this.pending.values()].filter(
      ({ frame: { body } }) => (body as Partial<CallRequestOf<'join'>>).session_id === sessionId,
    );
    const isRing = ({ body }: Pending['frame']) => Boolean((body as CallRequestOf<'getOrCreate'>).ring);
    const unmade = own.filter(({ frame, isSent }) => frame.name === 'getOrCreate' && !isSent);
    const entering = own.filter(({ frame }) => frame.name === 'join' || isRing(frame));
    for (const { frame } of [...unmade, ...entering]) this.take(frame.id)?.reject(noNetworkError());
    return unmade.length > 0;
  }

  /** Lost without a socket: the phones negotiate anew when it is back. */
  signal(cid: string, to: number, signal: Signal): void {
    if (this.isHealthy) this.send({ type: 'signal', cid, to, signal });
  }

  /** Stored pictures name no host, since one server is reached under several names. */
  withAddress(user: CallUser): CallUser {
    return user.image?.startsWith(FILES_PATH) ? { ...user, image: this.origin + user.image } : user;
  }

  withAddresses(record: CallRecord): CallRecord {
    const members = record.members.map((member) => ({ ...member, user: this.withAddress(member.user) }));
    return { ...record, members, created_by: this.withAddress(record.created_by) };
  }

  end(): void {
    this.isEnded = true;
    this.connection.end();
    this.failAll(notConnectedError());
  }

  /** One that had to wait for the connection gets the whole time for its answer, but only once. */
  private ask(pending: Pending): void {
    const { frame, isSent } = pending;
    if (!isSent) {
      pending.cancelLimit();
      pending.cancelLimit = this.limit(frame.id, pending.patience);
      pending.isSent = true;
    }
    this.send(frame);
  }

  private limit(id: number, patience: number): Cancel {
    return this.timers.after(patience, () => this.giveUp(id));
  }

  private send(frame: CallClientFrame): void {
    this.connection.connection?.send(frame);
  }

  private receive(frame: CallServerFrame): void {
    this.heardAt = Date.now();
    if (frame.type === 'answer') this.take(frame.id)?.resolve(frame.body);
    else if (frame.type === 'failure')
      this.take(frame.id)?.reject(new RequestError(frame.error, frame.status));
    else this.listener.onFrame(frame);
  }

  private giveUp(id: number): void {
    const { providerRefusal: refusal } = this.connection;
    // Without a status it still counts as one that may succeed later.
    this.take(id)?.reject(refusal ? new RequestError(refusal.message, 0) : noNetworkError());
    // The request may yet be carried out, and a seat that it takes would last as long as this socket.
    if (this.isHealthy) this.connection.reconnect();
  }

  private take(id: number): Pending | undefined {
    const pending = this.pending.get(id);
    pending?.cancelLimit();
    this.pending.delete(id);
    return pending;
  }

  private failAll(error: Error): void {
    for (const id of this.pending.keys()) this.take(id)?.reject(error);
  }
}
