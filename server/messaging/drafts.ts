/*
 * Keeps one unsent message per person for each chat and thread, and publishes each change to that
 * person alone. Saving checks access and room, then goes through store, which gives the row a new
 * version; refreshing a quote takes the same way. An emptied draft stays as a row without content,
 * so that a client that was away can learn that it is gone.
 */
import { z } from 'zod';
import type { DraftRecord, MessageContent, Seq, Whole } from '../../clients/protocol';
import { Refused } from '../core/errors';
import { requireChannel } from './channels/records';
import { id, inChannel } from './fields';
import { DRAFT_CONTENT } from './messages/content';
import { quoteOf, requireThread, type Timeline } from './messages/records';
import { alwaysWriting } from './operation';
import type { Service } from './service';
import { requireRoomFor } from './storedBytes';

/** Of one person: every chat and thread can have one. */
const MAX_DRAFTS = 200;

/**
 * An empty parent_id means the chat itself and not a thread. Content is the message as JSON, or
 * null for an emptied draft.
 */
interface DraftRow {
  user_id: string;
  cid: string;
  parent_id: string;
  content: string | null;
  created_at: number;
  version: Seq;
  follows: Seq | null;
}

function toDraft(
  service: Service,
  { cid, parent_id, content, created_at, version, follows }: DraftRow,
): Whole<DraftRecord> {
  const message: MessageContent | undefined = content ? JSON.parse(content) : undefined;
  // The quote is looked up at each reading. If there is none any more, its id is dropped from the
  // message sent out too, while the stored content stays as it was.
  const quoted_message = quoteOf(service, cid, message?.quoted_message_id);
  if (message) message.quoted_message_id = quoted_message?.id;
  return {
    cid,
    parent_id: parent_id || undefined,
    message,
    quoted_message,
    created_at,
    version,
    follows: follows ?? undefined,
  };
}

/**
 * Values are given by position, so their order must be that of the table's columns. REPLACE
 * overwrites the person's earlier draft in the same place.
 */
function store(service: Service, draft: Omit<DraftRow, 'version'>) {
  const row = { ...draft, version: service.journal.next().seq };
  service.db.run(
    'REPLACE INTO drafts VALUES (@user_id, @cid, @parent_id, @content, @created_at, @version, @follows)',
    row,
  );
  service.journal.publish([row.user_id], { type: 'draft.updated', draft: toDraft(service, row) });
}

function requireRoomForDraft(service: Service, { cid, parent_id }: Required<Timeline>, userId: string) {
  requireRoomFor(service, userId);
  // The draft being saved is left out of the count, so the last one allowed can still be edited:
  // 199 others pass, 200 are refused. Emptied drafts do not count.
  const others = `SELECT count(*) FROM drafts
    WHERE user_id = ? AND content NOT NULL AND (cid, parent_id) != (?, ?)`;
  const [count = 0] = service.db.column<number>(others, userId, cid, parent_id);
  if (count >= MAX_DRAFTS) throw new Refused(429, 'You have too many unsent messages. Send or delete some.');
}

/**
 * Gives an emptied draft as well, as a record without a message; undefined means that none was
 * ever stored.
 */
export function findDraft(service: Service, { cid, parent_id = '' }: Timeline, userId: string) {
  const sql = 'SELECT * FROM drafts WHERE cid = ? AND parent_id = ? AND user_id = ?';
  const row = service.db.get<DraftRow>(sql, cid, parent_id, userId);
  return row && toDraft(service, row);
}

/**
 * Includes emptied drafts, which is how a returning client hears of them. Rows are converted one
 * at a time, as the caller asks for them.
 */
export function* draftsSince(service: Service, userId: string, since: Seq) {
  const sql = 'SELECT * FROM drafts WHERE user_id = ? AND version > ?';
  for (const row of service.db.each<DraftRow>(sql, userId, since)) yield toDraft(service, row);
}

/**
 * Content and time stay, but the new version makes clients take the quote as it now is. All rows
 * are read before the first is stored, since store writes to the table being searched.
 */
export function refreshDraftsQuoting(service: Service, cid: string, messageId: string) {
  const sql = "SELECT * FROM drafts WHERE cid = ? AND content ->> 'quoted_message_id' = ?";
  for (const row of service.db.all<DraftRow>(sql, cid, messageId)) store(service, row);
}

export const draftOperations = {
  saveDraft: alwaysWriting(
    inChannel.extend({
      parent_id: id.optional(),
      message: DRAFT_CONTENT.optional(),
      follows: z.int().min(0).optional(),
    }),
    (service, { cid, parent_id = '', message, follows = null }, { userId }) => {
      requireChannel(service, cid, userId);
      if (parent_id) requireThread(service, parent_id, userId, cid);
      // Emptying a draft skips this check, so somebody who has reached the limit can still get rid
      // of one.
      if (message) requireRoomForDraft(service, { cid, parent_id }, userId);
      const content = message ? JSON.stringify(message) : null;
      const created_at = service.clock.now();
      store(service, { user_id: userId, cid, parent_id, content, created_at, follows });
    },
  ),
};
