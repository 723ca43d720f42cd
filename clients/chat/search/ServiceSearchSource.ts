import type { DravelChat } from '../DravelChat';
import type { ChatEvent } from '../events';
import { type ListPage, LiveList } from '../store/LiveList';
import { StateStore, type Unsubscribe } from '../store/StateStore';
import type { SearchSource, SearchSourceState } from './SearchSource';

export interface SearchSourceOptions {
  /** The empty query finds everything. Otherwise it finds nothing, without a request. */
  allowEmptySearchString?: boolean;
  pageSize?: number;
  /** With false, the results of a query stay until those of the next one replace them. */
  resetOnNewSearchQuery?: boolean;
}

/** What an event makes of a found item: itself, a newer one, or nothing. */
export type Revision<Item> = (item: Item) => Item | undefined;

const EMPTY = { isLoading: false, hasNext: true, searchQuery: '' };

const revised = <Item>(items: Item[], revision: Revision<Item>) =>
  items.flatMap((item) => revision(item) ?? []);

/** The pages of one query. */
class Results<Item> extends LiveList<Item> {
  constructor(
    readonly text: string,
    protected readonly fetchPage: (next?: string) => Promise<ListPage<Item>>,
    protected readonly idOf: (item: Item) => unknown,
  ) {
    super();
  }
}

/** Searches on the service. Every query has results of its own, and only those of the latest reach the state. */
export abstract class ServiceSearchSource<Item> implements SearchSource<Item> {
  readonly state = new StateStore<SearchSourceState<Item>>(EMPTY);
  protected readonly pageSize: number;
  private results?: Results<Item>;
  private isActive = false;

  constructor(
    protected readonly client: DravelChat,
    private readonly options: SearchSourceOptions = {},
  ) {
    this.pageSize = options.pageSize ?? 25;
  }

  protected abstract fetchPage(query: string, next?: string): Promise<ListPage<Item>>;
  protected abstract idOf(item: Item): unknown;
  protected abstract revisionBy(event: ChatEvent): Revision<Item> | undefined;

  /** Nothing is searched before this. */
  activate(): void {
    this.isActive = true;
  }

  resetStateAndActivate(): void {
    this.results = undefined;
    this.state.next(EMPTY);
    this.activate();
  }

  async search(query?: string): Promise<void> {
    if (!this.isActive) return;
    const { searchQuery } = this.state.getLatestValue();
    const current = query === undefined && this.results?.text === searchQuery ? this.results : undefined;
    // A failure stands in `lastQueryError`.
    await (current ?? this.begin(query ?? searchQuery)).toTail().catch(() => {});
  }

  registerSubscriptions(): Unsubscribe {
    return this.client.on('all', (event) => {
      // An empty list has no end to scroll to, which would ask again after a failure.
      const isMissing = !this.results?.isInitialized;
      if (event.type === 'connection.recovered' && isMissing) this.results?.recover();
      const revision = this.revisionBy(event);
      if (!revision) return;
      const { items } = this.state.getLatestValue();
      const areLeftOver = items && !this.results?.isInitialized;
      if (areLeftOver) this.state.partialNext({ items: revised(items, revision) });
      this.results?.change((held) => revised(held, revision));
    }).unsubscribe;
  }

  private begin(searchQuery: string): Results<Item> {
    const { allowEmptySearchString, resetOnNewSearchQuery = true } = this.options;
    const fetch = async (next?: string) =>
      searchQuery || allowEmptySearchString ? this.fetchPage(searchQuery, next) : { items: [] };
    const results = new Results<Item>(searchQuery, fetch, this.idOf);
    this.results = results;
    this.state.partialNext({
      searchQuery,
      isLoading: true,
      ...(resetOnNewSearchQuery && { items: undefined }),
    });
    results.state.subscribe(({ items, hasMoreTail, isLoading, lastQueryError }) => {
      if (this.results !== results) return;
      this.state.partialNext({
        ...(items && { items, hasNext: hasMoreTail }),
        isLoading,
        lastQueryError: isLoading ? undefined : lastQueryError,
      });
    });
    return results;
  }
}
