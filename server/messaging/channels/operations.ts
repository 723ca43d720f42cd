/*
 * Answers the client requests that list, open, change, leave and delete chats, and those that
 * signal typing or stop an AI answer. Handlers check membership and permission through records,
 * then hand changes to the store, which publishes what came of them. Reads give whole snapshots
 * stamped by the journal. Opening is the intricate path: ids for a set of people are derived from
 * the people themselves, so asking twice finds the same chat, and what was found beforehand is
 * looked up again inside the write that creates or reopens it.
 */
import { z } from 'zod';
import type { ChannelSnapshot, RequestOf, Seq } from '../../../clients/protocol';
import { Refused } from '../../core/errors';
import { hashOf } from '../../core/secrets';
import { findDraft } from '../drafts';
import { cursor, id, ids, inChannel, limit, messageLimit, newId, picture } from '../fields';
import { type Extent, newestPage, previewOf } from '../messages/pages';
import { alwaysWriting, reading, writing } from '../operation';
import { loadPageOf } from '../paging';
import { channelReads } from '../reads/records';
import type { Service } from '../service';
import { requireRoomFor } from '../storedBytes';
import { hasBlocked, isInCircle, publishRelations } from '../users/store';
import {
  blocked,
  type ChannelRow,
  cidOf,
  findChannel,
  isBlockedIn,
  memberIds,
  membershipIn,
  requireChannel,
  toChannel,
  toMembership,
} from './records';
import {
  addMembers,
  createChannel,
  deleteChannel,
  eraseDeletedChannels,
  publishChannel,
  publishMembership,
  removeMembers,
  reopen,
  returningTo,
} from './store';

/**
 * Marks ids derived from a set of people. A client's own id may match this pattern too, which is
 * why open compares such an id with the derived one.
 */
const DISTINCT_PREFIX = '!members-';
const MAX_STARTED_CHATS = 300;

const name = z.string().trim().max(200, 'That name is too long.').optional();
const withUsers = inChannel.extend({ user_ids: ids.min(1) });
const flag = z.boolean().optional();

/**
 * Sorting makes the order of the people irrelevant: ['b', 'a'] and ['a', 'b'] both hash 'a,b'.
 * Round 0 adds nothing to the text, while round 2 hashes 'a,b,2', so each round gives the same
 * people another id.
 */
const distinctId = (userIds: string[], round = 0) =>
  DISTINCT_PREFIX + hashOf([...userIds].sort().join() + (round ? `,${round}` : ''));

/** Of the chat of exactly these people, or of a new one. A group whose members have changed is theirs no longer. */
function findDistinctId(service: Service, userIds: string[]) {
  // Ends at the first round that is free or still fits. If the group of round 0 has since gained a
  // member, round 1 is tried; when no chat has that id, it is given for a new one.
  for (let round = 0; ; round++) {
    const id = distinctId(userIds, round);
    const channel = findChannel(service, cidOf(id));
    // A direct chat keeps its id even when one of the two has left, so that it can be reopened. A
    // free id counts as a match by comparing the people with themselves.
    const members = channel && !channel.pair ? memberIds(service, channel.cid) : userIds;
    // Equal length and inclusion prove equal sets only because open has removed duplicates from
    // userIds.
    if (members.length === userIds.length && members.every((each) => userIds.includes(each))) return id;
  }
}

/**
 * requireChannel comes first and refuses anybody who is not a member, so the membership row that
 * the next line reads does exist.
 */
function snapshot(service: Service, cid: string, userId: string, shown: Extent): ChannelSnapshot {
  return {
    channel: toChannel(service, requireChannel(service, cid, userId)),
    membership: toMembership(membershipIn(service, cid, userId)),
    reads: channelReads(service, cid, userId),
    draft: findDraft(service, { cid }, userId),
    page: newestPage(service, { cid }, userId, shown),
  };
}

/** Everybody's phone asks for each of its chats. */
function requireFewStarted({ db }: Service, userId: string) {
  // Deleted chats do not count, even while their messages are still being erased. With 299 started
  // another is allowed, with 300 it is refused.
  const sql = 'SELECT count(*) FROM channels WHERE created_by_id = ? AND NOT is_deleted';
  const [count = 0] = db.column<number>(sql, userId);
  if (count >= MAX_STARTED_CHATS)
    throw new Refused(429, 'You have started too many chats. Delete one that you no longer need.');
}

/** A group of just the two would get round a block, whichever way it comes about. */
function requireNoBlock(service: Service, members: string[], userId: string) {
  // People outside the circle are not counted: a group of three with one of them gone is a group
  // of two here. The list must be the one after the change.
  const present = members.filter((id) => isInCircle(service, id));
  if (present.length === 2 && present.some((other) => hasBlocked(service, other, userId))) throw blocked();
}

