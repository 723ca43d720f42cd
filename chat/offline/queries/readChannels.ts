/*
 * Reads channels and the people in them, and puts together the full entries that a channel list
 * needs. Each kind of record is selected for the whole list of cids, grouped by cid and then
 * attached to its channel row. The channel rows decide which entries exist and in what order; the
 * other groups only fill them.
 */
import type { ChannelEntry, OfflineStorage } from '../../../clients/chat';
import { mapStorableToChannel } from '../rows/channels';
import { mapStorableToMember, mapStorableToRead, type RowWithUser } from '../rows/people';
import { SqliteClient } from '../SqliteClient';
import { questionMarksFor } from '../sql/builders';
import { getDraftForChannels } from './drafts';
import { getChannelActiveLocations, getChannelMessages } from './readMessages';
import { groupRows, report, selectJoined, selectRows } from './run';

type Channels = { channelIds: string[] };

/** Those of the list in its order, or else all. */
export async function selectChannels({ channelIds }: Partial<Channels> = {}) {
  report('selectChannels', { channelIds });
  const rows = await selectRows('channels', { cid: channelIds });
  // The database returns rows in its own order, so they are sorted by place: for ['other',
  // 'unknown', 'x'] they get 0 and 2. Without a list every comparison is 0, and the stable sort
  // changes nothing.
  const places = new Map(channelIds?.map((cid, place) => [cid, place]));
  return rows.sort((a, b) => (places.get(a.cid) ?? 0) - (places.get(b.cid) ?? 0));
}

export async function getAllChannelIds() {
  report('getAllChannelIds');
  return (await selectChannels()).map(({ cid }) => cid);
}

export const channelExists: OfflineStorage['channelExists'] = async ({ cid }) => {
  report('channelExists', { cid });
  return (await SqliteClient.executeSql('SELECT 1 FROM channels WHERE cid = ? LIMIT 1', [cid])).length > 0;
};

export function selectMembersForChannels(cids: string[]) {
  report('selectMembersForChannels', { cids });
  // `a` is the alias that `selectJoined` gives to the table. The grouping in `getMembers` relies
  // on this order and keeps it.
  const rest = `WHERE a.cid in (${questionMarksFor(cids)}) ORDER BY a.createdAt DESC`;
  return selectJoined<RowWithUser<'members'>>({ table: 'members' }, rest, cids);
}

/** By cid, the one who joined last first. */
export async function getMembers({ channelIds }: Channels) {
  report('getMembers', { channelIds });
  return groupRows(await selectMembersForChannels(channelIds), ({ cid }) => cid, mapStorableToMember);
}

export function selectReadsForChannels(cids: string[]) {
  report('selectReadsForChannels', { cids });
  return selectJoined<RowWithUser<'reads'>>(
    { table: 'reads' },
    `WHERE a.cid in (${questionMarksFor(cids)})`,
    cids,
  );
}

export async function getReads({ channelIds }: Channels) {
  report('getReads', { channelIds });
  return groupRows(await selectReadsForChannels(channelIds), ({ cid }) => cid, mapStorableToRead);
}

/** In the order of the list, without those that are not stored. Each kind of record takes one statement for all. */
export async function getChannels(
  input: Channels & { messageLimit?: number; userId: string },
): Promise<ChannelEntry[]> {
  report('getChannels', input);
  const { channelIds, userId } = input;
  // The reads do not depend on each other, so they run side by side.
  const [rows, drafts, members, reads, messages, locations] = await Promise.all([
    selectChannels({ channelIds }),
    getDraftForChannels({ channelIds, userId }),
    getMembers({ channelIds }),
    getReads({ channelIds }),
    getChannelMessages(input),
    getChannelActiveLocations({ channelIds }),
  ]);
  // Records whose channel row is gone are dropped here. A cid without a group gives an empty list,
  // but `draft` and `membership` stay undefined, which means that there is none.
  return rows.map((row) => ({
    ...mapStorableToChannel(row),
    active_live_locations: locations[row.cid] ?? [],
    draft: drafts[row.cid],
    members: members[row.cid] ?? [],
    membership: members[row.cid]?.find(({ user_id }) => user_id === userId),
    messages: messages[row.cid] ?? [],
    pinned_messages: [],
    read: reads[row.cid] ?? [],
    threads: [],
  }));
}
