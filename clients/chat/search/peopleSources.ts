/*
 * Searches people by name, one page at a time, on top of the service search. The shared abstract
 * class makes the name from the query or the filter entries, fetches by offset, hands the users to
 * the client and turns them into items. Its subclasses choose the request and the shape of an
 * item: the users themselves, or the members of one channel. Events that carry a user renew the
 * matching item, and an update of the channel drops whoever is no longer a member.
 */
import type { PeopleSearch, UserRecord } from '../../protocol';
import type { ChatChannel } from '../channels/ChatChannel';
import type { DravelChat } from '../DravelChat';
import type { ChatEvent } from '../events';
import type { ChatUser, Member } from '../records';
import { directionOf, refuseOthers, type SearchSort } from './filters';
import { type Revision, type SearchSourceOptions, ServiceSearchSource } from './ServiceSearchSource';

export interface PeopleFilter {
  name?: { $autocomplete: string };
}

export interface FilterBuilderOptions {
  /** The enabled entries together make the filter of a query. Without them the query is looked for in the names. */
  initialFilterConfig?: Record<
    string,
    { enabled: boolean; generate(context: { searchQuery: string }): PeopleFilter }
  >;
}

abstract class PeopleSearchSource<Item> extends ServiceSearchSource<Item> {
  /** By `name`; from A to Z unless given. */
  sort: SearchSort = [];

  constructor(
    client: DravelChat,
    options?: SearchSourceOptions,
    private readonly filters: FilterBuilderOptions = {},
  ) {
    super(client, options);
  }

  protected abstract request(search: PeopleSearch): Promise<{ users: UserRecord[] }>;
  protected abstract toItem(user: ChatUser): Item;

  protected async fetchPage(query: string, next?: string) {
    // The cursor is an offset written as text. With a page size of 25 the first request asks for
    // 26 from 0; if 26 come, 25 are shown and the next cursor is "25".
    const offset = Number(next ?? 0);
    const { users } = await this.request({
      name: this.nameFor(query),
      descending: directionOf(this.sort, 'name') === -1,
      // One more tells whether there are more.
      limit: this.pageSize + 1,
      offset,
    });
    // This has to come before the items are built, since they are looked up in the client by id.
    this.client.sync.applyUsers(users);
    return {
      items: users.slice(0, this.pageSize).map(({ id }) => this.toItem(this.client.users.get(id))),
      next: users.length > this.pageSize ? String(offset + this.pageSize) : undefined,
    };
  }

  protected revisionBy(event: ChatEvent): Revision<Item> | undefined {
    if (!('user' in event)) return undefined;
    return (item) => (this.idOf(item) === event.user.id ? this.toItem(event.user) : item);
  }

  private nameFor(searchQuery: string) {
    const { initialFilterConfig } = this.filters;
    if (!initialFilterConfig) return searchQuery;
    const entries = Object.values(initialFilterConfig).filter(({ enabled }) => enabled);
    // Enabled entries that give "an" and "na" ask for "an na". An entry without a name adds
    // nothing, and one with any other condition throws, which ends up in `lastQueryError`.
    const words = entries.flatMap((entry) => {
      const { name, ...others } = entry.generate({ searchQuery });
      refuseOthers(others);
      return name?.$autocomplete ?? [];
    });
    return words.join(' ');
  }
}

/** The people of the circle. */
export class UserSearchSource extends PeopleSearchSource<ChatUser> {
  protected request(search: PeopleSearch) {
    return this.client.api.request('queryUsers', search);
  }

  protected toItem(user: ChatUser) {
    return user;
  }

  protected idOf({ id }: ChatUser) {
    return id;
  }
}

export class ChannelMemberSearchSource extends PeopleSearchSource<Member> {
  constructor(
    private readonly channel: ChatChannel,
    options?: SearchSourceOptions,
    filters?: FilterBuilderOptions,
  ) {
    super(channel.getClient(), options, filters);
  }

  protected request(search: PeopleSearch) {
    return this.client.api.request('queryMembers', { ...search, cid: this.channel.cid ?? '' });
  }

  protected toItem(user: ChatUser): Member {
    return { user, user_id: user.id };
  }

  protected idOf({ user_id }: Member) {
    return user_id;
  }

  protected override revisionBy(event: ChatEvent) {
    if (event.type !== 'channel.updated' || event.cid !== this.channel.cid) return super.revisionBy(event);
    const { replica } = this.channel;
    // The revision may run again over a page that arrives later, and it reads the ids from the
    // replica at each run.
    return (item: Member) => (replica.memberIds.includes(item.user_id ?? '') ? item : undefined);
  }
}
