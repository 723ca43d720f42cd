import type { ChatUser, Message } from '../records';
import { displayName } from './suggestions/findMentions';
import type { MentionSuggestion } from './suggestions/types';

export type MentionFields = Pick<
  Message,
  'mentioned_users' | 'mentioned_channel' | 'mentioned_here' | 'mentioned_roles' | 'mentioned_group_ids'
>;

// Without the letters of scripts that have no capitals: those may put an ending right behind a name, as in "@太郎さん".
const WORD_CHARACTER = /[\p{Lu}\p{Ll}\p{N}]/u;

/** What a chosen mention stands as in the text. */
export function mentionText(mention: MentionSuggestion): string {
  if (mention.mentionType === 'user') return `@${displayName(mention)}`;
  return `@${'name' in mention ? mention.name : mention.mentionType}`;
}

/** "@Ann" does not stand in "@Anna". */
function standsIn(text: string, mention: MentionSuggestion): boolean {
  const [, ...followers] = text.split(mentionText(mention));
  return followers.some((rest) => !WORD_CHARACTER.test(rest.charAt(0)));
}

/** Of the chosen mentions, those that were not deleted from the text since. */
export function mentionFields(text: string, chosen: MentionSuggestion[]): MentionFields {
  const fields: MentionFields = {};
  const users = new Map<string, ChatUser>();
  const roles = new Set<string>();
  const groupIds = new Set<string>();
  for (const mention of chosen.filter((candidate) => standsIn(text, candidate))) {
    if (mention.mentionType === 'channel') fields.mentioned_channel = true;
    if (mention.mentionType === 'here') fields.mentioned_here = true;
    if (mention.mentionType === 'user') users.set(mention.id, { id: mention.id, name: mention.name });
    if (mention.mentionType === 'role') roles.add(mention.name);
    if (mention.mentionType === 'user_group') groupIds.add(mention.id);
  }
  if (users.size) fields.mentioned_users = [...users.values()];
  if (roles.size) fields.mentioned_roles = [...roles];
  if (groupIds.size) fields.mentioned_group_ids = [...groupIds];
  return fields;
}

export function mentionsOf(fields: MentionFields): MentionSuggestion[] {
  // The text may still hold a former name.
  const mentions: MentionSuggestion[] = (fields.mentioned_users ?? []).flatMap((user) =>
    [user.name, ...(user.former_names ?? [])].map((name) => ({
      ...user,
      name,
      mentionType: 'user' as const,
    })),
  );
  if (fields.mentioned_channel) mentions.push({ id: '@channel', mentionType: 'channel' });
  if (fields.mentioned_here) mentions.push({ id: '@here', mentionType: 'here' });
  for (const name of fields.mentioned_roles ?? []) mentions.push({ id: name, mentionType: 'role', name });
  return mentions;
}
