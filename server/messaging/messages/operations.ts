/*
 * Each request is checked against its zod shape, then its handler looks up the row or channel for
 * the user, applies the rules on who may act, and only then reads or writes. Changes start from a
 * row fetched by `requireMessage` or `requireUndeleted`, which find it only for a member of its
 * channel, and end in one of the store functions. Pages pass through `readPage`, which turns the
 * wanted anchor into a position for the page functions.
 */
import { z } from 'zod';
import type { RequestOf } from '../../../clients/protocol';
import { SECOND } from '../../core/clock';
import { Refused } from '../../core/errors';
import { requireChannel, requireMayWrite } from '../channels/records';
import { id, ids, inChannel, limit, newId, onMessage } from '../fields';
import { alwaysWriting, reading, writing } from '../operation';
import { firstOf } from '../paging';
import { firstUnread } from '../reads/records';
import type { Service } from '../service';
import { CONTENT, writtenBody } from './content';
import { newestPage, pageAround, pageAt } from './pages';
import {
  bodyOf,
  findMessageIn,
  type MessageRow,
  messageGone,
  requireMessage,
  requireUndeleted,
  timelinesOf,
  toMessageFor,
} from './records';
import { sendMessage } from './send';
import { blankMessage, hideMessage, removeMessage, reviseMessage, rewriteMessage } from './store';

/** Requests travel differently fast, so of two edits in a row the later may seem the earlier by this much. */
const MOST_DELAY = 60 * SECOND;

const position = z.int().min(0);
/**
 * `readPage` picks the case by which key is present. An object with several keys becomes the first
 * shape that fits and loses the rest: `{ before: 5, after: 9 }` is read as `{ before: 5 }`.
 */
const ANCHOR = z.union([
  z.object({ before: position }),
  z.object({ after: position }),
  z.object({ around: id }),
  z.object({ first_unread: z.literal(true) }),
]);

function readPage(
  service: Service,
  { anchor, limit, ...timeline }: RequestOf<'queryMessages'>,
  userId: string,
) {
  if (!anchor) return newestPage(service, timeline, userId, { limit });
  if ('before' in anchor)
    return pageAt(service, timeline, userId, { position: anchor.before, older: limit, newer: 0 });
  // `pageAt` counts the given position among the newer ones, so one is added to leave the anchor
  // out: `after: 7` reads from 8 on, while `before: 7` already ends at 6.
  if ('after' in anchor)
    return pageAt(service, timeline, userId, { position: anchor.after + 1, older: 0, newer: limit });
  if ('around' in anchor) {
    const row = findMessageIn(service, timeline.cid, anchor.around);
    // A reply not sent to the channel stands only in its thread, so asking for it in the channel's
    // timeline is refused like a missing one. For a channel both `parent_id` are undefined and
    // match.
    if (!row || !timelinesOf(row).some(({ parent_id }) => parent_id === timeline.parent_id))
      throw messageGone();
    // The message itself counts among the newer half: a limit of 25 gives 12 older ones and 13
    // from it on.
    return pageAround(service, timeline, userId, row.position, limit);
  }
  const first = firstUnread(service, timeline, userId);
  // With nothing unread the reader gets the newest page, and the answer has no
  // `first_unread_message_id`.
  if (!first) return newestPage(service, timeline, userId, { limit });
  return {
    ...pageAround(service, timeline, userId, first.position, limit),
    first_unread_message_id: first.id,
  };
}

function requireAuthor(row: MessageRow, userId: string, verb: string) {
  if (row.user_id !== userId) throw new Refused(403, `You can only ${verb} your own messages.`);
}

