import type { DravelChat } from '../DravelChat';
import { Outbox } from './Outbox';
import { type OutgoingStorage, OutgoingTasks } from './TaskStore';

/** For a client without an offline store: of all that it holds, only what is on its way outlasts the app. */
export class LastingOutbox {
  /** At work while somebody is connected. */
  outbox?: Outbox;
  private tasks: OutgoingTasks;

  constructor(
    private readonly client: DravelChat,
    private readonly storage: OutgoingStorage,
  ) {
    this.tasks = new OutgoingTasks(storage);
    // Another window may have ended meanwhile.
    client.on('connection.recovered', () => void this.resume());
  }

  /** Settles once everything that was on its way stands in line, ahead of what is written from now on. */
  begin(): Promise<void> {
    this.tasks = new OutgoingTasks(this.storage);
    this.outbox = new Outbox(this.client, this.tasks);
    return this.resume();
  }

  end(): void {
    void this.outbox?.stop();
    this.outbox = undefined;
  }

  private async resume(): Promise<void> {
    const { client, outbox, tasks } = this;
    const left = client.userId && (await tasks.claim(client.userId).catch(() => undefined));
    if (left) outbox?.resume(left);
  }
}
