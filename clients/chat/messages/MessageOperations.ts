import pLimit from 'p-limit';
import { editableOf, nowNs, type TimestampNS } from '../../protocol';
import { RequestError } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import type { Action, Outbox } from '../offline/Outbox';
import type { Ticket } from '../offline/Ticket';
import { type Message, type MessageStatus, MessageStatusTypes } from '../records';
import { statusOf } from '../transport/Api';
import { needsUpload } from '../uploads/localAttachment';
import type { Guess } from './ChannelMessages';
import { gistOf } from './gist';
import { Wording } from './Wording';

export interface Outgoing {
  localMessage: Message;
  /** Finishes the uploads of the message as it stands, and gives what is to be sent. A retry runs it again. */
  prepare?: (message: Message) => Promise<Message>;
  /** When it was last edited. The service may have it in earlier words. */
  editedAt?: TimestampNS;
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
  private readonly underWay = new Map<string, Wording>();
  /** How those that are under way or have failed are to be sent again. */
  private readonly unsent = new Map<string, Pick<Outgoing, 'prepare' | 'editedAt'>>();
  /** Messages whose deletion waits: what they were edited to before is nobody's business any more. */
  private readonly takenBack = new Set<string>();

  constructor(private readonly channel: ChatChannel) {
    this.client = channel.getClient();
  }

  /** The service knows a message by its id, so sending one twice stores it once. */
  send(outgoing: Outgoing, ticket?: Ticket): Promise<void> {
    const { id } = outgoing.localMessage;
    if (this.isStored(id) && !outgoing.editedAt) return Promise.resolve();
    return (this.underWay.get(id) ?? this.begin(outgoing, ticket)).sent;
  }

  retry({ localMessage }: Outgoing): Promise<void> {
    const { id } = localMessage;
    const held = this.channel.messages.get(id)?.message ?? localMessage;
    return this.send({ ...this.unsent.get(id), localMessage: { ...held, created_at: nowNs() } });
  }

  /** For an outbox: a message that had failed when the app ended. */
  showFailed({ localMessage, ...rest }: Outgoing): void {
    this.unsent.set(localMessage.id, rest);
    this.channel.messages.putLocal({ ...localMessage, status: MessageStatusTypes.FAILED });
  }

  /** Editing a message that failed sends it, and one that is still on its way goes with its new words. */
  async update({ editedAt = nowNs(), ...outgoing }: Outgoing, ticket?: Ticket): Promise<void> {
    const edit = { ...outgoing, editedAt };
    const { id } = edit.localMessage;
    // An outbox has to hear of the edit in this very turn: the order in which it does is the order of the words.
    if (!this.isLocal(id)) return this.rewrite(edit, ticket);
    const wording = this.underWay.get(id);
    if (!wording) return this.send(edit, ticket);
    this.unsent.set(id, edit);
    this.outbox.reword(edit);
    wording.change(edit);
    this.channel.messages.putLocal({ ...edit.localMessage, status: MessageStatusTypes.SENDING });
    await this.whenSent(id);
    if (wording.latest === edit && wording.refusal) throw wording.refusal;
  }

  async delete(
    { localMessage: { id }, options = {} }: { localMessage: Pick<Message, 'id'>; options?: DeleteOptions },
    ticket?: Ticket,
  ): Promise<void> {
    this.client.uploadManager.cancelUploadsOf(this.channel.messages.get(id)?.message ?? {});
    if (!this.isLocal(id)) return this.deleteOnService(id, options, ticket);
    this.channel.messages.remove(id);
    if (!this.underWay.has(id)) return this.outbox.drop(id);
    this.takenBack.add(id);
    // It may have arrived with only the answer lost, even before a restart. If not, the service refuses this.
    this.deleteOnService(id, { hard: options.hard }).catch(() => {});
  }

