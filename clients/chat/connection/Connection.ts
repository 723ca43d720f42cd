import { type Cursor, nowNs, nsToMs, type ServerFrame, type TimestampNS } from '../../protocol';
import { asError } from '../http/errors';
import { StateStore } from '../store/StateStore';
import type { Cancel, Timers } from '../Timers';
import { notConnectedError, statusOf } from '../transport/Api';
import type { TokenSource } from '../transport/TokenSource';
import type { Transport } from '../transport/Transport';
import { LiveSocket } from './LiveSocket';

type Refused = Extract<ServerFrame, { type: 'refused' }>;
export type DataFrame = Exclude<ServerFrame, Refused>;

interface ConnectionOptions {
  key: string;
  transport: Transport;
  timers: Timers;
  cursor(): Cursor | undefined;
  onFrame(frame: DataFrame): void;
  onHealthy(isReconnection: boolean): void;
}

/** Keeps one socket up for as long as one is wanted, trying again with growing pauses. */
export class Connection {
  readonly state = new StateStore<{ isHealthy: boolean; lastHealthyAt?: TimestampNS }>({ isHealthy: false });
  readonly configState = new StateStore<{ offlineNotificationDisplayDelayMs?: number }>({
    offlineNotificationDisplayDelayMs: 2000,
  });
  /** The current socket, or the last one. */
  connection?: LiveSocket;

  /** Set while a socket is wanted. */
  private tokens?: TokenSource;
  private waiting: { resolve(): void; reject(error: Error): void }[] = [];
  private cancelRetry?: Cancel;
  private attempts = 0;
  private failures = 0;
  private hasRenewedToken = false;

  constructor(private readonly options: ConnectionOptions) {}

  get isHealthy(): boolean {
    return this.state.getLatestValue().isHealthy;
  }

  private get wasHealthy(): boolean {
    return this.state.getLatestValue().lastHealthyAt !== undefined;
  }

  /** Settles once connected, or closed before that; rejects on a refusal. */
  open(tokens: TokenSource): Promise<void> {
    const isUnderWay = this.tokens && !this.cancelRetry;
    this.tokens = tokens;
    if (!isUnderWay || this.isHealthy) this.check();
    if (this.isHealthy) return Promise.resolve();
    return new Promise((resolve, reject) => this.waiting.push({ resolve, reject }));
  }

  /** Whether the connection is up, after waiting a little for one that was only just lost. */
  async isUpShortly(): Promise<boolean> {
    const { timers } = this.options;
    const { isHealthy, lastHealthyAt = 0 } = this.state.getLatestValue();
    const left = timers.timing.reconnectionGrace - nsToMs(nowNs() - lastHealthyAt);
    if (!isHealthy && this.tokens && left > 0) {
      const settled = new Promise<void>((resolve) => this.waiting.push({ resolve, reject: () => resolve() }));
      await Promise.race([settled, timers.sleep(left)]);
    }
    return this.isHealthy;
  }

  close(): void {
    this.tokens = undefined;
    this.drop();
    for (const { resolve } of this.waiting.splice(0)) resolve();
  }

  /** Closes for good: the next connection is a first one again. */
  end(): void {
    for (const { reject } of this.waiting.splice(0)) reject(notConnectedError());
    this.close();
    this.state.next({ isHealthy: false });
  }

  /** An open socket may have died with the change, and a closed one need not wait out its pause. */
  onNetworkChange(isOnline: boolean): void {
    if (isOnline || this.isHealthy) this.check();
  }

  private check(): void {
    if (this.isHealthy) {
      this.connection?.ping();
    } else {
      this.failures = 0;
      void this.attempt();
    }
  }

  private async attempt(): Promise<void> {
    const { tokens } = this;
    if (!tokens) return;
    this.drop();
    const attempt = this.attempts;
    try {
      const token = await tokens.get();
      if (attempt === this.attempts) this.openSocket(token);
    } catch (error) {
      if (attempt !== this.attempts) return;
      // Someone who was connected is turned away by the service alone: their provider may just be restarting.
      if (this.wasHealthy || statusOf(error) === 0) this.retryLater();
      else this.giveUp(asError(error));
    }
  }

  private openSocket(token: string): void {
    const { key, transport, timers, cursor } = this.options;
    this.connection = new LiveSocket(transport, timers, {
      hello: () => ({ type: 'hello', key, token, since: cursor() }),
      onFrame: (frame) => (frame.type === 'refused' ? this.onRefused(frame, token) : this.onFrame(frame)),
      onLost: () => this.retryLater(),
    });
  }

  private onFrame(frame: DataFrame): void {
    this.options.onFrame(frame);
    if (frame.type !== 'welcome' || this.connection?.isDisconnected) return;
    const isReconnection = this.wasHealthy;
    this.failures = 0;
    this.hasRenewedToken = false;
    for (const { resolve } of this.waiting.splice(0)) resolve();
    this.state.next({ isHealthy: true, lastHealthyAt: nowNs() });
    this.options.onHealthy(isReconnection);
  }

  private onRefused({ error, expired }: Refused, token: string): void {
    this.tokens?.discard(token);
    if (expired && !this.hasRenewedToken) {
      this.hasRenewedToken = true;
      void this.attempt();
    } else {
      this.giveUp(new Error(error));
    }
  }

  private retryLater(): void {
    const { timers } = this.options;
    this.drop();
    if (this.tokens)
      this.cancelRetry = timers.after(timers.retryPause(this.failures++), () => this.attempt());
  }

  private giveUp(error: Error): void {
    this.hasRenewedToken = false;
    for (const { reject } of this.waiting.splice(0)) reject(error);
    this.close();
  }

  /** Ends the socket, the pause, or the wait for a token. */
  private drop(): void {
    this.attempts += 1;
    this.cancelRetry?.();
    this.cancelRetry = undefined;
    this.connection?.close();
    if (this.isHealthy) this.state.next({ isHealthy: false, lastHealthyAt: nowNs() });
  }
}
