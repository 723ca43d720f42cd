import {
  type AISignal,
  type Change,
  type ChannelRecord,
  type DraftRecord,
  type MembershipRecord,
  type MessageContent,
  type MessageRecord,
  msToNs,
  nowNs,
  type ReadRecord,
  type RelationsRecord,
  type ReminderRecord,
  type Seq,
  type ServerFrame,
  type ServiceEvent,
  type ServiceSettings,
  type TimestampNS,
  type UserRecord,
} from '../../protocol';
import { RequestError } from '../../shared';
import { FakePolls } from './FakePolls';
import { directCid, ME, people } from './people';

const CAPABILITIES = `cast-poll-vote delete-own-message pin-message query-poll-votes quote-message read-events
  send-links send-message send-poll send-reaction send-reply send-typing-events update-own-message upload-file`;
const READER_CAPABILITIES = ['delete-own-message', 'query-poll-votes', 'read-events'];
const GROUP_CAPABILITIES = `${CAPABILITIES} update-channel update-channel-members`;

export interface FakeChat {
  channel: ChannelRecord;
  membership: MembershipRecord;
  /** By user id, followed by the thread's id for a thread. */
  reads: Map<string, ReadRecord>;
  /** By thread id; the empty key is the channel's own. */
  drafts: Map<string, DraftRecord>;
  latestAt: TimestampNS;
}

/** Without `id`, a chat with one other person is a direct chat. */
export type ChatPlan = Partial<Omit<ChannelRecord, 'members'>> & { with: string[] };

export const toMembers = (ids: string[]) => ids.map((user_id) => ({ user_id, created_at: nowNs() }));

export function found<T>(value: T | undefined, what: string): T {
  if (!value) throw new RequestError(`This ${what} no longer exists.`, 404);
  return value;
}

/** The records of the made-up service as Anna sees them, and what people do to them. It checks no rights. */
export class FakeWorld {
  readonly users = new Map<string, UserRecord>();
  readonly chats = new Map<string, FakeChat>();
  /** Oldest first. */
  readonly messages = new Map<string, MessageRecord>();
  readonly reminders = new Map<string, ReminderRecord>();
  readonly polls: FakePolls = new FakePolls(this);
  readonly events: ServiceEvent[] = [];
  relations: RelationsRecord = { blocked_ids: [], muted_ids: [], muted_cids: [], version: 0 };
  /** Reaches a client when it connects. */
  settings: ServiceSettings = {
    commands: ['mute', 'unmute'].map((name) => ({ id: name, name, args: '[@name]' })),
    mark_types: ['played'],
    max_message_length: 5000,
    max_attachments: 10,
    max_upload_bytes: 100 * 1024 * 1024,
  };
  protected readonly listeners = new Set<(frame: ServerFrame) => void>();

  constructor() {
    for (const person of Object.values(people)) this.setUser(person);
  }

  /** The number of the last change. */
  get seq(): number {
    return this.events.length;
  }

  chat(cid: string): FakeChat {
    return found(this.chats.get(cid), 'chat');
  }

  message(id: string): MessageRecord {
    return found(this.messages.get(id), 'message');
  }

  /** Oldest first: the chat's own messages, or the replies of one thread. */
  messagesOf(cid: string, parentId?: string): MessageRecord[] {
    return [...this.messages.values()].filter(
      (each) =>
        each.cid === cid &&
        (parentId ? each.parent_id === parentId : !each.parent_id || each.show_in_channel),
    );
  }

  /** Stores a change and tells the connected clients. `change` gets the number under which it is stored. */
  publish(change: (version: number) => Change): void {
    const event = { ...change(this.seq + 1), seq: this.seq + 1 };
    this.events.push(event);
    for (const listener of this.listeners) listener({ type: 'events', events: [event] });
  }

  /** Adds a person, or changes a name, picture or `online`. */
  setUser(patch: Partial<UserRecord> & { id: string }): void {
    const before = this.users.get(patch.id) ?? { name: patch.id, role: 'user' as const, online: false };
    this.publish((version) => {
      const user = { ...before, ...patch, version };
      this.users.set(user.id, user);
      return { type: 'online' in patch ? 'user.presence.changed' : 'user.updated', user };
    });
  }

