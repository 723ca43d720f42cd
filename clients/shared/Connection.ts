import { nowNs, type RefusedFrame, type TimestampNS } from '../protocol';
import { asError, isForbidden, isNetworkError, isRefusal, notConnectedError } from './errors';
import { LiveSocket, type Ping } from './LiveSocket';
import type { OpenSocket } from './socket';
import type { Cancel, Timers } from './Timers';
import type { TokenSource } from './TokenSource';

export interface ConnectionStatus {
  isHealthy: boolean;
  lastHealthyAt?: TimestampNS;
  /** Why the user was turned away. Nothing more is tried until the connection is opened again. */
  refusal?: Error;
}

export interface ConnectionOptions<Outgoing, Incoming> {
  /** Names the service in the console. */
  service: 'message' | 'call';
  /** Only the service's own refusal is final, and none of the token's provider. */
  isPatient?: boolean;
  timers: Timers;
  openSocket: OpenSocket<Outgoing | Ping, Incoming | RefusedFrame>;
  hello(token: string): Outgoing;
  onFrame(frame: Incoming): void;
  onStatus(status: ConnectionStatus): void;
  /** The last socket was lost, or never opened, and others are tried. Unlike a closed one it shows that the line is dead. */
  onBroken?(isBroken: boolean): void;
  /** After the frame "welcome" was handed on. */
  onHealthy(isReconnection: boolean): void;
  /** The service or the token's provider turned the user away, and nothing more is tried. */
  onGivenUp?(error: Error): void;
}

/** In a row. A new one may have run out unused as well, if the device slept while it was on its way. */
const MOST_RENEWALS = 2;

const isRefusedFrame = (frame: { type: string }): frame is RefusedFrame => frame.type === 'refused';

/** Keeps one socket up for as long as one is wanted, trying again with growing pauses. */
export class Connection<Outgoing, Incoming extends { type: string }> {
  /** The current socket, or the last one. */
  connection?: LiveSocket<Outgoing, Incoming | RefusedFrame>;
  /** Why the token's provider turned the user away, while that is not final and it is asked again. */
  providerRefusal?: Error;

  private status: ConnectionStatus = { isHealthy: false };
  /** Set while a socket is wanted. */
  private tokens?: TokenSource;
  private waiting: { resolve(): void; reject(error: Error): void }[] = [];
  private cancelRetry?: Cancel;
  private attempts = 0;
  private failures = 0;
  /** Tokens that had run out and were replaced, without a break. */
  private renewals = 0;
  /** How long the next socket may take. */
  private patience: number;
  private openedAt = 0;
  private lastWarning?: string;

  constructor(private readonly options: ConnectionOptions<Outgoing, Incoming>) {
    this.patience = options.timers.timing.welcomeLimit;
  }

  get isHealthy(): boolean {
    return this.status.isHealthy;
  }

  /** Closed on purpose, as in the background: the network may well be there. */
  get isResting(): boolean {
    return !this.tokens;
  }

  private get wasHealthy(): boolean {
    return this.status.lastHealthyAt !== undefined;
  }

  /** Settles once connected, or closed before that; rejects on a refusal. */
  open(tokens: TokenSource): Promise<void> {
    const isUnderWay = this.tokens && !this.cancelRetry;
    this.tokens = tokens;
    if (!isUnderWay || this.isHealthy) this.check();
    if (this.isHealthy) return Promise.resolve();
    return new Promise((resolve, reject) => this.waiting.push({ resolve, reject }));
  }

  close(): void {
    this.tokens = undefined;
    this.renewals = 0;
    this.drop();
    this.options.onBroken?.(false);
    for (const { resolve } of this.waiting.splice(0)) resolve();
  }

  /** Closes for good: the next connection is a first one again. */
  end(): void {
    for (const { reject } of this.waiting.splice(0)) reject(notConnectedError());
    this.close();
    this.setStatus({ isHealthy: false });
  }

  /** An open socket may have died with the change, and a closed one need not wait out its pause. */
  onNetworkChange(isOnline: boolean): void {
    if (isOnline || this.isHealthy) this.check();
  }

