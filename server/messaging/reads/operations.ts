/*
 * Changes how far a person has read or received, by chat or thread. Marking read or unread opens
 * the person's row, computes its successor with readUpTo and hands that to publishRead, which
 * stores it and tells the members. Countdowns start after that, because they look at the stored
 * positions to find who still has something to read. A delivery report touches nothing but the
 * delivered time.
 */
import { z } from 'zod';
import { Refused } from '../../core/errors';
import { requireChannel } from '../channels/records';
import { id, inChannel } from '../fields';
import { nthNewest } from '../messages/pages';
import {
  findMessageIn,
  type MessageRow,
  messageGone,
  messagesOf,
  requireThread,
  type Timeline,
} from '../messages/records';
import { alwaysWriting } from '../operation';
import type { Service } from '../service';
import { startCountdownsBetween } from './countdown';
import { countUnread, findRead, type ReadRow } from './records';
import { openRead, publishRead } from './store';

const MARK_UNREAD_REACH = 100;

const onMessageInChannel = inChannel.extend({ message_id: id });

/**
 * Builds the new row without storing it. Without `last` the position is 0, so everything of others
 * is unread again. The delivered time does not go back: 500 stays 500 when `last` was created at
 * 300.
 */
function readUpTo(service: Service, timeline: Timeline, old: ReadRow, last?: MessageRow): ReadRow {
  const position = last?.position ?? 0;
  return {
    ...old,
    position,
    last_read: last?.created_at ?? 0,
    last_read_message_id: last?.id ?? null,
    last_delivered_at: Math.max(old.last_delivered_at ?? 0, last?.created_at ?? 0) || null,
    first_unread_message_id: null,
    unread: countUnread(service, timeline, old.user_id, position),
  };
}

export const readOperations = {
  markRead: alwaysWriting(
    inChannel.extend({ parent_id: id.optional(), message_id: id.optional() }),
    (service, { message_id, ...timeline }, { userId }) => {
      requireChannel(service, timeline.cid, userId);
      if (timeline.parent_id) requireThread(service, timeline.parent_id, userId, timeline.cid);
      // Inserts a row where there is none, which publishRead needs, since it only updates.
      const old = openRead(service, timeline, userId);
      const last = message_id
        ? findMessageIn(service, timeline.cid, message_id)
        : nthNewest(service, timeline, 0);
      // The position moves forward only here, so a late report for an older message takes nothing
      // back.
      if (last && last.position > old.position) {
        publishRead(service, readUpTo(service, timeline, old, last));
        // A mark left by markUnread goes even if there is nothing newer to read, once no unread
        // message remains.
        startCountdownsBetween(service, timeline, old.position, last.position);
      } else if (old.first_unread_message_id && old.unread === 0) {
        publishRead(service, { ...old, first_unread_message_id: null });
      }
    },
  ),

  markUnread: alwaysWriting(onMessageInChannel, (service, { cid, message_id }, { userId }) => {
    requireChannel(service, cid, userId);
    const first = findMessageIn(service, cid, message_id);
    if (!first) throw messageGone();
    const timeline = { cid, parent_id: first.in_channel ? undefined : (first.parent_id ?? undefined) };
    // Index 0 is the newest, so index 100 is the first message out of reach. A shorter timeline
    // has none there, and 0 lets every message pass.
    if (first.position <= (nthNewest(service, timeline, MARK_UNREAD_REACH)?.position ?? 0)) {
      throw new Refused(400, `Only the newest ${MARK_UNREAD_REACH} messages can be marked unread.`);
    }
    const before = service.db.get<MessageRow>(
      `SELECT * FROM ${messagesOf(timeline)} AND position < @position ORDER BY position DESC LIMIT 1`,
      { ...timeline, position: first.position },
    );
    const old = openRead(service, timeline, userId);
    const row = readUpTo(service, timeline, old, before);
    // The mark is set after readUpTo, which clears it.
    publishRead(service, { ...row, first_unread_message_id: first.id });
    // Marking can also move forward: from position 3, marking 8 as unread reads 4 to 7. When it
    // moves back, the range is empty.
    startCountdownsBetween(service, timeline, old.position, row.position);
  }),

  // One report covers many chats, so one that was left or emptied meanwhile is passed over.
  markDelivered: alwaysWriting(
    z.object({ latest: z.array(onMessageInChannel).max(300) }),
    (service, { latest }, { userId }) => {
      for (const { cid, message_id } of latest) {
        const old = findRead(service, { cid }, userId);
        const message = old && findMessageIn(service, cid, message_id);
        if (message && message.created_at > (old.last_delivered_at ?? 0)) {
          publishRead(service, { ...old, last_delivered_at: message.created_at });
        }
      }
    },
  ),
};
