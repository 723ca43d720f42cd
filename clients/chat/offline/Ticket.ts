import { NoTokenError } from '../../shared';
import type { DravelChat } from '../DravelChat';
import { CanceledError } from '../http/errors';
import type { Message } from '../records';
import { mayPass, statusOf } from '../transport/Api';

/** In a row, on a connection that seems sound. They outlast the time it takes to notice a dead one. */
const MOST_FAILURES = 12;

interface TicketOptions {
  client: DravelChat;
  /** Settles when the actions that it must follow have ended. */
  turn: Promise<unknown>;
  /** The user has left; the action stays stored for their return. */
  isSuspended(): boolean;
  onEnd(failed?: Message): Promise<unknown>;
}

/** One action's place in the outbox. */
export class Ticket {
  /** Settles once the store knows that the action has ended. */
  readonly ended: Promise<unknown>;
  private settle: (ending: Promise<unknown>) => void = () => {};
  private hasEnded = false;

  constructor(private readonly options: TicketOptions) {
    this.ended = new Promise((resolve) => {
      this.settle = resolve;
    });
  }

  /** Tries `work` in its turn, for however long the connection is missing. Gives nothing once it is no longer wanted. */
  async persist<Result>(work: () => Promise<Result>, isWanted?: () => boolean): Promise<Result | undefined> {
    await this.options.turn;
    return this.persistAhead(work, isWanted);
  }

  /** The same for what may begin before its turn, such as an upload. */
  async persistAhead<Result>(
    work: () => Promise<Result>,
    isWanted = () => true,
  ): Promise<Result | undefined> {
    const { client, isSuspended } = this.options;
    let wasSignedOut = false;
    for (let failures = 0; ; failures++) {
      const { isHealthy, isResting } = client.wsConnection;
      // In the background the socket is closed with the network still there: what was just sent goes out from the pocket.
      if (!isHealthy && (failures > 0 || !isResting)) {
        failures = 0;
        await this.untilConnected();
      }
      if (isSuspended()) throw new CanceledError();
      if (!isWanted()) return undefined;
      try {
        return await work();
      } catch (error) {
        const isSignedOut = statusOf(error) === 401;
        const isOver = failures >= MOST_FAILURES && !(error instanceof NoTokenError);
        // The next connection is that of a new sign-in, or else the service contradicts itself.
        const isHopeless = isSignedOut ? wasSignedOut : isOver || !mayPass(error);
        if (isHopeless && !isSuspended()) throw error;
        wasSignedOut = isSignedOut;
      }
      await client.timers.sleep(client.timers.retryPause(failures));
    }
  }

  /** Only the first call counts. A message that has failed stays stored as it stands now: it is not lost without a word. */
  end(failed?: Message): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.settle(this.options.onEnd(failed));
  }

  private untilConnected(): Promise<void> {
    const { client, isSuspended } = this.options;
    return new Promise((resolve) => {
      if (isSuspended()) return resolve();
      const stop = client.wsConnection.state.subscribe(({ isHealthy }) => {
        if (!isHealthy && !isSuspended()) return;
        stop();
        resolve();
      });
    });
  }
}