/** Creates or reopens the channel where the request asks for that, and gives its cid. */
async function open(service: Service, request: RequestOf<'watchChannel'>, userId: string) {
  // Duplicates must go before the people are counted or compared: ['a', 'b', 'b'] is a chat of
  // two. An empty list is refused below, as it lacks the caller.
  const userIds = request.member_ids && [...new Set(request.member_ids)];
  if (userIds && !userIds.includes(userId))
    throw new Refused(403, 'You can only start a chat that you are in.');
  // An id in the request takes precedence over the derived one.
  const id = request.id ?? (userIds && findDistinctId(service, userIds));
  if (!id) throw new Refused(400, 'Choose the people for this chat.');
  const cid = cidOf(id);
  const isDistinct = id.startsWith(DISTINCT_PREFIX);
  // Or someone could take the place of two other people's direct chat. Checked first, not to tell whether it exists.
  if (userIds && isDistinct && request.id && id !== distinctId(userIds))
    throw new Refused(400, 'A chat cannot have that id.');

  const known = findChannel(service, cid);
  const asksToReopen = Boolean(userIds || request.reopen);
  // A known chat needs a write only if somebody would return to it, an unknown one only if its
  // people are given. Otherwise the cid goes back as it is, and the caller's snapshot refuses a
  // chat that is not there.
  const changes = known ? asksToReopen && returningTo(service, known, userId).length > 0 : userIds;
  if (!changes) return cid;
  const tryToOpen = () => {
    // Looked up again, since another request may have created or deleted the chat before this
    // write got its turn.
    const channel = findChannel(service, cid);
    if (channel) reopen(service, channel, userId);
    if (channel || !userIds) return true;
    // The others get their turns until an earlier one is wholly erased.
    if (eraseDeletedChannels(service, cid)) return false;
    // Two people alone do not make a direct chat: under an id of the client's own choosing they
    // get a group, with a name and no pair.
    const isDirect = isDistinct && userIds.length === 2;
    requireRoomFor(service, userId);
    requireFewStarted(service, userId);
    requireNoBlock(service, userIds, userId);
    const name = isDirect ? undefined : request.name;
    createChannel(service, { cid, name, isDirect, creatorId: userId, userIds });
    return true;
  };
  // False means that a deleted chat of this cid still had something to erase, so each round is a
  // write of its own until the chat can be created.
  while (!(await service.db.write(tryToOpen, userId)));
  return cid;
}

/**
 * Membership is checked before the kind of chat, so an outsider gets the same refusal as for a
 * chat that does not exist.
 */
function requireGroup(service: Service, cid: string, userId: string) {
  const channel = requireChannel(service, cid, userId);
  if (channel.pair) throw new Refused(403, 'That can only be changed in a group.');
  return channel;
}

/** A group ends with its last member, so being left alone in it is as good as deleting it. */
function requireSomeoneStays(service: Service, channel: ChannelRow, userId: string, leaving: string[]) {
  // In a group of A, B and C started by A, B may remove C, but not A and C together. Members
  // outside the circle do not count as company. Somebody who only leaves passes, as the others are
  // not in the list.
  if (channel.created_by_id === userId) return;
  const others = memberIds(service, channel.cid).filter((id) => id !== userId && isInCircle(service, id));
  if (others.length > 0 && others.every((id) => leaving.includes(id)))
    throw new Refused(403, 'Only the person who started this group can remove everybody else.');
}

