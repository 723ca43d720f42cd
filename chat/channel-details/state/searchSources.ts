/*
 * Creates the search sources behind the lists of users, members and messages. Each factory builds
 * a source with the shared options, sets its filters or sort and activates it before handing it
 * out, so a caller gets one that is ready for a query.
 */
import {
  ChannelMemberSearchSource,
  type ChatChannel,
  type DravelChat,
  type FilterBuilderOptions,
  type MessageSearchFilters,
  MessageSearchSource,
  type SearchSort,
  UserSearchSource,
} from '../../../clients/chat';

const OPTIONS = { allowEmptySearchString: true, pageSize: 25, resetOnNewSearchQuery: false };
const NEWEST_FIRST: SearchSort = [{ direction: -1, field: 'created_at' }];

const BY_NAME: FilterBuilderOptions = {
  initialFilterConfig: {
    $or: {
      enabled: true,
      // Without a query the filter is empty, so everyone is listed; with "be" it becomes `{ name:
      // { $autocomplete: 'be' } }`.
      generate: ({ searchQuery }) => (searchQuery ? { name: { $autocomplete: searchQuery } } : {}),
    },
  },
};

/**
 * The generic keeps the concrete type, so callers get back the kind of source they passed in.
 */
function fromAToZ<Source extends ChannelMemberSearchSource | UserSearchSource>(source: Source) {
  source.sort = [{ direction: 1, field: 'name' }];
  source.activate();
  return source;
}

export const searchUsers = (client: DravelChat) => fromAToZ(new UserSearchSource(client, OPTIONS, BY_NAME));

export const searchMembers = (channel: ChatChannel) =>
  fromAToZ(new ChannelMemberSearchSource(channel, OPTIONS, BY_NAME));

// A key without a value takes back a default of the source.
const searchMessages =
  (filters: MessageSearchFilters, sort: SearchSort = []) =>
  (channel: ChatChannel) => {
    const source = new MessageSearchSource(channel.getClient(), OPTIONS);
    // The cid ties the search to this one channel.
    source.messageSearchChannelFilters = { cid: channel.cid, members: undefined };
    source.messageSearchFilters = filters;
    source.messageSearchSort = sort;
    source.activate();
    return source;
  };

export const searchFiles = searchMessages(
  { $or: [{ 'attachments.type': 'file' }, { 'attachments.type': 'audio' }] },
  NEWEST_FIRST,
);

export const searchMedia = searchMessages(
  { 'attachments.type': { $in: ['image', 'video'] }, type: undefined },
  NEWEST_FIRST,
);

/**
 * Takes the default sort, an empty list, so no order is asked for.
 */
export const searchPinned = searchMessages({ pinned: true, type: undefined });
