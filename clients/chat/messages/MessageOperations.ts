import pLimit from 'p-limit';
import { nowNs } from '../../protocol';
import { RequestError, reuse } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import type { Action, Outbox } from '../offline/Outbox';
import { type Message, type MessageStatus, MessageStatusTypes } from '../records';
import { statusOf } from '../transport/Api';
import type { Guess } from './ChannelMessages';
import { Patience } from './Patience';

export interface Outgoing {
  localMessage: Message;
  /** Finishes the uploads of the message as it stands, and gives what is to be sent. A retry runs it again. */
  prepare?: (message: Message) => Promise<Message>;
}

export interface DeleteOptions {
  hard?: boolean;
  delete_for_me?: boolean;
}

export interface NewReaction {
  messageId: string;
  reaction: { type: string };
  /** `enforce_unique` replaces the user's other reactions. */
  options?: { enforce_unique?: boolean };
}

const asDeleted: Guess = ({ text, attachments, reactions, quoted_message, poll_id, ...record }) => ({
  ...record,
  type: 'deleted',
  deleted_at: record.deleted_at ?? record.updated_at,
});

/** What a member does to the messages of a channel and its threads. Results show through the paginators. */
export class MessageOperations {
  private readonly client: DravelChat;
  private readonly sendInTurn = pLimit(1);
  /** Apart from the sends, so that a long upload holds up no reaction. */
  private readonly changeInTurn = pLimit(1);
  private readonly patience: Patience;
  private readonly underWay = new Map<string, Promise<void>>();
  private readonly preparations = new Map<string, Outgoing['prepare']>();
  /** What messages have been edited to while they wait for the connection. */
  private readonly rewordings = new Map<string, Message>();

  constructor(private readonly channel: ChatChannel) {
    this.client = channel.getClient();
    this.patience = new Patience(this.client);
  }

  /** The service knows a message by its id, so sending one twice stores it once. */
  send({ localMessage, prepare }: Outgoing): Promise<void> {
    const { id } = localMessage;
    if (this.isStored(id)) return Promise.resolve();
    const sending =
      this.underWay.get(id) ?? this.deliver(localMessage, prepare).finally(() => this.underWay.delete(id));
    this.underWay.set(id, sending);
    return sending;
  }

  retry({ localMessage }: Outgoing): Promise<void> {
    const { id } = localMessage;
    const held = this.channel.messages.get(id)?.message ?? localMessage;
    return this.send({ localMessage: { ...held, created_at: nowNs() }, prepare: this.preparations.get(id) });
  }

  /** For an outbox: a message that had failed when the app ended. */
  showFailed({ localMessage, prepare }: Outgoing): void {
    this.preparations.set(localMessage.id, prepare);
    this.channel.messages.putLocal({ ...localMessage, status: MessageStatusTypes.FAILED });
  }

  /** Editing a message that failed sends it. */
  async update({ localMessage, prepare }: Outgoing): Promise<void> {
    const { id } = localMessage;
    const { hydrator, api } = this.client;
    const edited = prepare ? await prepare(localMessage) : localMessage;
    const content = hydrator.content(edited);
    const isOnItsWay = this.isLocal(id) && this.underWay.has(id);
    if (isOnItsWay && (this.outbox || this.patience.isWaiting)) {
      const isLatestEdit = await this.reword(edited);
      if (!isLatestEdit || this.alreadySays(edited)) return;
    } else {
      // An outbox has to hear of the edit at once, or a restart would lose it.
      if (!this.outbox) await this.whenSent(id);
      if (this.isLocal(id)) {
        await this.send({ localMessage: edited });
        if (this.alreadySays(edited)) return;
      }
    }
    const editedAt = nowNs();
    const { text, attachments } = content;
    await this.change(
      { type: 'update-message', messageId: id, payload: { localMessage: edited } },
      () => api.write('updateMessage', { message_id: id, content }),
      (record) => {
        if (record.type === 'deleted') return record;
        const isReworded = text !== record.text;
        return { ...record, text, attachments, ...(isReworded && { message_text_updated_at: editedAt }) };
      },
    );
  }

  async delete({
    localMessage: { id },
    options = {},
  }: {
    localMessage: Pick<Message, 'id'>;
    options?: DeleteOptions;
  }): Promise<void> {
    this.client.uploadManager.cancelUploadsOf(this.channel.messages.get(id)?.message ?? {});
    const { outbox } = this;
    // One that waits for the connection is taken back, not sent first.
    if (!outbox && !this.patience.isWaiting) await this.whenSent(id);
    const soft = options.delete_for_me ? 'for_me' : 'soft';
    const mode = options.hard ? 'hard' : soft;
    const deleteOnService = () =>
      this.change(
        { type: 'delete-message', messageId: id, payload: { localMessage: { id }, options } },
        () => this.client.api.write('deleteMessage', { message_id: id, mode }),
        outbox && asDeleted,
      );
    if (!this.isLocal(id)) return deleteOnService();
    this.channel.messages.remove(id);
    outbox?.drop(id);
    // It may have arrived with only the answer lost, even before a restart. If not, the service refuses this.
    if (outbox && this.underWay.has(id)) deleteOnService().catch(() => {});
  }

