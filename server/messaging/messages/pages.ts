import type { MessagePage, Seq } from '../../../clients/protocol';
import type { Service } from '../service';
import { type MessageRow, messagesOf, type Timeline, toMessageFor } from './records';

/** Up to `older` messages before a position, and up to `newer` from it on. */
export function pageAt(
  service: Service,
  timeline: Timeline,
  userId: string,
  { position, older, newer }: { position: Seq; older: number; newer: number },
): MessagePage {
  // One more than asked for tells whether there are more.
  const read = (side: string, count: number) =>
    service.db.all<MessageRow>(`SELECT * FROM ${messagesOf(timeline)} AND ${side} LIMIT @count`, {
      ...timeline,
      position,
      count: count + 1,
    });
  const before = read('position < @position ORDER BY position DESC', older);
  const after = read('position >= @position ORDER BY position', newer);
  const rows = [...before.slice(0, older).reverse(), ...after.slice(0, newer)];
  return {
    messages: rows.map((row) => toMessageFor(service, row, userId)),
    has_older: before.length > older,
    has_newer: after.length > newer,
  };
}

export const newestPage = (service: Service, timeline: Timeline, userId: string, limit: number) =>
  pageAt(service, timeline, userId, { position: Number.MAX_SAFE_INTEGER, older: limit, newer: 0 });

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
