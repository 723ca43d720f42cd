/*
 * Remembers which channels a query returned, so that the same query can be answered offline.
 * Writing and reading turn the query into the same text key; the row under it holds the channel
 * ids and, if there was one, the predefined filter. Reading then loads the channels by those ids.
 */
import type { ChannelQuery, OfflineStorage, PredefinedFilter } from '../../../clients/chat';
import { fromJson, toJson } from '../rows/values';
import { createUpsertQuery } from '../sql/builders';
import { getChannels } from './readChannels';
import { report, runSingle, selectRows } from './run';

/**
 * An absent value becomes empty text but an empty object becomes "{}", so the two lead to
 * different keys.
 */
const textOf = (value?: object) => (value ? JSON.stringify(value) : '');

/** The key under which a query's channels are stored. */
export function convertFilterSortToQuery({ filters, options = {}, sort }: ChannelQuery): string {
  const { filter_values, predefined_filter, sort_values } = options;
  // With a predefined filter the plain filters do not enter the key. Other options, such as
  // message_limit, never do, so queries that differ only there share a row.
  const which = predefined_filter
    ? `predefined-${textOf({ predefined_filter, filter_values, sort_values })}`
    : textOf(filters);
  // The order of properties counts: {a: 1, b: 2} and {b: 2, a: 1} give different keys. The outer
  // stringify adds quotes and escapes, and since stored ids have that form, changing it would
  // orphan existing rows.
  return JSON.stringify(`${which}-${textOf(sort)}`);
}

/** The channels are worth having without it, so a faulty one counts as none. */
function readPredefinedFilter(text: string | null): PredefinedFilter | undefined {
  try {
    const parsed = fromJson(text, {});
    const { filter, name, sort = [] } = parsed;
    // Name and filter are required, while an absent sort passes as an empty list. The value is
    // returned as stored, without that default.
    return typeof name === 'string' && filter && typeof filter === 'object' && Array.isArray(sort)
      ? parsed
      : undefined;
  } catch {
    return undefined;
  }
}

export async function selectChannelQueryForFilterSort(query: ChannelQuery) {
  report('selectChannelQueryForFilterSort', query);
  const [row] = await selectRows('channelQueries', { id: convertFilterSortToQuery(query) });
  if (!row?.cids) return null;
  const cids: string[] = JSON.parse(row.cids);
  return { cids, predefinedFilter: readPredefinedFilter(row.predefinedFilter) };
}

/** Null for a query that was never stored. */
export async function getChannelsForFilterSort({ userId, ...query }: ChannelQuery & { userId: string }) {
  report('getChannelsForFilterSort', { ...query, userId });
  const { filters, options, sort } = query;
  if (!filters && !sort && !options?.predefined_filter) {
    console.warn(
      'Please provide the query (filters/sort/options.predefined_filter) to fetch channels from the DB.',
    );
    return null;
  }
  const stored = await selectChannelQueryForFilterSort(query);
  if (!stored) return null;
  const { cids: channelIds, predefinedFilter } = stored;
  // A stored query without channels gives an empty list, which callers can tell from the null of
  // an unknown query.
  const channels =
    channelIds.length > 0
      ? await getChannels({ channelIds, messageLimit: options?.message_limit, userId })
      : [];
  return { channels, predefinedFilter };
}

/**
 * The key is built from the input by the function that reading uses, so both sides must pass the
 * same filters, sort and options.
 */
export const upsertCidsForQuery: OfflineStorage['upsertCidsForQuery'] = async ({ execute, ...input }) => {
  report('upsertCidsForQuery', input);
  const { cids, predefinedFilter } = input;
  const row = {
    cids: toJson(cids),
    id: convertFilterSortToQuery(input),
    predefinedFilter: predefinedFilter ? toJson(predefinedFilter) : null,
  };
  return runSingle(createUpsertQuery('channelQueries', row), execute);
};
