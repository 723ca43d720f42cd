import type { DravelChat } from '../DravelChat';
import type { Message } from '../records';
import { persist } from './persist';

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
  persistAhead<Result>(work: () => Promise<Result>, isWanted?: () => boolean): Promise<Result | undefined> {
    const { client, isSuspended } = this.options;
    return persist(client, work, isWanted, isSuspended);
  }

  /** Only the first call counts. A message that has failed stays stored as it stands now: it is not lost without a word. */
  end(failed?: Message): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    this.settle(this.options.onEnd(failed));
  }
}