  addReaction(payload: NewReaction, ticket?: Ticket): Promise<void> {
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
      ticket,
    );
  }

  deleteReaction(payload: { messageId: string; type: string }, ticket?: Ticket): Promise<void> {
    const { messageId: message_id, type } = payload;
    const { api, userId } = this.client;
    return this.change(
      { type: 'delete-reaction', messageId: message_id, payload },
      () => api.write('deleteReaction', { message_id, type }),
      (record) => ({
        ...record,
        reactions: record.reactions?.filter((held) => held.user_id !== userId || held.type !== type),
      }),
      ticket,
    );
  }

  private get outbox(): Outbox {
    return this.client.outbox;
  }

  private async change(
    action: Action,
    write: () => Promise<unknown>,
    guess: Guess,
    ticket = this.outbox.enter(this.channel, action),
  ): Promise<void> {
    const { messageId: id } = action;
    const undoGuess = this.channel.messages.guess(id, guess);
    try {
      await this.whenSent(id);
      await ticket.persist(write);
    } finally {
      ticket.end();
      undoGuess();
    }
  }

  private async deleteOnService(id: string, options: DeleteOptions, ticket?: Ticket): Promise<void> {
    const soft = options.delete_for_me ? 'for_me' : 'soft';
    const mode = options.hard ? 'hard' : soft;
    if (mode !== 'for_me') this.takenBack.add(id);
    try {
      await this.change(
        { type: 'delete-message', messageId: id, payload: { localMessage: { id }, options } },
        () => this.client.api.write('deleteMessage', { message_id: id, mode }),
        asDeleted,
        ticket,
      );
    } catch (error) {
      this.takenBack.delete(id);
      throw error;
    }
  }

  /** Changes a message that the service has. */
  private async rewrite(edit: Outgoing, ticket?: Ticket): Promise<void> {
    const { localMessage, editedAt } = edit;
    await this.change(
      { type: 'update-message', messageId: localMessage.id, payload: { localMessage, editedAt } },
      () => this.submit(edit),
      this.guessOf(edit),
      ticket,
    );
  }

  private async submit(edit: Outgoing): Promise<void> {
    const { id } = edit.localMessage;
    if (this.takenBack.has(id)) return;
    const content = this.client.hydrator.content(await this.getReady(edit));
    const now = nowNs();
    const age = Math.max(0, now - (edit.editedAt ?? now));
    await this.client.api.write('updateMessage', { message_id: id, content, age });
  }

  private guessOf({ localMessage, editedAt }: Outgoing): Guess {
    const edited = editableOf(this.client.hydrator.content(localMessage));
    // The files that are still to be uploaded show as they do in a new message.
    if (localMessage.attachments?.some(needsUpload)) edited.attachments = localMessage.attachments;
    const quoted_message = this.channel.messages.get(edited.quoted_message_id ?? '')?.record;
    return (record) => {
      if (record.type === 'deleted') return record;
      return {
        ...record,
        ...edited,
        ...(edited.quoted_message_id !== record.quoted_message_id && { quoted_message }),
        ...(edited.text !== record.text && { message_text_updated_at: editedAt }),
      };
    };
  }

  private async getReady({ localMessage, prepare }: Outgoing): Promise<Message> {
    return prepare ? prepare(localMessage) : localMessage;
  }

  /** Shows the message and gets it ready. Its place in the outbox is that of this very moment. */
  private begin(outgoing: Outgoing, given?: Ticket): Wording {
    const { localMessage, prepare, editedAt } = outgoing;
    const { id } = localMessage;
    const payload = { localMessage, editedAt };
    const ticket = given ?? this.outbox.enter(this.channel, { type: 'send-message', messageId: id, payload });
    this.unsent.set(id, { prepare, editedAt });
    this.takenBack.delete(id);
    if (!this.isStored(id)) {
      this.channel.messages.putLocal({ ...localMessage, status: MessageStatusTypes.SENDING });
      this.showNewest(localMessage);
    }
    // Uploads begin at once; only the message itself waits for its turn.
    const wording = new Wording(outgoing, (version, isLatest) => {
      const isWanted = () =>
        isLatest() && (this.isLocal(id) || (Boolean(version.editedAt) && !this.takenBack.has(id)));
      const getReady = () => this.getReady(version);
      return ticket.persistAhead(getReady, isWanted);
    });
    this.underWay.set(id, wording);
    wording.sent = this.deliver(wording, ticket).finally(() => this.underWay.delete(id));
    return wording;
  }

  private async deliver(wording: Wording, ticket: Ticket): Promise<void> {
    const { id } = wording.latest.localMessage;
    const { messages } = this.channel;
    const { clearings } = messages;
    try {
      await this.sendInTurn(() => this.postLatest(wording, ticket));
      // Unlike one that its writer took back, a message that went with its chat has failed.
      if (messages.clearings !== clearings) throw new RequestError('You are no longer in this chat.', 403);
    } catch (error) {
      if (!this.isStored(id)) {
        this.setStatus(id, MessageStatusTypes.FAILED);
        ticket.end(messages.get(id)?.message);
        throw error;
      }
    }
    // Under the same ticket: were the app to end between two, it would forget what was entered last.
    await this.catchUp(wording, ticket);
    ticket.end();
    this.unsent.delete(id);
  }

  private async postLatest(wording: Wording, ticket: Ticket): Promise<void> {
    const { latest } = wording;
    const { id } = latest.localMessage;
    const { messages } = this.channel;
    const isWanted = () => this.isLocal(id);
    const message = await wording.whenReady();
    if (!message || !isWanted()) return;
    if (message !== latest.localMessage)
      messages.putLocal({ ...message, status: MessageStatusTypes.SENDING });
    const post = async () => {
      const newest = await wording.whenReady();
      if (newest) await this.post(newest);
    };
    await messages.untilStored(id, ticket.persist(post, isWanted));
  }

  /** An edited message may have arrived in earlier words: with its answer lost, or while it was edited. */
  private async catchUp(wording: Wording, ticket: Ticket): Promise<void> {
    const { latest } = wording;
    const { id } = latest.localMessage;
    if (!latest.editedAt || this.takenBack.has(id) || this.isLocal(id)) return;
    const undoGuess = this.channel.messages.guess(id, this.guessOf(latest));
    try {
      const message = await wording.whenReady();
      const arrived = this.channel.messages.get(id)?.record;
      const isBehind =
        message && (!arrived || gistOf(arrived) !== gistOf(this.client.hydrator.content(message)));
      if (isBehind)
        await ticket.persist(
          () => this.submit(latest),
          () => !this.takenBack.has(id),
        );
    } catch (error) {
      wording.refusal = error;
    } finally {
      undoGuess();
    }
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
    await this.underWay.get(id)?.sent.catch(() => {});
  }

  private isStored(id: string): boolean {
    return Boolean(this.channel.messages.get(id)?.record) || this.channel.messages.isGone(id);
  }

  private isLocal(id: string): boolean {
    return Boolean(this.channel.messages.get(id)) && !this.isStored(id);
  }
}
