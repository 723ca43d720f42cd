import { z } from 'zod';
import {
  foldText,
  type MessageSearch,
  matcherOf,
  type PeopleSearch,
  type Seq,
  type UserRecord,
} from '../../../clients/protocol';
import { memberIds, membershipsOf, requireChannel } from '../channels/records';
import { cursor, id, ids, inChannel, limit } from '../fields';
import { type MessageRow, toMessage } from '../messages/records';
import { reading } from '../operation';
import type { Service } from '../service';
import { activeUsers, usersSince } from '../users/store';

const PEOPLE = {
  name: z.string().optional(),
  descending: z.boolean().optional(),
  limit,
  offset: z.int().min(0).optional(),
};

const MESSAGES = z.object({
  cids: ids.optional(),
  member_ids: ids.optional(),
  text: z.string().optional(),
  type: id.optional(),
  pinned: z.boolean().optional(),
  attachment_types: ids.optional(),
  oldest_first: z.boolean().optional(),
  limit,
  next: cursor,
});

const byName = new Intl.Collator('en').compare;

function pageOfPeople(people: UserRecord[], { name, descending, limit, offset = 0 }: PeopleSearch) {
  const matches = matcherOf(name);
  const users = people
    .filter((user) => matches(foldText(user.name)))
    .sort((a, b) => (descending ? -1 : 1) * (byName(a.name, b.name) || byName(a.id, b.id)));
  return { users: users.slice(offset, offset + limit) };
}

function chatsToSearch(service: Service, { cids, member_ids }: MessageSearch, userId: string) {
  const chats = cids?.map((cid) => requireChannel(service, cid, userId)) ?? membershipsOf(service, userId);
  return [...new Set(chats.map(({ cid }) => cid))].filter(
    (cid) => !member_ids || memberIds(service, cid).some((member) => member_ids.includes(member)),
  );
}

/** Nothing for a message that the person has deleted for themselves, or that only waits for the next sweep. */
const readIfShown = ({ db, clockWatch }: Service, position: Seq, userId: string) =>
  db.get<MessageRow>(
    `SELECT * FROM messages m WHERE position = ? AND deleted_at IS NULL AND expires_at > ?
       AND NOT EXISTS (SELECT 1 FROM deleted_for_me WHERE message_id = m.id AND user_id = ?)`,
    position,
    clockWatch.agesUpTo(),
    userId,
  );

/** One more than asked for tells whether there are more. */
function firstFoundIn(service: Service, cid: string, search: MessageSearch, userId: string) {
  const rows: MessageRow[] = [];
  for (const position of service.index.find(cid, search)) {
    const row = readIfShown(service, position, userId);
    if (row && rows.push(row) > search.limit) break;
  }
  return rows;
}

function searchMessages(service: Service, search: MessageSearch, userId: string) {
  const { type = 'regular', oldest_first, limit } = search;
  const cids = chatsToSearch(service, search, userId);
  // Deleted messages are never found, and no other type is stored.
  if (type !== 'regular') return { messages: [] };

  const sign = oldest_first ? 1 : -1;
  const rows = cids
    .flatMap((cid) => firstFoundIn(service, cid, search, userId))
    .sort((a, b) => sign * (a.position - b.position));
  return {
    messages: rows.slice(0, limit).map((row) => toMessage(service, row, userId)),
    next: rows.length > limit ? String(rows[limit - 1]?.position) : undefined,
  };
}

export const searchOperations = {
  queryUsers: reading(z.object({ ...PEOPLE, except_id: id.optional() }), (service, search) =>
    pageOfPeople(
      activeUsers(service).filter((user) => user.id !== search.except_id),
      search,
    ),
  ),

  queryMembers: reading(inChannel.extend(PEOPLE), (service, search, { userId }) => {
    const members = memberIds(service, requireChannel(service, search.cid, userId).cid);
    return pageOfPeople(
      usersSince(service, 0).filter((user) => members.includes(user.id)),
      search,
    );
  }),

  searchMessages: reading(MESSAGES, (service, search, { userId }) => searchMessages(service, search, userId)),
};