  /** That person was removed from Vinto, and a direct chat with them can only be read. */
  removeUser(id: string): void {
    this.setUser({ id, deactivated_at: nowNs() });
    const cid = directCid(id);
    if (this.chats.has(cid)) this.updateChat(cid, { own_capabilities: READER_CAPABILITIES });
  }

  /** Gives the chat's cid. */
  addChat({ with: others, ...patch }: ChatPlan): string {
    const isDirect = !patch.id && !patch.name && others.length === 1;
    const cid = isDirect ? directCid(others.join()) : `messaging:${patch.id ?? `group-${this.seq}`}`;
    const channel: ChannelRecord = {
      cid,
      type: 'messaging',
      id: cid.replace('messaging:', ''),
      created_by_id: ME.id,
      created_at: nowNs(),
      frozen: false,
      cooldown: 0,
      members: toMembers([ME.id, ...others]),
      own_capabilities: (isDirect ? CAPABILITIES : GROUP_CAPABILITIES).split(/\s+/),
      version: 0,
      ...patch,
    };
    const membership = { cid, version: 0 };
    this.chats.set(cid, { channel, membership, reads: new Map(), drafts: new Map(), latestAt: 0 });
    this.updateChat(cid, {});
    return cid;
  }

  /** Name, picture, members, `frozen`, `cooldown` or `own_capabilities`. */
  updateChat(cid: string, patch: Partial<ChannelRecord>): void {
    const chat = this.chat(cid);
    this.publish((version) => {
      chat.channel = { ...chat.channel, ...patch, version };
      return { type: 'channel.updated', channel: chat.channel };
    });
  }

  removeChat(cid: string): void {
    this.chats.delete(cid);
    for (const message of this.messages.values()) if (message.cid === cid) this.messages.delete(message.id);
    this.publish(() => ({ type: 'channel.removed', cid }));
  }

  /** A new message from that person; `created_at` may lie in the past, but not before the chat's last message. */
  say(cid: string, userId: string | undefined, said: string | Partial<MessageRecord>): MessageRecord {
    const chat = this.chat(cid);
    const patch = typeof said === 'string' ? { text: said } : said;
    const created_at = Math.max(patch.created_at ?? nowNs(), chat.latestAt + msToNs(1));
    const position = this.seq + 1;
    const message: MessageRecord = {
      id: `message-${position}`,
      type: 'regular',
      quoted_message: this.quoteOf(patch),
      ...patch,
      ...{ cid, user_id: userId, position, version: position, created_at, updated_at: created_at },
    };
    if (message.poll_id) message.poll ??= this.polls.attach(message.poll_id, message.id);
    chat.latestAt = created_at;
    this.messages.set(message.id, message);
    this.publish(() => ({ type: 'message.new', message }));
    if (message.parent_id) this.countReplies(cid, message.parent_id);
    return message;
  }

  edit(messageId: string, content: MessageContent): void {
    const isNewText = content.text !== this.message(messageId).text;
    this.updateMessage(messageId, { ...content, ...(isNewText && { message_text_updated_at: nowNs() }) });
  }

  /** Leaves the mark of a deleted message. */
  delete(messageId: string, patch?: Partial<MessageRecord>): void {
    const emptied = {
      text: undefined,
      attachments: undefined,
      reactions: undefined,
      poll_id: undefined,
      poll: undefined,
      quoted_message: undefined,
    };
    this.updateMessage(messageId, { ...emptied, type: 'deleted', deleted_at: nowNs(), ...patch });
  }

  /** Gone without a trace, as by age. */
  remove(messageId: string): void {
    const { cid } = this.message(messageId);
    this.messages.delete(messageId);
    this.publish(() => ({ type: 'message.removed', cid, message_ids: [messageId] }));
  }

  updateMessage(messageId: string, patch: Partial<MessageRecord>): void {
    this.publish((version) => ({ type: 'message.updated', message: this.store(messageId, patch, version) }));
    for (const quoting of this.messages.values()) {
      if (quoting.quoted_message_id !== messageId || quoting.type === 'deleted') continue;
      this.updateMessage(quoting.id, { quoted_message: this.quoteOf(quoting) });
    }
  }

