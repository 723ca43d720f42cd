/*
 * Runs one connection under a single timer that alternates between two states. While an answer is
 * awaited, the timer's end means the line is lost; once a frame has come, it means the next ping.
 * The wait begins with the greeting, so a socket that never opens ends at the welcome limit.
 * Closing and losing share one flag, after which frames, pings and sends are dropped.
 */
import type { OpenSocket, Socket } from './socket';
import type { Cancel, Timers } from './Timers';

export type Ping = { type: 'ping' };

interface Listener<Outgoing, Incoming> {
  hello(): Outgoing;
  onFrame(frame: Incoming): void;
  onLost(): void;
}

/** One socket, watched with pings: a dead line gives no sign by itself. Silent once it is closed or lost. */
export class LiveSocket<Outgoing, Incoming extends { type: string }> {
  isDisconnected = false;
  /** How many milliseconds the last greeting or ping took to be answered. */
  roundTrip = 0;
  private readonly askedAt: number[] = [];
  private readonly socket: Socket<Outgoing | Ping>;
  private cancelTimer?: Cancel;
  private isAwaitingAnswer = true;

  constructor(
    open: OpenSocket<Outgoing | Ping, Incoming>,
    private readonly timers: Timers,
    private readonly listener: Listener<Outgoing, Incoming>,
    welcomeLimit: number,
  ) {
    this.socket = open({
      onOpen: () => this.ask(listener.hello()),
      onFrame: (frame) => this.receive(frame),
      onClose: () => this.lose(),
    });
    this.setTimer(welcomeLimit, () => this.lose());
  }

  send(frame: Outgoing | Ping): void {
    if (!this.isDisconnected) this.socket.send(frame);
  }

  ping(): void {
    if (this.isAwaitingAnswer || this.isDisconnected) return;
    this.isAwaitingAnswer = true;
    this.setTimer(this.timers.timing.pongLimit, () => this.lose());
    this.ask({ type: 'ping' });
  }

  close(): void {
    if (this.isDisconnected) return;
    this.isDisconnected = true;
    this.cancelTimer?.();
    this.socket.close();
  }

  private ask(frame: Outgoing | Ping): void {
    this.askedAt.push(Date.now());
    this.send(frame);
  }

  private receive(frame: Incoming): void {
    if (this.isDisconnected) return;
    if (['welcome', 'pong'].includes(frame.type))
      this.roundTrip = Date.now() - (this.askedAt.shift() ?? Date.now());
    // The first frame after a question, of whatever type, proves the line and starts the rest;
    // later frames do not move the ping. With the default timing, an answer at 0 s puts the ping
    // at 20 s, and silence after it ends the line at 28 s.
    if (this.isAwaitingAnswer) this.setTimer(this.timers.timing.pingInterval, () => this.ping());
    this.isAwaitingAnswer = false;
    this.listener.onFrame(frame);
  }

  private lose(): void {
    if (this.isDisconnected) return;
    // Closing sets the flag first, so the close event that follows stops above and the listener
    // hears of the loss once.
    this.close();
    this.listener.onLost();
  }

  private setTimer(ms: number, run: () => void): void {
    this.cancelTimer?.();
    this.cancelTimer = this.timers.after(ms, run);
  }
}
