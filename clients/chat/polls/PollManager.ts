import type { MessageRecord, PollRecord } from '../../protocol';
import type { DravelChat } from '../DravelChat';
import { ClientPoll } from './ClientPoll';

/** The polls of the messages that this phone has seen. They change apart from their messages. */
export class PollManager {
  private readonly polls = new Map<string, ClientPoll>();
  private isSubscribed = false;

  constructor(private readonly client: DravelChat) {
    client.on('message.updated', ({ message }) => {
      if (message.type === 'deleted') this.forget(({ message_id }) => message_id === message.id);
    });
    client.on('message.removed', ({ message_ids }) =>
      this.forget(({ message_id = '' }) => message_ids.includes(message_id)),
    );
    client.on('channel.removed', ({ cid }) => this.forget((poll) => poll.cid === cid));
    client.on('user.updated', () => client.batch.schedule(this.showAll));
  }

  fromState(pollId = ''): ClientPoll | undefined {
    return this.polls.get(pollId);
  }

  /** From now on the polls' states follow the service. */
  registerSubscriptions(): void {
    this.isSubscribed = true;
    this.showAll();
  }

  unregisterSubscriptions(): void {
    this.isSubscribed = false;
  }

  /** Holds the poll from now on. */
  take(record: PollRecord): void {
    if (this.polls.has(record.id)) this.merge(record);
    else this.polls.set(record.id, new ClientPoll(this.client, record));
  }

  /** Takes the polls that a message and its quote carry, and gives the message without them. */
  takeFrom(record: MessageRecord): MessageRecord {
    const { poll, quoted_message, ...message } = record;
    if (!poll && !quoted_message?.poll) return record;
    if (poll) this.take(poll);
    return { ...message, quoted_message: quoted_message && this.takeFrom(quoted_message) };
  }

  /** A change to a poll that is not held is of no interest: its message will bring it. */
  merge(record: PollRecord): void {
    const poll = this.polls.get(record.id);
    poll?.merge(record);
    if (poll && this.isSubscribed) this.client.batch.schedule(poll.show);
  }

  distrust(): void {
    for (const poll of this.polls.values()) poll.distrust();
  }

  clear(): void {
    this.polls.clear();
  }

  private forget(isGone: (poll: PollRecord) => boolean): void {
    for (const { id, data } of this.polls.values()) if (isGone(data)) this.polls.delete(id);
  }

  private readonly showAll = (): void => {
    if (this.isSubscribed) for (const poll of this.polls.values()) poll.show();
  };
}