export const channelOperations = {
  queryChannels: reading(
    z.object({ limit, next: cursor, message_limit: messageLimit }),
    (service, request, { userId }) => {
      // Chats are ordered by their newest message in the channel itself. One without any falls
      // back on the position from its creation, so a new chat is listed as well.
      const own = service.db.all<{ cid: string; newest: Seq }>(
        `SELECT cid, coalesce(
           (SELECT max(position) FROM messages INDEXED BY messages_in_channel WHERE cid = c.cid AND in_channel = 1),
           c.position) AS newest
         FROM members m JOIN channels c USING (cid) WHERE m.user_id = ?`,
        userId,
      );
      const { items, next } = loadPageOf(
        own,
        ({ newest }) => newest,
        ({ cid }) => snapshot(service, cid, userId, previewOf(request)),
        request,
      );
      return service.journal.asOf({ channels: items, next });
    },
  ),

  watchChannel: reading(
    z.object({
      id: newId.optional(),
      member_ids: ids.optional(),
      name,
      reopen: flag,
      message_limit: messageLimit,
    }),
    async (service, request, { userId }) => {
      // Declared as reading, since most calls change nothing; open asks for a write itself when it
      // needs one. The snapshot must come after it, to show the chat as opened.
      const cid = await open(service, request, userId);
      return service.journal.asOf(snapshot(service, cid, userId, { limit: request.message_limit }));
    },
  ),

  updateChannel: writing(
    inChannel.extend({ name, image: picture.optional() }),
    (service, { cid, name, image }, { userId }) => {
      const old = requireGroup(service, cid, userId);
      // Only a new picture must be the caller's own. Sending the present one back along with a new
      // name works for every member, and '' removes it without this check.
      if (image && image !== old.image) service.files.requireOwnPicture(userId, image);
      // A field left out keeps its value, an empty one is stored as null: name undefined keepsthe
      // old name, name '' clears it.
      const values = [(name ?? old.name) || null, (image ?? old.image) || null];
      service.db.run('UPDATE channels SET name = ?, image = ? WHERE cid = ?', ...values, cid);
      if (image !== undefined) service.files.hold(`channel:${cid}`, [image]);
      publishChannel(service, cid);
    },
  ),

  addMembers: writing(withUsers, (service, { cid, user_ids }, { userId }) => {
    requireGroup(service, cid, userId);
    addMembers(service, cid, user_ids);
    // Runs on the list after adding, because it is the addition that may turn a group of one into
    // a group of two.
    requireNoBlock(service, memberIds(service, cid), userId);
  }),

  removeMembers: alwaysWriting(withUsers, (service, { cid, user_ids }, { userId }) => {
    // Leaving is possible in a direct chat too, while removing somebody else needs a group. The
    // list has at least one id, so this is not true of an empty one.
    const onlyLeaves = user_ids.every((id) => id === userId);
    const channel = (onlyLeaves ? requireChannel : requireGroup)(service, cid, userId);
    requireSomeoneStays(service, channel, userId, user_ids);
    removeMembers(service, channel, user_ids);
    // Removing one of three leaves two, who may have a block between them. Somebody who leaves is
    // spared the check, or a block among the rest could keep them in.
    if (!onlyLeaves) requireNoBlock(service, memberIds(service, cid), userId);
  }),

  deleteChannel: alwaysWriting(inChannel, (service, { cid }, { userId }) => {
    // The creator must also still be a member: after leaving, they get the refusal of an outsider.
    if (requireChannel(service, cid, userId).created_by_id !== userId) {
      throw new Refused(403, 'Only the person who started this chat can delete it.');
    }
    deleteChannel(service, cid);
  }),

  updateMembership: alwaysWriting(
    inChannel.extend({ pinned: flag, archived: flag, muted: flag }),
    (service, { cid, pinned, archived, muted }, { userId }) => {
      requireChannel(service, cid, userId);
      const old = membershipIn(service, cid, userId);
      // True keeps an earlier time, so pinning twice does not move the pin: with 500 stored, true
      // gives 500, undefined gives 500 and false gives null. With null stored, true gives the
      // present time.
      const since = (on: boolean | undefined, time: number | null) =>
        on === false ? null : (time ?? (on ? service.clock.now() : null));
      service.db.run(
        'UPDATE members SET pinned_at = ?, archived_at = ?, muted_at = ? WHERE cid = ? AND user_id = ?',
        ...[
          since(pinned, old.pinned_at),
          since(archived, old.archived_at),
          since(muted, old.muted_at),
          cid,
          userId,
        ],
      );
      publishMembership(service, cid, userId);
      if (muted !== undefined) publishRelations(service, userId);
    },
  ),

  sendTyping: reading(
    inChannel.extend({ type: z.enum(['typing.start', 'typing.stop']), parent_id: id.optional() }),
    (service, signal, { userId }) => {
      // A blocked person's typing is dropped without an error, and the answer is the same as ever,
      // so it does not tell them of the block.
      if (!isBlockedIn(service, requireChannel(service, signal.cid, userId), userId)) {
        const others = memberIds(service, signal.cid).filter((id) => id !== userId);
        service.hub.signal(others, {
          type: 'typing',
          signal: { ...signal, user_id: userId },
        });
      }
      return {};
    },
  ),

  stopAIResponse: reading(inChannel, (service, { cid }, { userId }) => {
    // Being a member is enough: whoever is in the chat may stop the answer, not just the person
    // who asked for it.
    requireChannel(service, cid, userId);
    service.aiAnswers.stop(cid);
    return {};
  }),
};
