/*
 * Serves threads, each a parent message with its replies, as one reader sees them. A thread's
 * timeline is the pair of channel and parent id, and a read record on it marks a follower.
 * joinThread opens these records, queryThreads finds threads through them, and snapshot gathers
 * what both queries return.
 */
import { z } from 'zod';
import type { Seq, ThreadSnapshot } from '../../clients/protocol';
import { memberIds } from './channels/records';
import { findDraft } from './drafts';
import { cursor, id, limit, messageLimit } from './fields';
import { type Extent, newestPage, previewOf } from './messages/pages';
import { type MessageRow, requireMessage, requireThread, toMessageFor } from './messages/records';
import { reading } from './operation';
import { loadPageOf } from './paging';
import { findRead, toRead } from './reads/records';
import { openRead, publishRead } from './reads/store';
import type { Service } from './service';

/** Before a reply is stored: its author and the parent's follow the thread from now on. */
export function joinThread(service: Service, parent: MessageRow, userId: string) {
  const timeline = { cid: parent.cid, parent_id: parent.id };
  // Walks the present members, so a parent's author who has left gets no record. An existing one
  // is kept, and somebody answering their own message gets one, not two.
  for (const follower of memberIds(service, parent.cid)) {
    if ((follower === userId || follower === parent.user_id) && !findRead(service, timeline, follower)) {
      publishRead(service, openRead(service, timeline, follower));
    }
  }
}

function snapshot(service: Service, parent: MessageRow, userId: string, shown: Extent): ThreadSnapshot {
  const timeline = { cid: parent.cid, parent_id: parent.id };
  const read = findRead(service, timeline, userId);
  return {
    parent: toMessageFor(service, parent, userId),
    read: read && toRead(service, read, userId),
    draft: findDraft(service, timeline, userId),
    page: newestPage(service, timeline, userId, shown),
  };
}

export const threadOperations = {
  queryThreads: reading(
    z.object({ limit, next: cursor, message_limit: messageLimit }),
    (service, request, { userId }) => {
      // Starting from members leaves out channels the user has left. A parent without replies has
      // a null newest and drops out. Following alone is not enough: the user must have written the
      // parent or a reply.
      const parents = service.db.all<{ id: string; newest: Seq }>(
        `SELECT p.id, (SELECT max(position) FROM messages WHERE parent_id = p.id) AS newest
         FROM members b CROSS JOIN reads r USING (cid, user_id) CROSS JOIN messages p ON p.id = r.parent_id
         WHERE b.user_id = @userId AND newest NOT NULL AND (p.user_id = @userId
           OR EXISTS (SELECT 1 FROM messages WHERE parent_id = p.id AND user_id = @userId))`,
        { userId },
      );
      // Pages go by the newest reply, not by the parent: a parent at position 10 with replies at
      // 12 and 40 counts as 40.
      const { items, next } = loadPageOf(
        parents,
        ({ newest }) => newest,
        ({ id }) => snapshot(service, requireMessage(service, id, userId), userId, previewOf(request)),
        request,
      );
      return service.journal.asOf({ threads: items, next });
    },
  ),

  getThread: reading(
    z.object({ parent_id: id, message_limit: messageLimit }),
    (service, request, { userId }) => {
      const parent = requireThread(service, request.parent_id, userId);
      return service.journal.asOf(snapshot(service, parent, userId, { limit: request.message_limit }));
    },
  ),
};
