import type { DravelChat } from '../DravelChat';
import type { Placed } from '../messages/Timeline';
import { mayPass } from '../transport/Api';
import type { UnreadCounter } from './UnreadCounter';

interface ReadMarkerOptions {
  client: DravelChat;
  counter: UnreadCounter;
  /** Tells the service; the message is absent in an empty chat. */
  send(messageId?: string): Promise<unknown>;
  onChange(): void;
}

/** Counts a channel or thread as read at once, and tells the service at a bounded pace until it has heard. */
export class ReadMarker {
  private due?: { upTo?: Placed };
  private request?: Promise<unknown>;
  private isBusy = false;

  constructor(private readonly options: ReadMarkerOptions) {}

  /** When the newest message was written that counts as read here, ahead of the service's knowledge. */
  get dueUntil(): number {
    return this.due?.upTo?.message.created_at ?? 0;
  }

  mark(upTo: Placed | undefined): void {
    // A new object would be sent once more after the request that is under way.
    if (!this.due || this.due.upTo?.message.id !== upTo?.message.id) this.due = { upTo };
    this.assume(upTo?.position ?? 0);
    void this.flush();
  }

  /** Settles once no mark can overtake what the caller sends next. The undo is for when that fails. */
  async cancel(): Promise<() => void> {
    const { due } = this;
    const { client, counter } = this.options;
    const { readUpTo } = counter;
    const { session } = client.api;
    this.due = undefined;
    await this.request?.catch(() => {});
    this.assume(undefined);
    return () => {
      // The reader may have read on meanwhile, or signed out.
      if (counter.readUpTo !== undefined || client.api.session !== session) return;
      this.due = due;
      this.assume(readUpTo);
      void this.flush();
    };
  }

  /** Also makes up for a mark that found no network. */
  async flush(failures = 0): Promise<void> {
    const { due } = this;
    if (!due || this.isBusy) return;
    const { timers, wsConnection } = this.options.client;
    this.isBusy = true;
    this.request = this.options.send(due.upTo?.message.id);
    const isSettled = await this.request.then(
      () => true,
      (error) => !mayPass(error),
    );
    if (isSettled && this.due === due) {
      this.due = undefined;
      this.assume(undefined);
    }
    await timers.sleep(Math.max(timers.timing.markReadInterval, timers.retryPause(failures)));
    this.isBusy = false;
    if (isSettled || wsConnection.isHealthy) void this.flush(isSettled ? 0 : failures + 1);
  }

  private assume(position: number | undefined): void {
    this.options.counter.assumeRead(position);
    this.options.onChange();
  }
}
