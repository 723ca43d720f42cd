import type { MessageRecord } from '../../protocol';
import { reuse } from '../../shared';
import type { ChatChannel } from '../channels/ChatChannel';
import { type Message, MessageStatusTypes } from '../records';
import { namesUser } from './Hydrator';
import type { MessagePaginator } from './MessagePaginator';
import type { Placed } from './Timeline';

/** Shows an own change before the service has confirmed it. Must do no harm to a record that has it already. */
export type Guess = (record: MessageRecord) => MessageRecord;

export interface HeldMessage extends Placed {
  /** Absent while the message exists on this phone only. */
  record?: MessageRecord;
}

/** A message under way stands last, where the service will put it. */
const SENDING_POSITION = Number.MAX_SAFE_INTEGER;

export const isShownInChannel = (message: Pick<Message, 'parent_id' | 'show_in_channel'>): boolean =>
  !message.parent_id || Boolean(message.show_in_channel);

/** Of two copies the higher version wins, and what the user deleted for themselves stays deleted. */
export function mergeRecords(held: MessageRecord | undefined, incoming: MessageRecord): MessageRecord {
  if (!held) return incoming;
  const [newer, older] = incoming.version > held.version ? [incoming, held] : [held, incoming];
  if (newer.deleted_for_me || !older.deleted_for_me) return newer;
  // Events carry the message as the others see it; of that, a deleted one keeps only its place in a thread.
  const { version, updated_at, reply_count, thread_participant_ids } = newer;
  return { ...older, version, updated_at, reply_count, thread_participant_ids };
}

/** The one copy of each held message of a channel, which its own list and those of its threads all show. */
export class ChannelMessages {
  /** How often the user's leaving has taken all messages away, the waiting ones too. */
  clearings = 0;
  private readonly held = new Map<string, HeldMessage>();
  /** A late event or answer must not bring back what is gone for good. */
  private readonly goneIds = new Set<string>();
  private readonly guesses = new Map<string, Guess[]>();
  private readonly onStored = new Map<string, () => void>();
  private newestPosition = 0;

  constructor(private readonly channel: ChatChannel) {}

  get(id: string): HeldMessage | undefined {
    return this.held.get(id);
  }

  isGone(id: string): boolean {
    return this.goneIds.has(id);
  }

  /** Holds the message from now on, and shows it in every list whose loaded stretches it falls in. */
  merge(incoming: MessageRecord): Message | undefined {
    if (this.goneIds.has(incoming.id)) return undefined;
    // A copy that is no newer than the held one may still carry a newer poll.
    const withoutPolls = this.channel.getClient().polls.takeFrom(incoming);
    const record = mergeRecords(this.held.get(incoming.id)?.record, withoutPolls);
    this.newestPosition = Math.max(this.newestPosition, record.position);
    this.onStored.get(record.id)?.();
    this.forgetFailure(record.id);
    return this.showRecord(record);
  }

  /** Shows a message as it is given. One that the service does not have stays behind the newest that it has. */
  putLocal(message: Message): void {
    const held = this.held.get(message.id);
    const keepsPlace = held && (held.record || held.message.status === message.status);
    const newPlace =
      message.status === MessageStatusTypes.SENDING ? SENDING_POSITION : this.newestPosition + 0.5;
    this.show({ record: held?.record, message, position: keepsPlace ? held.position : newPlace });
  }

  /** For a message that the service does not have. */
  moveToNewest(id: string): void {
    const held = this.held.get(id);
    if (held) this.show({ ...held, position: this.newestPosition + 0.5 });
  }

  /** For a thread that is made after its replies: an offline store brings back those that wait or have failed. */
  showLocalReplies(parentId: string): void {
    for (const held of this.held.values())
      if (!held.record && held.message.parent_id === parentId) this.show(held);
  }

  /** Gives the undo, which is due whether the change was confirmed or not. */
  guess(id: string, guess: Guess): () => void {
    const setGuesses = (guesses: Guess[]) => {
      if (guesses.length > 0) this.guesses.set(id, guesses);
      else this.guesses.delete(id);
      const record = this.held.get(id)?.record;
      if (record) this.showRecord(record);
    };
    setGuesses([...(this.guesses.get(id) ?? []), guess]);
    return () => setGuesses(this.guesses.get(id)?.filter((other) => other !== guess) ?? []);
  }

  /** Waits for a sending, but no longer than until the service's copy is here, whichever way that comes. */
  async untilStored(id: string, sending: Promise<unknown>): Promise<void> {
    const stored = new Promise<void>((resolve) => this.onStored.set(id, resolve));
    await Promise.race([stored, sending]).finally(() => this.onStored.delete(id));
  }

  removeForGood(id: string): void {
    this.goneIds.add(id);
    this.remove(id);
  }

  remove(id: string): void {
    const held = this.held.get(id);
    if (!held) return;
    this.held.delete(id);
    this.forgetFailure(id);
    for (const list of this.listsOf(held.message)) list.displace(id);
    this.channel.threads.get(id)?.onParentRemoved();
    if (!held.record) this.discard(held.message);
  }

  /** Lets go of the service's messages that nothing shows any more. */
  release(ids: Iterable<string> = this.held.keys()): void {
    for (const id of ids) {
      const held = this.held.get(id);
      const isShown = held && this.listsOf(held.message).some((list) => list.getItem(id));
      if (held?.record && !isShown && !this.channel.threads.has(id)) this.held.delete(id);
    }
  }

  /** After a change of somebody's name or picture. */
  rehydrate(userId: string): void {
    for (const { record } of this.held.values())
      if (record && namesUser(record, userId)) this.showRecord(record);
  }

  /** The next copy of each message wins, whatever its version. */
  distrust(): void {
    this.goneIds.clear();
    for (const held of this.held.values()) held.record &&= { ...held.record, version: 0 };
  }

  clear(): void {
    this.clearings += 1;
    for (const id of this.held.keys()) this.remove(id);
  }

  /** The service has never known of this message, and so will not tell that it is gone. */
  private discard(message: Message): void {
    const client = this.channel.getClient();
    // One of its files may have failed it while the others still upload.
    client.uploadManager.cancelUploadsOf(message);
    // It may have been written before the service named the channel.
    client.emit({ type: 'message.removed', cid: this.channel.cid ?? '', message_ids: [message.id] });
  }

  /** An outbox keeps a failed message apart from the others, and would bring it back at the next start. */
  private forgetFailure(id: string): void {
    this.channel.getClient().outbox.forgetFailure(id);
  }

  private showRecord(record: MessageRecord): Message {
    const guessed = this.guesses.get(record.id)?.reduce((sofar, guess) => guess(sofar), record) ?? record;
    const hydrated = this.channel.getClient().hydrator.message(guessed);
    const before = this.held.get(record.id)?.message;
    const message = reuse(before, hydrated);
    this.show({ record, message, position: record.position });
    return message;
  }

  private show(item: HeldMessage): void {
    const { message } = item;
    this.held.set(message.id, item);
    for (const list of this.listsOf(message)) list.place(item);
    this.channel.threads.get(message.id)?.onParentChanged(message);
  }

  private listsOf(message: Message): MessagePaginator[] {
    const { channel } = this;
    const thread = message.parent_id ? channel.threads.get(message.parent_id) : undefined;
    return [
      ...(isShownInChannel(message) ? [channel.messagePaginator] : []),
      ...(thread ? [thread.messagePaginator] : []),
    ];
  }
}
