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

type Edited = Pick<Outgoing, 'localMessage' | 'editedAt'>;

/** What a member did to a message, with all that is needed to do it again after a restart. */
export type Action = { messageId: string } & (
  | { type: 'send-message'; payload: Edited & { hasFailed?: boolean } }
  | { type: 'update-message'; payload: Edited }
  | { type: 'delete-message'; payload: { localMessage: Pick<Message, 'id'>; options: DeleteOptions } }
  | { type: 'add-reaction'; payload: NewReaction }
  | { type: 'delete-reaction'; payload: { messageId: string; type: string } }
);

type DraftRequest = RequestOf<'saveDraft'>;
type DraftAction = {
  type: 'create-draft' | 'delete-draft';
  payload: DraftRequest & { quoted_message?: MessageRecord };
};
type DraftTask = PendingTask & DraftAction;
type Task = (PendingTask & Action) | DraftTask;
/** The id of a stored task; nothing when storing it failed. */
type TaskId = Promise<number | undefined>;

interface Entry {
  ticket: Ticket;
  task: Task;
  id: TaskId;
  isBacklog: boolean;
}

const NOT_STORED: TaskId = Promise.resolve(undefined);

const sendingAs = (payload: Edited & { hasFailed?: boolean }) =>
  ({ type: 'send-message', messageId: payload.localMessage.id, payload }) as const;

const isOfDraft = (task: Task): task is DraftTask =>
  task.type === 'create-draft' || task.type === 'delete-draft';

const isOfLostChat = (status: unknown) => status === 403 || status === 404;

const placeOf = ({ cid, parent_id }: DraftRequest) => `${cid}/${parent_id ?? ''}`;

/**
 * Stores each action until the service has answered. The service takes every one of them a second time without harm, so
 * after a restart whatever is still stored is simply done again.
 */
export class Outbox {
  private readonly inTurn = pLimit(1);
  private readonly open = new Set<Entry>();
  /** The tasks of failed messages, by message. */
  private readonly failed = new Map<string, TaskId>();
  /** The places whose stored draft no composer has taken over. */
  private readonly orphanedDrafts = new Set<string>();
  private isStopped = false;

  constructor(
    private readonly client: DravelChat,
    private readonly store: TaskStore,
    /** Stores what the service answered. */
    private readonly keepResults = async () => {},
  ) {}

  /** To be called in the turn in which the member acts: the order of these calls is the order of the tasks. */
  enter(channel: ChatChannel, action: Action): Ticket {
    const task = { ...action, channelId: channel.id, channelType: 'messaging' };
    const id = this.keep(task);
    if (action.type === 'send-message') this.forgetFailure(action.messageId);
    return this.issue(task, id);
  }

  /** A message that waits goes with these words, also after a restart. */
  reword({ localMessage, editedAt }: Outgoing): void {
    const sending = this.sendingOf(localMessage.id);
    if (!sending) return;
    sending.task = { ...sending.task, ...sendingAs({ localMessage, editedAt }) };
    sending.id = this.put(sending.id, sending.task);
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
      () => this.finish({ id }),
      async (error) => {
        // One that is too long for the service, or finds it full, is held nowhere but here.
        if (isOfLostChat(statusOf(error))) await this.finish({ id });
        throw error;
      },
    );
  }

  /** Does the stored tasks again, through the operations that made them. */
  resume(tasks: PendingTask[]): void {
    if (this.isStopped) return;
    // By id: the store's order is that of the phone's clock, which may have been set back.
    const inOrder = [...tasks].sort((a, b) => (a.id ?? 0) - (b.id ?? 0)) as Task[];
    // Nobody waits for it any more. A message shows its failure, and anything else returns to what it was.
    for (const task of inOrder) this.redo(task).catch(() => {});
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
    if (isOfDraft(task)) return this.resumeDraft(channel, task);
    if (task.type === 'send-message' && task.payload.hasFailed) return this.showFailure(channel, task);
    const ticket = this.issue(task, Promise.resolve(task.id), true);
    // An operation that finds nothing left to do has no use for it.
    await this.repeat(channel, task, ticket).finally(() => ticket.end());
  }

  private repeat(channel: ChatChannel, task: PendingTask & Action, ticket: Ticket): Promise<void> {
    const operations = channel.messageOperations;
    const prepare = this.prepareIn(channel);
    switch (task.type) {
      case 'send-message':
        return operations.send({ ...task.payload, prepare }, ticket);
      case 'update-message':
        return operations.update({ ...task.payload, prepare }, ticket);
      case 'delete-message':
        return operations.delete(task.payload, ticket);
      case 'add-reaction':
        return operations.addReaction(task.payload, ticket);
      case 'delete-reaction':
        return operations.deleteReaction(task.payload, ticket);
    }
  }

  private prepareIn(channel: ChatChannel): Outgoing['prepare'] {
    return async (message) => {
      // Were it refused before its chat is there, it would have failed where nobody sees it.
      await channel.ensureLoaded();
      return this.client.uploadManager.finishUploads(message);
    };
  }

  private async showFailure(channel: ChatChannel, task: Task & { type: 'send-message' }): Promise<void> {
    const id = Promise.resolve(task.id);
    const { localMessage, editedAt } = task.payload;
    if (!channel.initialized) {
      const ticket = this.issue(task, id, true);
      const refusal = await ticket.persist(() => channel.ensureLoaded()).catch(statusOf);
      ticket.end(isOfLostChat(refusal) ? undefined : localMessage);
      if (!channel.initialized) return;
    }
    if (channel.messages.get(localMessage.id)) return void this.remove(id);
    this.failed.set(localMessage.id, id);
    channel.messageOperations.showFailed({ localMessage, editedAt, prepare: this.prepareIn(channel) });
  }

  private async resumeDraft(channel: ChatChannel, task: DraftTask): Promise<void> {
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
  private issue(task: Task, id: TaskId, isResumed = false): Ticket {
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
        (failed ? this.keepFailure(entry, failed) : this.finish(entry)).then(() => this.open.delete(entry)),
    });
    const entry: Entry = { ticket, task, id, isBacklog };
    this.open.add(entry);
    return ticket;
  }

  private sendingOf(messageId?: string): Entry | undefined {
    const isOfMessage = ({ task }: Entry) => task.type === 'send-message' && task.messageId === messageId;
    return [...this.open].filter(isOfMessage).at(-1);
  }

  /**
   * The deletion of a message that waits takes its place in one write. Were the app to end between two, the message
   * would go out after all, or stay where it had arrived unnoticed.
   */
  private keep(task: Task): TaskId {
    const isForAll = task.type === 'delete-message' && !task.payload.options.delete_for_me;
    const sending = isForAll ? this.sendingOf(task.messageId) : undefined;
    if (!sending) return this.add(task);
    const { id } = sending;
    sending.id = NOT_STORED;
    return this.put(id, task);
  }

  /** The result is stored first: were the app to end in between, the action would show nowhere. */
  private async finish(entry: Pick<Entry, 'id'>): Promise<void> {
    const { id } = entry;
    entry.id = NOT_STORED;
    await this.keepResults();
    await this.remove(id);
  }

  private async keepFailure(entry: Entry, localMessage: Message): Promise<void> {
    const failure = sendingAs({ ...entry.task.payload, localMessage, hasFailed: true });
    const id = this.put(entry.id, { ...entry.task, ...failure });
    this.failed.set(localMessage.id, id);
    await id;
  }

  private put(taskId: TaskId, task: Task): TaskId {
    return this.write(async () => {
      const id = await taskId;
      if (!id) return this.store.add(task);
      await this.store.replace(id, task);
      return id;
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