  /** Adds that person's reaction, or with `on` false takes it back. */
  react(messageId: string, userId: string, type: string, on = true): void {
    const reaction = { type, user_id: userId, message_id: messageId, created_at: nowNs() };
    const { reactions = [] } = this.message(messageId);
    const others = reactions.filter((each) => each.user_id !== userId || each.type !== type);
    this.publish((version) => ({
      type: on ? 'reaction.new' : 'reaction.deleted',
      reaction,
      message: this.store(messageId, { reactions: on ? [...others, reaction] : others }, version),
    }));
  }

  /** That person has read the chat up to the message, by default the newest. */
  read(cid: string, userId: string, messageId?: string, parentId?: string): void {
    const message = messageId ? this.message(messageId) : this.messagesOf(cid, parentId).at(-1);
    const at = message?.created_at ?? 0;
    const patch = { last_read: at, last_read_message_id: message?.id, first_unread_message_id: undefined };
    this.updateRead(cid, userId, { ...patch, last_delivered_at: at, parent_id: parentId });
  }

  /** Everything in the chat has reached that person's phone. */
  deliver(cid: string, userId: string): void {
    this.updateRead(cid, userId, { last_delivered_at: this.chat(cid).latestAt });
  }

  setAIState(cid: string, state: AISignal['state']): void {
    for (const listener of this.listeners) listener({ type: 'ai', signal: { cid, state } });
  }

  /** That person starts typing, or with `on` false stops. */
  type(cid: string, userId: string, on = true, parentId?: string): void {
    const type = on ? 'typing.start' : 'typing.stop';
    for (const listener of this.listeners) {
      listener({ type: 'typing', signal: { type, cid, user_id: userId, parent_id: parentId } });
    }
  }

  /** As from another phone of Anna's; without `message` the draft is thrown away. */
  saveDraft(cid: string, message?: MessageContent, parentId?: string, follows?: Seq): void {
    const quoted_message = this.quoteOf(message ?? {});
    this.publish((version) => {
      const draft = {
        cid,
        parent_id: parentId,
        message,
        quoted_message,
        created_at: nowNs(),
        version,
        follows,
      };
      this.chat(cid).drafts.set(parentId ?? '', draft);
      return { type: 'draft.updated', draft };
    });
  }

  updateRead(cid: string, userId: string, patch: Partial<ReadRecord>): void {
    const read = { ...this.readOf(cid, userId, patch.parent_id), ...patch };
    this.chat(cid).reads.set(userId + (patch.parent_id ?? ''), read);
    this.publish((version) => ({
      type: 'read.updated',
      read: { ...this.readOf(cid, userId, patch.parent_id), version },
    }));
  }

  readOf(cid: string, userId: string, parentId?: string): ReadRecord {
    const stored = this.chat(cid).reads.get(userId + (parentId ?? ''));
    const read = { cid, user_id: userId, parent_id: parentId, last_read: 0, ...stored, version: this.seq };
    return userId === ME.id ? { ...read, unread_messages: this.unreadOf(read).length } : read;
  }

  unreadOf({ cid, parent_id, last_read }: ReadRecord): MessageRecord[] {
    return this.messagesOf(cid, parent_id).filter(
      (each) => each.user_id !== ME.id && each.created_at > last_read,
    );
  }

  private store(messageId: string, patch: Partial<MessageRecord>, version: number): MessageRecord {
    const message = { ...this.message(messageId), ...patch, updated_at: nowNs(), version };
    this.messages.set(messageId, message);
    return message;
  }

  private quoteOf({ quoted_message_id = '' }: MessageContent): MessageRecord | undefined {
    const quoted = this.messages.get(quoted_message_id);
    return quoted && { ...quoted, quoted_message: undefined };
  }

  private countReplies(cid: string, parentId: string): void {
    const replies = this.messagesOf(cid, parentId);
    const thread_participant_ids = [...new Set(replies.flatMap((reply) => reply.user_id ?? []))];
    this.updateMessage(parentId, { reply_count: replies.length, thread_participant_ids });
  }
}
