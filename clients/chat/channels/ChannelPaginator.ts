import type { DravelChat } from '../DravelChat';
import { DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT } from '../messages/MessagePaginator';
import { PagedQuery } from '../store/PagedQuery';
import type { ChatChannel } from './ChatChannel';

const DEFAULT_PAGE_SIZE = 30;

export interface ChannelPaginatorOptions {
  client: DravelChat;
  id: string;
  /** Narrows the user's own channels to those with one of these members. */
  filters?: { type?: 'messaging'; members?: { $in: string[] } };
  /** The one order that the service knows. */
  sort?: readonly { field: 'last_message_at'; direction: -1 }[];
  /** State, live events and presence always come with a channel. */
  requestOptions?: { state?: true; watch?: true; presence?: true };
  pageSize?: number;
}

/** The user's channels, the one with the newest message first. */
export class ChannelPaginator extends PagedQuery<ChatChannel> {
  readonly id: string;

  constructor(private readonly options: ChannelPaginatorOptions) {
    super();
    this.id = options.id;
  }

  succeed(older: ChannelPaginator): void {
    if (this.isInitialized || this.isLoading || !older.reached) return;
    // It may want other people, whose chats lie on later pages.
    if (older.reached.next && this.collect().length === 0) return;
    this.reached = older.reached;
    this.showLoaded();
  }

  /** Shows the held channels ahead of the first page, which is loaded as soon as there is a connection. */
  showHeld(): void {
    if (this.isInitialized) return;
    this.state.partialNext({ items: this.collect(), hasMoreTail: false });
    if (this.options.client.wsConnection.isHealthy) this.recover();
  }

  protected async loadPage(next?: string): Promise<string | undefined> {
    const { client, pageSize: limit = DEFAULT_PAGE_SIZE } = this.options;
    const query = { limit, next, message_limit: DEFAULT_CHANNEL_LIST_MESSAGE_LIMIT };
    const before = this.collect().length;
    const following = await client.api.read('queryChannels', query, (answer) => {
      for (const snapshot of answer.channels) client.channelManager.applySnapshot(snapshot, answer.seq);
      return answer.next;
    });
    // The service gives all of the user's channels, so a page may bring none of the wanted ones.
    const isFruitless = this.wantedIds && this.collect().length === before && (next || before === 0);
    return following && isFruitless ? this.loadPage(following) : following;
  }

  protected collect(): ChatChannel[] {
    const { wantedIds } = this;
    return this.options.client.channelManager
      .loaded()
      .filter(({ replica }) => !wantedIds || replica.memberIds.some((id) => wantedIds.includes(id)))
      .map((channel) => ({ channel, at: channel.replica.lastActivityAt }))
      .sort((a, b) => b.at - a.at)
      .map(({ channel }) => channel);
  }

  /** Absent when the user is among them, who is in every channel. */
  private get wantedIds(): string[] | undefined {
    const { client, filters } = this.options;
    const ids = filters?.members?.$in;
    return ids?.includes(client.userId ?? '') ? undefined : ids;
  }
}
