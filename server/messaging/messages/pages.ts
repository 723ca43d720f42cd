import type { MessagePage, Seq } from '../../../clients/protocol';
import { ANSWER_LENGTH, firstOf, Room } from '../paging';
import type { Service } from '../service';
import { IS_HIDDEN, type MessageRow, messagesOf, type Timeline, toMessageFor } from './records';

/** How many of the newest messages are wanted at most. */
export interface Extent {
  limit: number;
  room?: Room;
}

/** For a list of chats or threads: full messages in one leave room for the others. */
export const previewOf = ({ message_limit }: { message_limit: number }): Extent => ({
  limit: message_limit,
  room: new Room(ANSWER_LENGTH / 8),
});

interface Reach {
  position: Seq;
  older: number;
  newer: number;
  room?: Room;
}

/** Up to `older` messages before a position, and up to `newer` from it on, as far as there is room. */
export function pageAt(
  service: Service,
  timeline: Timeline,
  userId: string,
  { position, older, newer, room }: Reach,
): MessagePage {
  const read = (side: string, limit: number) =>
    firstOf(
      // One more than asked for tells whether there are more.
      service.db.each<MessageRow>(
        `SELECT *, ${IS_HIDDEN} FROM ${messagesOf(timeline)} AND ${side} LIMIT @count`,
        {
          ...timeline,
          position,
          userId,
          count: limit + 1,
        },
      ),
      (row) => toMessageFor(service, row, userId),
      { limit, room },
    );
  const before = read('position < @position ORDER BY position DESC', older);
  const after = read('position >= @position ORDER BY position', newer);
  return {
    messages: [...before.items.reverse(), ...after.items],
    has_older: before.hasMore,
    has_newer: after.hasMore,
  };
}

export const newestPage = (service: Service, timeline: Timeline, userId: string, { limit, room }: Extent) =>
  pageAt(service, timeline, userId, { position: Number.MAX_SAFE_INTEGER, older: limit, newer: 0, room });

export function pageAround(
  service: Service,
  timeline: Timeline,
  userId: string,
  position: Seq,
  limit: number,
) {
  const older = Math.floor(limit / 2);
  return pageAt(service, timeline, userId, { position, older, newer: limit - older });
}

/** The message that has this many newer ones after it. */
export const nthNewest = ({ db }: Service, timeline: Timeline, skip: number) =>
  db.get<MessageRow>(`SELECT * FROM ${messagesOf(timeline)} ORDER BY position DESC LIMIT 1 OFFSET @skip`, {
    ...timeline,
    skip,
  });