  addReaction(payload: NewReaction): Promise<void> {
    const { messageId: message_id, options } = payload;
    const { type } = payload.reaction;
    const enforce_unique = options?.enforce_unique ?? false;
    const { api, userId: user_id = '' } = this.client;
    const reaction = { type, user_id, message_id, created_at: nowNs() };
    return this.change(
      { type: 'add-reaction', messageId: message_id, payload },
      () => api.write('addReaction', { message_id, type, enforce_unique }),
      ({ reactions = [], ...record }) => {
        const kept = reactions.filter(
          (held) => !enforce_unique || held.user_id !== user_id || held.type === type,
        );
        const isThere = kept.some((held) => held.user_id === user_id && held.type === type);
        return { ...record, reactions: isThere ? kept : [...kept, reaction] };
      },
    );
  }

  deleteReaction(payload: { messageId: string; type: string }): Promise<void> {
    const { messageId: message_id, type } = payload;
    const { api, userId } = this.client;
    return this.change(
      { type: 'delete-reaction', messageId: message_id, payload },
      () => api.write('deleteReaction', { message_id, type }),
      (record) => ({
        ...record,
        reactions: record.reactions?.filter((held) => held.user_id !== userId || held.type !== type),
      }),
    );
  }

  private get outbox(): Outbox | undefined {
    return this.client.outbox;
  }

  private async change(action: Action, write: () => Promise<unknown>, guess?: Guess): Promise<void> {
    const { messageId: id } = action;
    const ticket = this.outbox?.enter(this.channel, action);
    const undoGuess = guess && this.channel.messages.guess(id, guess);
    try {
      await this.whenSent(id);
      await (ticket ? ticket.persist(write) : this.changeInTurn(write));
    } finally {
      ticket?.end();
      undoGuess?.();
    }
  }

  private async deliver(message: Message, prepare: Outgoing['prepare']): Promise<void> {
    const { id } = message;
    const { messages } = this.channel;
    const { clearings } = messages;
    const action = { type: 'send-message', messageId: id, payload: { localMessage: message } } as const;
    const ticket = this.outbox?.enter(this.channel, action);
    const patience: Pick<Patience, 'persist'> = ticket ?? this.patience;
    this.preparations.set(id, prepare);
    messages.putLocal({ ...message, status: MessageStatusTypes.SENDING });
    this.showNewest(message);
    // Uploads begin at once; only the message itself waits for its turn.
    const isWanted = () => this.isLocal(id);
    const getReady = async () => (prepare ? prepare(message) : message);
    const preparing = ticket
      ? ticket.persistAhead(getReady, isWanted)
      : this.patience.persist(getReady, isWanted);
    const prepared = preparing.then((ready) => ({ ready, readyAt: Date.now() }));
    prepared.catch(() => {});
    try {
      await this.sendInTurn(async () => {
        const { ready, readyAt } = await prepared;
        if (!ready || !isWanted()) return;
        const latest = () => this.rewordings.get(id) ?? ready;
        if (ready !== message) messages.putLocal({ ...latest(), status: MessageStatusTypes.SENDING });
        await messages.untilStored(
          id,
          patience.persist(() => this.post(latest()), isWanted, readyAt),
        );
      });
      // Unlike one that its writer took back, a message that went with its chat has failed.
      if (messages.clearings !== clearings) throw new RequestError('You are no longer in this chat.', 403);
    } catch (error) {
      if (!this.isStored(id)) {
        this.setStatus(id, MessageStatusTypes.FAILED);
        ticket?.end(messages.get(id)?.message);
        throw error;
      }
    }
    ticket?.end();
    this.preparations.delete(id);
  }

  /** Lets a waiting message go with other words. False when a later edit has replaced them meanwhile. */
  private async reword(edited: Message): Promise<boolean> {
    const { id } = edited;
    this.rewordings.set(id, edited);
    this.preparations.delete(id);
    this.outbox?.reword(edited);
    this.channel.messages.putLocal({ ...edited, status: MessageStatusTypes.SENDING });
    await this.whenSent(id);
    return this.rewordings.get(id) === edited && this.rewordings.delete(id);
  }

  /** Not so when the first version has arrived after all, with only its answer lost. */
  private alreadySays(edited: Message): boolean {
    const { hydrator } = this.client;
    const held = hydrator.content(this.channel.messages.get(edited.id)?.message ?? edited);
    return reuse(held, hydrator.content(edited)) === held;
  }

  private async post(outgoing: Message): Promise<void> {
    const { api, hydrator } = this.client;
    const { id } = outgoing;
    const content = hydrator.content(outgoing);
    const sending = api.write('sendMessage', { cid: this.channel.requireCid(), id, content });
    const { message } = await sending.catch((error) => {
      // It arrived once, and has gone by age since.
      if (statusOf(error) === 410) this.channel.messages.removeForGood(id);
      throw error;
    });
    if (message.type === 'ephemeral') this.channel.messages.putLocal(hydrator.message(message));
    // The answer to a second try carries no event.
    else if (!this.isStored(id))
      this.client.batch.run(() => this.channel.replica.mergeMessage(message, true));
  }

  private showNewest(message: Message): void {
    const { threads, messagePaginator } = this.channel;
    const list = message.parent_id ? threads.get(message.parent_id)?.messagePaginator : messagePaginator;
    if (list && !list.isActiveIntervalAtHead && this.channel.initialized) void list.jumpToTheLatestMessage();
  }

  private setStatus(id: string, status: MessageStatus): void {
    const held = this.channel.messages.get(id);
    if (held) this.channel.messages.putLocal({ ...held.message, status });
  }

  private async whenSent(id: string): Promise<void> {
    await this.underWay.get(id)?.catch(() => {});
  }

  private isStored(id: string): boolean {
    return Boolean(this.channel.messages.get(id)?.record) || this.channel.messages.isGone(id);
  }

  private isLocal(id: string): boolean {
    return Boolean(this.channel.messages.get(id)) && !this.isStored(id);
  }
}