  /** Gives up the socket without asking whether it still works. */
  reconnect(): void {
    this.failures = 0;
    void this.attempt();
  }

  private check(): void {
    if (this.isHealthy) this.connection?.ping();
    else this.reconnect();
  }

  private async attempt(): Promise<void> {
    const { tokens } = this;
    if (!tokens) return;
    this.drop();
    const attempt = this.attempts;
    try {
      const token = await tokens.get();
      if (attempt !== this.attempts) return;
      this.providerRefusal = undefined;
      this.openSocket(token);
    } catch (error) {
      if (attempt !== this.attempts) return;
      if (this.isFinal(error)) return this.giveUp(asError(error));
      this.providerRefusal = isRefusal(error) ? asError(error) : undefined;
      if (!isNetworkError(error)) this.warn('has to wait: its token could not be fetched', error);
      this.retryLater();
    }
  }

  /** To someone who was connected, a provider must say so plainly: it may just be restarting. */
  private isFinal(error: unknown): boolean {
    if (this.options.isPatient) return false;
    return this.wasHealthy ? isForbidden(error) : isRefusal(error);
  }

  private openSocket(token: string): void {
    const { openSocket, timers, hello } = this.options;
    const listener = {
      hello: () => hello(token),
      onFrame: (frame: Incoming | RefusedFrame) =>
        isRefusedFrame(frame) ? this.onRefused(frame, token) : this.onFrame(frame),
      onLost: () => this.retryLater(),
    };
    this.connection = new LiveSocket(openSocket, timers, listener, this.patience);
    this.openedAt = Date.now();
    this.patience = timers.timing.welcomeLimit;
  }

  private onFrame(frame: Incoming): void {
    this.options.onFrame(frame);
    if (frame.type !== 'welcome' || this.connection?.isDisconnected) return;
    const isReconnection = this.wasHealthy;
    this.failures = 0;
    this.renewals = 0;
    this.lastWarning = undefined;
    this.learnPatience();
    for (const { resolve } of this.waiting.splice(0)) resolve();
    this.setStatus({ isHealthy: true, lastHealthyAt: nowNs() });
    this.options.onHealthy(isReconnection);
  }

  /** A quick line soon tries again, and a slow one is given the time that it needs. */
  private learnPatience(): void {
    const { welcomeLimit, returnLimit } = this.options.timers.timing;
    const needed = 2 * (Date.now() - this.openedAt);
    this.patience = Math.min(Math.max(needed, returnLimit), welcomeLimit);
  }

  private onRefused({ error, expired }: RefusedFrame, token: string): void {
    this.tokens?.discard(token);
    if (expired && this.renewals < MOST_RENEWALS) {
      this.renewals += 1;
      void this.attempt();
    } else {
      this.giveUp(new Error(error));
    }
  }

  private retryLater(): void {
    const { timers } = this.options;
    this.renewals = 0;
    this.drop();
    if (!this.tokens) return;
    this.cancelRetry = timers.after(timers.retryPause(this.failures++), () => this.attempt());
    this.options.onBroken?.(true);
  }

  private giveUp(error: Error): void {
    for (const { reject } of this.waiting.splice(0)) reject(error);
    this.close();
    this.warn('was refused', error);
    this.setStatus({ ...this.status, refusal: error });
    this.options.onGivenUp?.(error);
  }

  /** Once for each reason, since a long outage has many tries. The reason is a sentence, and never holds the token. */
  private warn(what: string, error: unknown): void {
    const warning = `The connection to the ${this.options.service} service ${what}. ${asError(error).message}`;
    if (warning !== this.lastWarning) console.warn(warning);
    this.lastWarning = warning;
  }

  /** Ends the socket, the pause, or the wait for a token. */
  private drop(): void {
    this.attempts += 1;
    this.cancelRetry?.();
    this.cancelRetry = undefined;
    this.connection?.close();
    if (this.isHealthy) this.setStatus({ isHealthy: false, lastHealthyAt: nowNs() });
  }

  private setStatus(status: ConnectionStatus): void {
    this.status = status;
    this.options.onStatus(status);
  }
}
