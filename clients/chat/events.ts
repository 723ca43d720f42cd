import type { DraftRecord, ReminderRecord } from '../protocol';
import type { PollVoteRecord } from './polls/types';
import type { ChatUser, Message, Reaction } from './records';

type Plain = Record<never, never>;
type OfChannel<T = Plain> = { cid: string } & T;
type ReactionFields = OfChannel<{ reaction: Reaction; message: Message }>;
type VoteFields = { poll?: { id?: string }; poll_vote?: PollVoteRecord };

interface EventFields {
  'connection.recovered': Plain;
  'health.check': Plain;
  'user.updated': { user: ChatUser };
  'user.presence.changed': { user: ChatUser };
  'notification.channel_mutes_updated': Plain;
  'channel.updated': OfChannel;
  'channel.removed': OfChannel;
  'message.new': OfChannel<{ message: Message }>;
  'message.updated': OfChannel<{ message: Message }>;
  'message.removed': OfChannel<{ message_ids: string[] }>;
  'reaction.new': ReactionFields;
  'reaction.updated': ReactionFields;
  'reaction.deleted': ReactionFields;
  /** Only an offline store sends it. */
  'offline_reactions.queried': { offlineReactions?: Reaction[] };
  /** For comments too, and also for what happened while the client was away. */
  'poll.vote_casted': VoteFields;
  'poll.vote_changed': VoteFields;
  'poll.vote_removed': VoteFields;
  'draft.updated': OfChannel<{ draft: DraftRecord }>;
  /** All the user's reminders, at each connection. */
  'reminders.loaded': { reminders: ReminderRecord[] };
  'reminder.created': { reminder: ReminderRecord };
  'reminder.updated': { reminder: ReminderRecord };
  'reminder.deleted': { reminder: ReminderRecord };
}

export type ChatEventType = keyof EventFields | 'all';
type EventsByType = { [Type in keyof EventFields]: { type: Type } & EventFields[Type] };
export type ChatEvent<Type extends ChatEventType = 'all'> = EventsByType[Type extends 'all'
  ? keyof EventFields
  : Type];

export interface Subscription {
  unsubscribe(): void;
}

/** A fault in a view must not keep the rest of a frame from being applied. */
export function runGuarded(run: () => void): void {
  try {
    run();
  } catch (error) {
    console.error('A listener of the chat client failed:', error);
  }
}

export class Emitter {
  private readonly handlers = new Map<ChatEventType, Set<{ run(event: ChatEvent): void }>>();

  on<Type extends ChatEventType>(type: Type, handler: (event: ChatEvent<Type>) => void): Subscription {
    const entries = this.handlers.get(type) ?? new Set();
    const entry = { run: handler as (event: ChatEvent) => void };
    this.handlers.set(type, entries.add(entry));
    return { unsubscribe: () => void entries.delete(entry) };
  }

  emit(event: ChatEvent): void {
    for (const entries of [this.handlers.get(event.type), this.handlers.get('all')]) {
      for (const entry of [...(entries ?? [])]) if (entries?.has(entry)) runGuarded(() => entry.run(event));
    }
  }
}
