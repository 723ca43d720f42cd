import pLimit from 'p-limit';
import type { ChatChannel } from '../channels/ChatChannel';
import type { KeptDraft } from '../composer/DraftSync';
import type { MessageComposer } from '../composer/MessageComposer';
import type { DravelChat } from '../DravelChat';
import type { DeleteOptions, NewReaction, Outgoing } from '../messages/MessageOperations';
import type { Message } from '../records';
import { isOfLostChat } from '../transport/Api';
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

type DraftTask = PendingTask & { type: 'create-draft' | 'delete-draft'; payload: KeptDraft };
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

export const placeOf = ({ channelId, threadId }: Pick<PendingTask, 'channelId' | 'threadId'>) =>
  `${channelId}/${threadId ?? ''}`;

/** The composer of a chat or thread, once the service has told its draft. Nothing when that thread is gone. */
export async function loadComposer(channel: ChatChannel, threadId?: string) {
  await channel.ensureLoaded();
  if (!threadId) return channel.messageComposer;
  const [parentMessage] = await channel.getMessagesById([threadId]);
  const thread = parentMessage && channel.getClient().threads.ensure({ channel, parentMessage });
  await thread?.reload();
  return thread?.messageComposer;
}

/**
 * Stores each action until the service has answered. The service takes every one of them a second time without harm, so
 * after a restart whatever is still stored is simply done again.
 */
export class Outbox {
  private readonly inTurn = pLimit(1);
  private readonly open = new Set<Entry>();
  /** The tasks of failed messages, by message. */
  private readonly failed = new Map<string, TaskId>();
  /** The tasks of what is half-written, by place. */
  private readonly drafts = new Map<string, TaskId>();
  /** For each write under way, the task that makes up for it should the page end before. */
  private readonly writing = new Set<() => Task | undefined>();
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

  /** A half-written text outlasts the app, up to its last letter, for as long as the service does not have it. */
  keepDraft({ channel, threadId }: MessageComposer, payload: KeptDraft, isSaved: boolean): void {
    const { id: channelId } = channel;
    if (!channelId) return;
    const type = payload.message ? 'create-draft' : 'delete-draft';
    const task = { type, channelId, channelType: 'messaging', threadId, payload } as const;
    const place = placeOf(task);
    const before = this.drafts.get(place);
    if (isSaved) {
      this.drafts.delete(place);
      if (before) void this.remove(before, { ...task, payload: { ...payload, is_saved: true } });
    } else {
      // Of several letters that wait for the storage, only the last needs to be written.
      const kept: TaskId = this.put(before ?? NOT_STORED, task, () => this.drafts.get(place) === kept);
      this.drafts.set(place, kept);
    }
  }

  /** Whether the service has all that the member did, and no text is half-written. Signing out would lose the rest. */
  get isEmpty(): boolean {
    return this.open.size + this.failed.size + this.drafts.size === 0;
  }

  /** For the last moment of a page, in which no storage finishes its work. */
  get unwritten(): PendingTask[] {
    return [...this.writing].flatMap((task) => task() ?? []);
  }

  /** Does the stored tasks again, through the operations that made them. */
  resume(tasks: PendingTask[]): void {
    if (this.isStopped) return;
    // By id: the store's order is that of the phone's clock, which may have been set back.
    const inOrder = [...tasks].sort((a, b) => (a.id ?? 0) - (b.id ?? 0)) as Task[];
    // A page's last moment may leave a second draft for the same place.
    const drafts = new Map(inOrder.filter(isOfDraft).map((task) => [placeOf(task), task]));
    for (const task of inOrder) {
      const isOutdated = isOfDraft(task) && (task.payload.is_saved || drafts.get(placeOf(task)) !== task);
      // Nobody waits for it any more. A message shows its failure, and anything else returns to what it was.
      if (isOutdated) void this.remove(Promise.resolve(task.id));
      else this.redo(task).catch(() => {});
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
      const isLost = await ticket.persist(() => channel.ensureLoaded()).then(() => false, isOfLostChat);
      ticket.end(isLost ? undefined : localMessage);
      if (!channel.initialized) return;
    }
    if (channel.messages.get(localMessage.id)) return void this.remove(id);
    this.failed.set(localMessage.id, id);
    channel.messageOperations.showFailed({ localMessage, editedAt, prepare: this.prepareIn(channel) });
  }

  /** A draft goes back to its composer, which settles with the service's own. */
  private async resumeDraft(channel: ChatChannel, task: DraftTask): Promise<void> {
    const id = Promise.resolve(task.id);
    const isLoaded = channel.initialized && !task.threadId;
    const composer = isLoaded ? channel.messageComposer : await this.loadComposer(channel, task);
    // Whoever has begun anew meanwhile goes on with that.
    if (!composer || this.drafts.has(placeOf(task))) return void this.remove(id);
    this.drafts.set(placeOf(task), id);
    composer.resumeDraft(task.payload);
  }

  /** Gives nothing when the chat or thread is gone. */
  private async loadComposer(channel: ChatChannel, task: DraftTask) {
    // The task lasts longer than this ticket.
    const ticket = this.issue(task, NOT_STORED, true);
    try {
      return await ticket.persistAhead(() => loadComposer(channel, task.threadId));
    } catch (error) {
      if (!isOfLostChat(error)) throw error;
      return undefined;
    } finally {
      ticket.end();
    }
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
    if (!sending) return this.put(NOT_STORED, task);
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

  private put(taskId: TaskId, task: Task, isWanted = () => true): TaskId {
    const write = async () => {
      const id = await taskId;
      if (!isWanted()) return id;
      if (!id) return this.store.add(task);
      await this.store.replace(id, task);
      return id;
    };
    return this.write(write, () => (isWanted() ? task : undefined));
  }

  private remove(taskId: TaskId, last?: Task): Promise<unknown> {
    const write = async () => {
      const id = await taskId;
      if (id) await this.store.remove(id);
    };
    return this.write(write, () => last);
  }

  private async write<Result>(
    run: () => Promise<Result>,
    last: () => Task | undefined = () => undefined,
  ): Promise<Result | undefined> {
    if (this.isStopped) return undefined;
    this.writing.add(last);
    return this.inTurn(run).finally(() => this.writing.delete(last));
  }
}
