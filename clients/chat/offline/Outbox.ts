import pLimit from 'p-limit';
import type { MessageRecord, RequestOf } from '../../protocol';
import { noNetworkError } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import type { DeleteOptions, NewReaction, Outgoing } from '../messages/MessageOperations';
import type { Message } from '../records';
import { statusOf } from '../transport/Api';
import type { PendingTask } from './storedRecords';
import type { TaskStore } from './TaskStore';
import { Ticket } from './Ticket';

/** What a member did to a message, with all that is needed to do it again after a restart. */
export type Action = { messageId: string } & (
  | { type: 'send-message'; payload: { localMessage: Message; hasFailed?: boolean; isReworded?: boolean } }
  | { type: 'update-message'; payload: { localMessage: Message } }
  | { type: 'delete-message'; payload: { localMessage: Pick<Message, 'id'>; options: DeleteOptions } }
  | { type: 'add-reaction'; payload: NewReaction }
  | { type: 'delete-reaction'; payload: { messageId: string; type: string } }
);

type DraftRequest = RequestOf<'saveDraft'>;
type DraftAction = {
  type: 'create-draft' | 'delete-draft';
  payload: DraftRequest & { quoted_message?: MessageRecord };
};
type Task = PendingTask & (Action | DraftAction);
/** The id of a stored task; nothing when storing it failed. */
type TaskId = Promise<number | undefined>;

const isOfLostChat = (status: unknown) => status === 403 || status === 404;

const placeOf = ({ cid, parent_id }: DraftRequest) => `${cid}/${parent_id ?? ''}`;

/**
 * Stores each action until the service has answered. The service takes every one of them a second time without harm, so
 * after a restart whatever is still stored is simply done again.
 */
export class Outbox {
  private readonly inTurn = pLimit(1);
  private readonly open = new Set<{ ticket: Ticket; task: Task; id: TaskId; isBacklog: boolean }>();
  /** The tasks of failed messages, by message. */
  private readonly failed = new Map<string, TaskId>();
  /** Messages that were given other words while they waited here. */
  private readonly reworded = new Set<string>();
  /** The places whose stored draft no composer has taken over. */
  private readonly orphanedDrafts = new Set<string>();
  /** The stored task that is being done again, until its operation has come for a ticket. */
  private resuming?: Task;
  private isStopped = false;

  constructor(
    private readonly client: DravelChat,
    private readonly store: TaskStore,
    /** Stores what the service answered. */
    private readonly keepResults = async () => {},
  ) {}

  enter(channel: ChatChannel, action: Action): Ticket {
    const { resuming } = this;
    const isResumed = resuming?.type === action.type;
    if (isResumed) this.resuming = undefined;
    const task = { ...action, channelId: channel.id, channelType: 'messaging' };
    const id = isResumed ? Promise.resolve(resuming.id) : this.add(task);
    if (action.type === 'send-message') this.forgetFailure(action.messageId);
    return this.issue(task, id, isResumed);
  }

  /** A message that waits goes with these words, also after a restart. */
  reword(localMessage: Message): void {
    this.reworded.add(localMessage.id);
    const sending = [...this.open].find(
      ({ task }) => task.type === 'send-message' && task.messageId === localMessage.id,
    );
    if (sending)
      void this.replace(sending.id, { ...sending.task, payload: { localMessage, isReworded: true } });
  }

  /** Forgets all that waits for a message. */
  drop(messageId: string): void {
    void this.write(() => this.store.removeAllOf(messageId));
  }

  /** For a message that no longer shows as failed. Does nothing to one that still waits. */
  forgetFailure(messageId: string): void {
    const id = this.failed.get(messageId);
    this.failed.delete(messageId);
    if (id) void this.remove(id);
  }

  /** Only stores it while there is no connection: the composer saves its newest draft when that is back. */
  async saveDraft(channel: ChatChannel, request: DraftRequest): Promise<void> {
    const quoted_message = channel.messages.get(request.message?.quoted_message_id ?? '')?.record;
    this.orphanedDrafts.delete(placeOf(request));
    const id = this.add({
      type: request.message ? 'create-draft' : 'delete-draft',
      channelId: channel.id,
      channelType: 'messaging',
      threadId: request.parent_id,
      payload: { ...request, quoted_message },
    });
    await id;
    if (!this.client.wsConnection.isHealthy) throw noNetworkError();
    await this.client.api.write('saveDraft', request).then(
      () => this.finish(id),
      async (error) => {
        // One that is too long for the service, or finds it full, is held nowhere but here.
        if (isOfLostChat(statusOf(error))) await this.finish(id);
        throw error;
      },
    );
  }

  /** Does the stored tasks again, through the operations that made them. */
  resume(tasks: PendingTask[]): void {
    if (this.isStopped) return;
    // By id: the store's order is that of the phone's clock, which may have been set back.
    for (const task of [...tasks].sort((a, b) => (a.id ?? 0) - (b.id ?? 0)) as Task[]) {
      this.resuming = task;
      // Nobody waits for it any more. A message shows its failure, and anything else returns to what it was.
      this.redo(task).catch(() => {});
      if (this.resuming) void this.remove(Promise.resolve(task.id));
      this.resuming = undefined;
    }
  }

