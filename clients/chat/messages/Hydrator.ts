import type { AttachmentRecord, MessageContent, MessageRecord, ReactionRecord, Whole } from '../../protocol';
import { compact, reshape } from '../../shared';
import type { DravelChat } from '../DravelChat';
import {
  type LocalAttachment,
  type Message,
  MessageStatusTypes,
  type Reaction,
  type ReactionGroup,
} from '../records';
import { mapAddresses } from '../transport/FileAddresses';

function groupReactions(reactions: ReactionRecord[]): Record<string, ReactionGroup> {
  const groups = new Map<string, ReactionGroup>();
  for (const { type, created_at } of reactions) {
    const { count = 0, first_reaction_at = created_at } = groups.get(type) ?? {};
    groups.set(type, { count: count + 1, first_reaction_at, last_reaction_at: created_at });
  }
  return Object.fromEntries(groups);
}

/** Whether the person's name or picture is part of the hydrated message. */
export const namesUser = (record: MessageRecord, id: string): boolean =>
  record.user_id === id ||
  record.pinned_by_id === id ||
  Boolean(
    record.mentioned_user_ids?.includes(id) ||
      record.thread_participant_ids?.includes(id) ||
      record.reactions?.some(({ user_id }) => user_id === id) ||
      (record.quoted_message && namesUser(record.quoted_message, id)),
  );

/** Views get these in another form, or not at all. */
const HYDRATED_FIELDS = new Set([
  'position',
  'version',
  'user_id',
  'mentioned_user_ids',
  'thread_participant_ids',
  'pinned_by_id',
  'pinned_at',
  'reactions',
  'played_by',
  'attachments',
  'quoted_message',
] as const);

const unlessEmpty = <T>(list?: T[]) => (list?.length ? list : undefined);

/** Turns the service's records, which name people by id and files by path, into what views read, and back. */
export class Hydrator {
  constructor(private readonly client: DravelChat) {}

  message(record: MessageRecord): Message {
    const withoutPolls = this.client.polls.takeFrom(record);
    const { user_id, mentioned_user_ids, thread_participant_ids, pinned_by_id, pinned_at } = withoutPolls;
    const { reactions, played_by, attachments, quoted_message } = withoutPolls;
    const profile = (id: string) => this.client.users.profile(id);
    return reshape(withoutPolls, HYDRATED_FIELDS, {
      status: MessageStatusTypes.RECEIVED,
      user: user_id ? profile(user_id) : undefined,
      attachments: this.attachments(attachments ?? []),
      quoted_message: quoted_message && this.message(quoted_message),
      mentioned_users: mentioned_user_ids?.map(profile),
      thread_participants: thread_participant_ids?.map(profile),
      pinned: Boolean(pinned_at),
      pinned_by: pinned_by_id ? profile(pinned_by_id) : undefined,
      mark_groups: played_by && { played: { latest_by: played_by } },
      ...this.reactionFields(reactions ?? []),
    });
  }

  attachments(records: AttachmentRecord[]): AttachmentRecord[] {
    return records.map((record) => mapAddresses(record, this.client.addresses.toAbsolute));
  }

  reaction(record: ReactionRecord): Reaction {
    return { ...record, user: this.client.users.profile(record.user_id), updated_at: record.created_at };
  }

  /** What the author decides about a message, in the form that the service takes. */
  content(message: Partial<Message>): MessageContent {
    const attachments = message.attachments?.map((attachment) => {
      const { localMetadata, ...remote } = attachment as Partial<LocalAttachment>;
      return mapAddresses(remote, this.client.addresses.toStored);
    });
    return compact<Whole<MessageContent>>({
      text: message.text || undefined,
      attachments: unlessEmpty(attachments),
      quoted_message_id: message.quoted_message_id ?? message.quoted_message?.id,
      parent_id: message.parent_id,
      show_in_channel: message.show_in_channel || undefined,
      mentioned_user_ids: unlessEmpty(message.mentioned_users?.map(({ id }) => id)),
      mentioned_channel: message.mentioned_channel || undefined,
      mentioned_here: message.mentioned_here || undefined,
      mentioned_roles: unlessEmpty(message.mentioned_roles),
      mentioned_group_ids: unlessEmpty(message.mentioned_group_ids),
      poll_id: message.poll_id,
    });
  }

  private reactionFields(records: ReactionRecord[]) {
    const newestFirst = records.map((record) => this.reaction(record)).reverse();
    return {
      latest_reactions: newestFirst,
      own_reactions: newestFirst.filter(({ user_id }) => user_id === this.client.userId),
      reaction_groups: groupReactions(records),
    };
  }
}
