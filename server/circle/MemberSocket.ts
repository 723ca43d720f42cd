import type { WebSocket } from 'ws';
import type { RefusedFrame } from '../../clients/protocol';
import { Refused } from '../core/errors';
import type { Takes } from '../core/request';
import { type Caller, type ChatTokens, TokenExpired } from './ChatTokens';

type Hello = { type: 'hello'; key: string; token: string };

const MAX_UNSENT_BYTES = 4 * 1024 * 1024;
const BEAT_MS = 3000;
const ANSWER_MS = 3000;
const PONG = JSON.stringify({ type: 'pong' });
const UNREADABLE = 'The request could not be read.';

/** A member's socket to one of the services, from its "hello" to its end. */
export abstract class MemberSocket<Frame extends { type: string }> {
  private isGreeted = false;
  private silentMs = 0;
  private question?: Promise<boolean>;
  private heartbeat?: ReturnType<typeof setInterval>;

  constructor(
    private readonly tokens: ChatTokens,
    private readonly socket: WebSocket,
    private readonly admit: (userId: string) => void,
    private readonly frames: Takes<Frame>,
  ) {
    socket.on('message', (data) => this.receive(String(data)));
    socket.on('pong', () => {
      this.silentMs = 0;
    });
    socket.on('close', () => this.end());
  }

  /** After this a socket counts as dead. It is pinged when a third has passed. */
  protected get longestSilenceMs() {
    return 60_000;
  }

  protected abstract enter(caller: Caller, hello: Extract<Frame, Hello>): Promise<void>;

  /** May come twice, and without `enter`. */
  protected abstract leave(silentMs: number): void;

  /** A frame besides the first "hello" and "ping". */
  protected take(_frame: Frame) {
    this.refuse(UNREADABLE);
  }

  /** A client that does not keep up is cut off: it catches up from the database when it comes back. */
  protected send(frame: Buffer | string) {
    if (this.socket.bufferedAmount > MAX_UNSENT_BYTES) this.socket.terminate();
    else this.socket.send(frame, { binary: false });
  }

  /** Whether the other end answers a ping soon. */
  protected answers(): Promise<boolean> {
    const { socket } = this;
    this.question ??= new Promise((resolve) => {
      const settle = (hasAnswered: boolean) => {
        clearTimeout(timer);
        socket.off('pong', onPong);
        this.question = undefined;
        resolve(hasAnswered);
      };
      const onPong = () => settle(true);
      const timer = setTimeout(settle, ANSWER_MS, false).unref();
      socket.on('pong', onPong).ping();
    });
    return this.question;
  }

  protected refuse(error: string, expired?: boolean) {
    this.send(
      JSON.stringify({ type: 'refused', error, expired: expired || undefined } satisfies RefusedFrame),
    );
    this.socket.close();
    this.end();
  }

  private read(text: string) {
    try {
      return this.frames.schema.parse(JSON.parse(text));
    } catch {
      return undefined;
    }
  }

  private receive(text: string) {
    this.silentMs = 0;
    const frame = this.read(text);
    if (!frame) return this.refuse(UNREADABLE);
    if (frame.type === 'ping') return this.send(PONG);
    if (frame.type !== 'hello' || this.isGreeted) return this.take(frame);
    this.isGreeted = true;
    this.greet(frame as Extract<Frame, Hello>).catch((error) => {
      if (error instanceof Refused) return this.refuse(error.message, error instanceof TokenExpired);
      console.error(error);
      this.socket.terminate();
    });
  }

  private async greet(hello: Extract<Frame, Hello>) {
    if (hello.key !== this.tokens.serviceKey)
      throw new Refused(403, 'This app belongs to another circle. Sign in again.');
    const caller = await this.tokens.verify(hello.token);
    this.admit(caller.userId);
    if (this.socket.readyState !== this.socket.OPEN) return;
    this.heartbeat = setInterval(() => this.beat(), BEAT_MS);
    await this.enter(caller, hello);
  }

  /** Counts beats and not time: while the server itself stands still, nobody is silent. */
  private beat() {
    this.silentMs += BEAT_MS;
    if (this.silentMs >= this.longestSilenceMs) this.socket.terminate();
    else if (this.silentMs >= this.longestSilenceMs / 3) this.socket.ping();
  }

  private end() {
    clearInterval(this.heartbeat);
    this.leave(this.silentMs);
  }
}
