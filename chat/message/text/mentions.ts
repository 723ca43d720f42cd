import type { ChatUser, Message } from '../../../clients/chat';

/** Someone or something that a message mentions. A user carries all fields of its record. */
export type MentionedEntity =
  | (ChatUser & { mentionType: 'user' })
  | { id: string; mentionType: 'channel' | 'here' | 'role' | 'user_group'; name: string };

export const MENTION_COLORS = {
  channel: 'chatTextMentionBroadcast',
  here: 'chatTextMentionBroadcast',
  role: 'chatTextMentionRole',
  user: 'chatTextMentionUser',
  user_group: 'chatTextMentionGroup',
} as const;

const named = (mentionType: 'channel' | 'here' | 'role' | 'user_group', id: string, name = id) => ({
  id,
  mentionType,
  name,
});

export function getMentionedEntities(message: Partial<Message>): MentionedEntity[] {
  const groups = message.mentioned_groups ?? message.mentioned_group_ids?.map((id) => ({ id, name: id }));
  return [
    ...(message.mentioned_users ?? []).map((user) => ({ ...user, mentionType: 'user' as const })),
    ...(message.mentioned_channel ? [named('channel', 'channel')] : []),
    ...(message.mentioned_here ? [named('here', 'here')] : []),
    ...(message.mentioned_roles ?? []).map((role) => named('role', role)),
    ...(groups ?? []).map(({ id, name }) => named('user_group', id, name)),
  ].filter(getMentionName);
}

/** What stands after the "@". */
export const getMentionName = ({ id, name }: MentionedEntity) => name?.trim() || id;

const getFormerNames = (entity: MentionedEntity) =>
  (entity.mentionType === 'user' && entity.former_names) || [];

/** All that may stand after the "@": a message keeps the name that its writer knew. */
export const getMentionNames = (entity: MentionedEntity) => [
  getMentionName(entity),
  ...getFormerNames(entity),
];

/** Whoever has the name now goes before someone who had it once. */
export const findMentioned = (entities: MentionedEntity[], name: string) =>
  entities.find((entity) => getMentionName(entity) === name) ??
  entities.find((entity) => getFormerNames(entity).includes(name));
