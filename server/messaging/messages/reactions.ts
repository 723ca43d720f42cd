/*
 * Reactions live as a list inside the message's JSON body, so each change builds a new list from a
 * row and passes it to `reviseMessage`, along with a function that makes the event. A row is a
 * snapshot: after a change, the next one must start from the row that came back. Queries filter
 * and page the parsed list in memory.
 */
import { z } from 'zod';
import type { ReactionRecord } from '../../../clients/protocol';
import { Refused } from '../../core/errors';
import { requireMayWrite } from '../channels/records';
import { cursor, limit, onMessage } from '../fields';
import { alwaysWriting, reading, writing } from '../operation';
import { pageOf } from '../paging';
import type { Service } from '../service';
import { unlessEmpty } from './content';
import { bodyOf, type MessageRow, requireMessage, requireUndeleted } from './records';
import { reviseMessage } from './store';

/**
 * Counted over the user's other types. With 19 others a new type still fits, with 20 it is
 * refused, and repeating a type already given passes.
 */
const MAX_OWN_REACTIONS = 20;

// Clients key records by the type.
const type = z
  .string()
  .min(1)
  .max(200)
  .refine((text) => !(text in Object.prototype));

const reactionsOf = (row: MessageRow) => bodyOf(row).reactions ?? [];

function takeBack(service: Service, row: MessageRow, reaction: ReactionRecord) {
  // User and type together identify a reaction. Objects can't be compared directly, as every
  // `bodyOf` call parses new ones.
  const rest = reactionsOf(row).filter(
    (other) => other.user_id !== reaction.user_id || other.type !== reaction.type,
  );
  return reviseMessage(service, row, { reactions: unlessEmpty(rest) }, (message) => ({
    type: 'reaction.deleted',
    reaction,
    message,
  }));
}

export const reactionOperations = {
  addReaction: writing(
    onMessage.extend({ type, enforce_unique: z.boolean() }),
    (service, { message_id, type, enforce_unique }, { userId }) => {
      let row = requireUndeleted(service, message_id, userId);
      requireMayWrite(service, row.cid, userId);
      const own = reactionsOf(row).filter((reaction) => reaction.user_id === userId);
      const others = own.filter((reaction) => reaction.type !== type);
      // Each round must continue from the returned row. With `a` and `b` to replace, taking `b`
      // from the first row would bring `a` back.
      if (enforce_unique) for (const replaced of others) row = takeBack(service, row, replaced);
      else if (others.length >= MAX_OWN_REACTIONS)
        throw new Refused(400, 'Take one of your reactions back first.');

      // `own` was read before the replacements, but still holds here, since they touch only other
      // types.
      const standing = own.find((reaction) => reaction.type === type);
      const reaction = standing ?? {
        type,
        user_id: userId,
        message_id,
        created_at: service.journal.next().time,
      };
      // A repeated reaction keeps its first `created_at` and changes no field, yet is still
      // announced, as an update. A new one is appended to the list of the current row, after any
      // replacements.
      reviseMessage(
        service,
        row,
        standing ? {} : { reactions: [...reactionsOf(row), reaction] },
        (message) => ({
          type: standing ? 'reaction.updated' : 'reaction.new',
          reaction,
          message,
        }),
      );
    },
  ),

  deleteReaction: alwaysWriting(onMessage.extend({ type }), (service, { message_id, type }, { userId }) => {
    // Neither the right to write nor an undeleted message is required. Taking back a reaction that
    // isn't there does nothing, so a repeated request succeeds.
    const row = requireMessage(service, message_id, userId);
    const own = reactionsOf(row).find((reaction) => reaction.user_id === userId && reaction.type === type);
    if (own) takeBack(service, row, own);
  }),

  queryReactions: reading(
    onMessage.extend({ type: type.optional(), oldest_first: z.boolean().optional(), limit, next: cursor }),
    (service, request, { userId }) => {
      const all = reactionsOf(requireMessage(service, request.message_id, userId));
      const wanted = all.filter(({ type }) => !request.type || type === request.type);
      const { items, next } = pageOf(
        wanted,
        (reaction) => reaction.created_at,
        request,
        request.oldest_first,
      );
      return { reactions: items, next };
    },
  ),
};