export const messageOperations = {
  queryMessages: reading(
    inChannel.extend({ parent_id: id.optional(), limit, anchor: ANCHOR.optional() }),
    (service, request, { userId }) => {
      // The page queries filter by channel and thread but not by membership, so the reader must be
      // checked before them.
      requireChannel(service, request.cid, userId);
      return service.journal.asOf(readPage(service, request, userId));
    },
  ),

  getMessages: reading(inChannel.extend({ ids }), (service, { cid, ids }, { userId }) => {
    requireChannel(service, cid, userId);
    // Ids that are unknown or belong to another channel are left out without an error, and a
    // repeated id gives one row. The query sets no order, so callers must match by id.
    const sql = 'SELECT * FROM messages WHERE cid = ? AND id IN (SELECT value FROM json_each(?))';
    const rows = service.db.each<MessageRow>(sql, cid, JSON.stringify(ids));
    const { items } = firstOf(rows, (row) => toMessageFor(service, row, userId), { limit: ids.length });
    return service.journal.asOf({ messages: items });
  }),

  // One that is stored already is answered also on a full disk.
  sendMessage: alwaysWriting(
    inChannel.extend({ id: newId, content: CONTENT }),
    (service, request, { userId }) => ({
      message: sendMessage(service, request, userId),
    }),
  ),

  updateMessage: writing(
    onMessage.extend({ content: CONTENT, age: z.number().min(0).optional() }),
    (service, { message_id, content, age = 0 }, { userId }) => {
      const row = requireUndeleted(service, message_id, userId);
      requireAuthor(row, userId, 'edit');
      requireMayWrite(service, row.cid, userId);
      const { text, poll_id, message_text_updated_at = 0 } = bodyOf(row);
      const writtenAt = service.clock.now() - age;
      // An edit overtaken by a later one is dropped without an error. If the stored text dates
      // from second 100, an edit written at 30 is dropped (30 + 60 < 100), but one written at 45
      // still goes through.
      if (writtenAt + MOST_DELAY < message_text_updated_at) return;
      // The stored poll replaces whatever the request names, so an edit can neither add, swap nor
      // remove one.
      const body = writtenBody(service, row.cid, { ...content, poll_id });
      // Only a changed text gets a new time. A large `age` could put it before the message
      // existed, so `created_at` is the lower bound.
      if (body.text !== text) body.message_text_updated_at = Math.max(writtenAt, row.created_at);
      // A quoted message that is gone, in another channel or the edited message itself leaves the
      // edit without a quote instead of failing it.
      const quoted = findMessageIn(service, row.cid, content.quoted_message_id);
      rewriteMessage(
        service,
        { ...row, quoted_message_id: quoted && quoted.id !== row.id ? quoted.id : null },
        body,
      );
    },
  ),

  deleteMessage: alwaysWriting(
    onMessage.extend({ mode: z.enum(['soft', 'hard', 'for_me']) }),
    (service, { message_id, mode }, { userId }) => {
      const row = requireMessage(service, message_id, userId);
      // This comes before the author check because hiding concerns only the user's own view, so
      // members may do it to messages of others.
      if (mode === 'for_me') return hideMessage(service, row, userId);
      requireAuthor(row, userId, 'delete');
      if (mode === 'hard') removeMessage(service, row);
      else blankMessage(service, row.id);
    },
  ),

  setPinned: writing(
    onMessage.extend({ pinned: z.boolean() }),
    (service, { message_id, pinned }, { userId }) => {
      // There is no author check: whoever may write in the channel can pin and unpin messages of
      // others too.
      const row = requireUndeleted(service, message_id, userId);
      requireMayWrite(service, row.cid, userId);
      reviseMessage(service, row, {
        pinned_by_id: pinned ? userId : undefined,
        pinned_at: pinned ? service.clock.now() : undefined,
      });
    },
  ),

  markPlayed: writing(onMessage, (service, { message_id }, { userId }) => {
    const row = requireUndeleted(service, message_id, userId);
    const { played_by = [] } = bodyOf(row);
    // "Played" tells the speaker that somebody else has listened.
    if (row.user_id === userId || played_by.some((mark) => mark.user_id === userId)) return;
    // The list is handed over whole, old marks included. The check above keeps it to one mark per
    // user, with the time of the first playing.
    reviseMessage(service, row, {
      played_by: [...played_by, { user_id: userId, created_at: service.clock.now() }],
    });
  }),

  // Only the service may put actions on a message, and none of its commands does.
  sendAction: reading(
    onMessage.extend({ action: z.record(z.string(), z.string()) }),
    (service, { message_id }, { userId }) => {
      // Looked up first so that an outsider gets the same 404 as for a missing message, and not a
      // 403 that would confirm it exists.
      requireMessage(service, message_id, userId);
      throw new Refused(403, 'That message has nothing for you to choose.');
    },
  ),
};