  whenWritten(): Promise<void> {
    return this.inTurn(async () => {});
  }

  stop(): Promise<void> {
    this.isStopped = true;
    return this.whenWritten();
  }

  private async redo(task: Task): Promise<void> {
    const channel = this.client.channelManager.obtain(task.channelId);
    const operations = channel.messageOperations;
    switch (task.type) {
      case 'send-message':
        return this.resend(channel, task);
      case 'update-message':
        return operations.update(task.payload);
      case 'delete-message':
        return operations.delete(task.payload);
      case 'add-reaction':
        return operations.addReaction(task.payload);
      case 'delete-reaction':
        return operations.deleteReaction(task.payload);
      case 'create-draft':
      case 'delete-draft':
        this.resuming = undefined;
        return this.resumeDraft(channel, task);
    }
  }

  private async resend(channel: ChatChannel, task: Task & { type: 'send-message' }): Promise<void> {
    const { localMessage, hasFailed, isReworded } = task.payload;
    const prepare = async (message: Message) => {
      // Were it refused before its chat is there, it would have failed where nobody sees it.
      await channel.ensureLoaded();
      return this.client.uploadManager.finishUploads(message);
    };
    if (hasFailed) {
      this.resuming = undefined;
      return this.showFailure(channel, task, { localMessage, prepare });
    }
    await channel.messageOperations.send({ localMessage, prepare });
    // Whoever corrects it now says more than was stored.
    if (!isReworded || this.reworded.has(localMessage.id)) return;
    // It may have arrived in its first words, with only the answer lost.
    const { text } = channel.messages.get(localMessage.id)?.message ?? localMessage;
    if (text !== localMessage.text) await channel.messageOperations.update({ localMessage });
  }

  private async showFailure(channel: ChatChannel, task: Task, outgoing: Outgoing): Promise<void> {
    const id = Promise.resolve(task.id);
    const { localMessage } = outgoing;
    if (!channel.initialized) {
      const ticket = this.issue(task, id, true);
      const refusal = await ticket.persist(() => channel.ensureLoaded()).catch(statusOf);
      ticket.end(isOfLostChat(refusal) ? undefined : localMessage);
      if (!channel.initialized) return;
    }
    if (channel.messages.get(localMessage.id)) return void this.remove(id);
    this.failed.set(localMessage.id, id);
    channel.messageOperations.showFailed(outgoing);
  }

  private async resumeDraft(channel: ChatChannel, task: PendingTask & DraftAction): Promise<void> {
    const { quoted_message, ...request } = task.payload;
    if (channel.initialized && !request.parent_id)
      return channel.messageComposer.resumeDraft({ message: request.message, quoted_message });
    // Threads are not stored, so there is no composer to hand it to.
    const place = placeOf(request);
    this.orphanedDrafts.add(place);
    const ticket = this.issue(task, Promise.resolve(task.id), true);
    await ticket
      .persist(
        () => this.client.api.write('saveDraft', request),
        () => this.orphanedDrafts.has(place),
      )
      .finally(() => ticket.end());
  }

  /**
   * What was done in a chat without a connection goes out strictly in order, and before anything newer. Otherwise an
   * action follows only those on its own message.
   */
  private issue(task: Task, id: TaskId, isResumed: boolean): Ticket {
    const { client } = this;
    const { channelId, messageId } = task;
    const isBacklog = isResumed || !client.wsConnection.isHealthy;
    const ahead = [...this.open].filter(
      (other) =>
        other.task.channelId === channelId &&
        (isBacklog || other.isBacklog || other.task.messageId === messageId),
    );
    const ticket = new Ticket({
      client,
      turn: Promise.all(ahead.map((other) => other.ticket.ended)),
      isSuspended: () => this.isStopped,
      onEnd: (failed) =>
        (failed ? this.keepFailure(task, id, failed) : this.finish(id)).then(() => this.open.delete(entry)),
    });
    const entry = { ticket, task, id, isBacklog };
    this.open.add(entry);
    return ticket;
  }

  /** The result is stored first: were the app to end in between, the action would show nowhere. */
  private async finish(id: TaskId): Promise<void> {
    await this.keepResults();
    await this.remove(id);
  }

  private async keepFailure(task: Task, taskId: TaskId, localMessage: Message): Promise<void> {
    this.failed.set(localMessage.id, taskId);
    await this.replace(taskId, { ...task, payload: { localMessage, hasFailed: true } });
  }

  private replace(taskId: TaskId, task: PendingTask): Promise<unknown> {
    return this.write(async () => {
      const id = await taskId;
      if (id) await this.store.replace(id, task);
    });
  }

  private add(task: Task): TaskId {
    return this.write(() => this.store.add(task));
  }

  private remove(taskId: TaskId): Promise<unknown> {
    return this.write(async () => {
      const id = await taskId;
      if (id) await this.store.remove(id);
    });
  }

  private async write<Result>(run: () => Promise<Result>): Promise<Result | undefined> {
    return this.isStopped ? undefined : this.inTurn(run);
  }
}
