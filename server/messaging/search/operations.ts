/*
 * Answers searches for people, for members of a chat and for messages. People are filtered and
 * sorted in memory and then cut into a page. For messages, the chats the asker may see are chosen
 * first; the index then proposes positions from memory, and the database drops those the asker
 * must not be shown. The index knows nothing of rights, so no position may leave here without
 * passing both steps.
 */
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
import { firstOf } from '../paging';
import type { Service } from '../service';
import { activeUsers, usersSince } from '../users/store';
import { testOf } from './MessageIndex';

const STRIDE_MS = 5;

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

/**
 * Equal names are ordered by id. Without that, two people of the same name could change places
 * between requests, and one be missed when paging by `offset`. The filter makes a new array, so
 * sorting leaves the caller's untouched.
 */
function pageOfPeople(people: UserRecord[], { name, descending, limit, offset = 0 }: PeopleSearch) {
  const matches = matcherOf(name);
  const users = people
    .filter((user) => matches(foldText(user.name)))
    .sort((a, b) => (descending ? -1 : 1) * (byName(a.name, b.name) || byName(a.id, b.id)));
  return { users: users.slice(offset, offset + limit) };
}

/**
 * Chats named in `cids` must each pass `requireChannel`; without `cids` the asker's own
 * memberships count. A chat named twice is searched once, and one shared member out of
 * `member_ids` is enough to keep a chat.
 */
function chatsToSearch(service: Service, { cids, member_ids }: MessageSearch, userId: string) {
  const chats = cids?.map((cid) => requireChannel(service, cid, userId)) ?? membershipsOf(service, userId);
  return [...new Set(chats.map(({ cid }) => cid))].filter(
    (cid) => !member_ids || memberIds(service, cid).some((member) => member_ids.includes(member)),
  );
}

/** Without what the person has deleted for themselves, and what only waits for the next sweep. */
const SHOWN = `FROM messages m WHERE position IN (SELECT value FROM json_each(@positions))
  AND deleted_at IS NULL AND expires_at > @now
  AND NOT EXISTS (SELECT 1 FROM deleted_for_me WHERE message_id = m.id AND user_id = @userId)`;

const shownValues = ({ clock }: Service, positions: Seq[], userId: string) => ({
  positions: JSON.stringify(positions),
  now: clock.agesUpTo(),
  userId,
});

/** Looks through the chats one after the other. Between two strides everybody else gets their turn. */
async function findIn(service: Service, cids: string[], search: MessageSearch, userId: string) {
  const meets = testOf(search);
  const found: Seq[] = [];
  let endsAt = performance.now() + STRIDE_MS;
  for (const cid of cids) {
    // One more than asked for tells whether there are more.
    let [left, next] = [search.limit + 1, search.next];
    // Only shown messages count towards `left`. With a limit of 25, 26 are sought; if 3 of the 26
    // found are hidden, the loop goes on from `next` for 3 more. A missing `next` means that the
    // chat is exhausted.
    do {
      const stretch = service.index.find(cid, meets, { ...search, next, limit: left }, endsAt);
      const values = shownValues(service, stretch.positions, userId);
      const shown = service.db.column<Seq>(`SELECT position ${SHOWN}`, values);
      found.push(...shown);
      left -= shown.length;
      next = stretch.next;
      if (performance.now() > endsAt) {
        await service.shares.takeTurn(userId);
        endsAt = performance.now() + STRIDE_MS;
      }
    } while (next && left > 0);
  }
  return found;
}

async function searchMessages(service: Service, search: MessageSearch, userId: string) {
  const { type = 'regular', oldest_first, limit } = search;
  const cids = chatsToSearch(service, search, userId);
  // Deleted messages are never found, and no other type is stored.
  if (type !== 'regular') return { messages: [] };

  const sign = oldest_first ? 1 : -1;
  // The positions come chat by chat, each with up to one more than the limit, so only sorting them
  // together shows which belong on the page.
  const positions = (await findIn(service, cids, search, userId)).sort((a, b) => sign * (a - b));
  // The conditions are applied a second time because a message may have been deleted while others
  // had their turn.
  const rows = service.db.each<MessageRow>(
    `SELECT * ${SHOWN} ORDER BY position ${oldest_first ? 'ASC' : 'DESC'}`,
    shownValues(service, positions.slice(0, limit + 1), userId),
  );
  const { items, hasMore } = firstOf(rows, (row) => toMessage(service, row, userId), { limit });
  return { messages: items, next: hasMore ? String(items.at(-1)?.position) : undefined };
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
