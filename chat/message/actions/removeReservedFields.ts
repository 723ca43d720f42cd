/*
 * Strips a message of a fixed set of fields by copying the remaining ones into a new object, one
 * level deep.
 */
import type { Message } from '../../../clients/chat';

/**
 * Each name is checked against Message, while the set accepts any string for lookup.
 */
const RESERVED_FIELDS = new Set<string>([
  'created_at',
  'deleted_at',
  'latest_reactions',
  'message_text_updated_at',
  'own_reactions',
  'pinned',
  'pinned_by',
  'reaction_groups',
  'reply_count',
  'type',
  'updated_at',
  'user',
] satisfies (keyof Message)[]);

/** A copy without the fields that the service sets itself. */
export const removeReservedFields = (message: Message): Partial<Message> =>
  Object.fromEntries(Object.entries(message).filter(([field]) => !RESERVED_FIELDS.has(field)));
