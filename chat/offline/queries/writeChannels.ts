/*
 * Turns channels, members and read states into upsert and delete statements and runs them unless
 * `execute` is false. Storing a whole entry calls the smaller writers without executing, gathers
 * their statements in order and runs them as one batch. The deletes refuse to run when part of
 * their key is absent.
 */
import type { ChannelEntry, OfflineStorage } from '../../../clients/chat';
import { mapChannelDataToStorable } from '../rows/channels';
import { mapMemberToStorable, mapReadToStorable } from '../rows/people';
import { createDeleteQuery, createUpsertQuery } from '../sql/builders';
import { upsertDraft } from './drafts';
import { lacksKey, report, runBatch, runSingle } from './run';
import { upsertMessages, userUpserts } from './writeMessages';

export const upsertChannelData: OfflineStorage['upsertChannelData'] = async ({ channel, execute }) => {
  report('upsertChannelData', { channel });
  return runBatch([createUpsertQuery('channels', mapChannelDataToStorable(channel))], execute);
};

export const upsertMembers: OfflineStorage['upsertMembers'] = async ({ cid, execute, members = [] }) => {
  report('upsertMembers', { cid, members });
  // The user's row comes before the member that refers to it.
  const queries = members.flatMap((member) => [
    ...userUpserts(member.user),
    createUpsertQuery('members', mapMemberToStorable({ cid, member })),
  ]);
  return runBatch(queries, execute);
};

export const upsertReads: OfflineStorage['upsertReads'] = async ({ cid, execute, reads = [] }) => {
  report('upsertReads', { cid, reads });
  const queries = [
    ...reads.flatMap(({ user }) => userUpserts(user)),
    ...reads.map((read) => createUpsertQuery('reads', mapReadToStorable({ cid, read }))),
  ];
  return runBatch(queries, execute);
};

/** A long list of members may come without the own one. */
function membersWithOwn({ members = [], membership }: Partial<ChannelEntry>) {
  // The nested user comes first, as a membership may carry its id only there.
  const user_id = membership?.user?.id ?? membership?.user_id;
  const isListed = members.some(({ user }) => user?.id === user_id);
  // With ben listed and ann as membership the result is both, ann with her `user_id` filled in. If
  // she is already listed, the list is left as it is.
  return membership && !isListed ? [...members, { ...membership, user_id }] : members;
}

export const upsertChannels: OfflineStorage['upsertChannels'] = async (input) => {
  const { channels, execute, isLatestMessagesSet } = input;
  report('upsertChannels', { channels, isLatestMessagesSet });
  const lists = channels.flatMap((entry) => {
    const { channel, draft, messages, read } = entry;
    // An entry without a channel has no cid to store anything under.
    if (!channel) return [];
    const { cid } = channel;
    // The channel's own row leads, and `Promise.all` keeps this order whichever list is ready
    // first.
    return [
      upsertChannelData({ channel, execute: false }),
      ...(draft ? [upsertDraft({ draft, execute: false })] : []),
      upsertMembers({ cid, execute: false, members: membersWithOwn(entry) }),
      ...(read ? [upsertReads({ cid, execute: false, reads: read })] : []),
      ...(isLatestMessagesSet ? [upsertMessages({ execute: false, messages })] : []),
    ];
  });
  return runBatch((await Promise.all(lists)).flat(), execute);
};

export const deleteChannel: OfflineStorage['deleteChannel'] = async ({ cid, execute }) => {
  report('deleteChannel', { cid });
  // Without a cid the statement would have no condition and empty the table.
  return lacksKey(cid) ? [] : runSingle(createDeleteQuery('channels', { cid }), execute);
};

export const deleteMember: OfflineStorage['deleteMember'] = async ({ cid, execute, member }) => {
  report('deleteMember', { cid, member });
  const { user_id: userId } = member;
  // Both parts are needed: with the cid alone, every member of the channel would be deleted.
  return lacksKey(cid, userId) ? [] : runSingle(createDeleteQuery('members', { cid, userId }), execute);
};
