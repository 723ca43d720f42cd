import type { DravelChat } from '../DravelChat';
import { Outbox } from './Outbox';
import type { PendingTask } from './storedRecords';
import { type OutgoingStorage, OutgoingTasks } from './TaskStore';

/** For a client without an offline store: of all that it holds, only what is on its way outlasts the app. */
export class LastingOutbox {
  /** At work while somebody is connected. */
  outbox?: Outbox;
  private tasks?: OutgoingTasks;

  constructor(
    private readonly client: DravelChat,
    private readonly storage: OutgoingStorage,
  ) {
    // Another window may have ended meanwhile, also while the connection of this one stands.
    client.on('connection.recovered', () => void this.resume());
    client.on('health.check', () => void this.inherit().catch(() => {}));
  }

  /**
   * Looks up what was on its way while the connection is still being made. The result takes that up, ahead of whatever
   * is written from now on.
   */
  begin(userId: string): () => Promise<void> {
    const { unsentFiles } = this.client;
    const tasks = new OutgoingTasks(this.storage, (task) => unsentFiles.makeRoomFor(task));
    const left = this.claim(tasks, userId);
    return async () => {
      const found = await left;
      if (this.client.userId !== userId) return;
      this.tasks = tasks;
      this.outbox = new Outbox(this.client, tasks);
      await this.takeUp(this.outbox, found);
    };
  }

  end(): void {
    void this.outbox?.stop();
    this.outbox = undefined;
  }

  /** Takes over what other windows left when they ended. */
  async resume(): Promise<void> {
    const { client, outbox, tasks } = this;
    if (outbox && tasks && client.userId) await this.takeUp(outbox, await this.claim(tasks, client.userId));
  }

  private async inherit(): Promise<void> {
    if (await this.storage.hasHeritage?.()) await this.resume();
  }

  /** A device that keeps nothing has nothing left behind. */
  private claim(tasks: OutgoingTasks, userId: string): Promise<PendingTask[]> {
    return tasks.claim(userId, () => this.outbox?.unwritten ?? []).catch(() => []);
  }

  private async takeUp(outbox: Outbox, tasks: PendingTask[]): Promise<void> {
    await this.client.unsentFiles.forgetThoseIn(tasks);
    outbox.resume(tasks);
  }
}
