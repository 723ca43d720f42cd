/*
 * Pages through matches that a supplied `find` function returns all at once. The whole result is
 * kept in `found`, while the state shows only its beginning, so a further page is a longer slice
 * and needs no second call of `find`. The `round` number ties an answer to the search that asked
 * for it.
 */
import { asError } from '../../shared';
import { StateStore } from '../store/StateStore';
import type { SearchSource, SearchSourceState } from './SearchSource';

const PAGE_SIZE = 25;
const EMPTY = { isLoading: false, hasNext: true, searchQuery: '' };

/** Hands out in pages what the phone can find by itself. A search that answers at once shows in the same turn. */
export class LocalSearchSource<Item> implements SearchSource<Item> {
  readonly state = new StateStore<SearchSourceState<Item>>(EMPTY);
  private found: Item[] = [];
  private round = 0;

  constructor(private readonly find: (query: string) => Item[] | Promise<Item[]>) {}

  activate(): void {
    // Nothing to start: there is no service to follow.
  }

  resetStateAndActivate(): void {
    this.round++;
    this.state.next(EMPTY);
  }

  async search(query?: string): Promise<void> {
    const { items, hasNext, isLoading, searchQuery } = this.state.getLatestValue();
    if (query !== undefined || !items) await this.loadFirstPage(query ?? searchQuery);
    else if (hasNext && !isLoading) this.show(items.length + PAGE_SIZE, searchQuery);
  }

  private async loadFirstPage(searchQuery: string): Promise<void> {
    const round = ++this.round;
    try {
      let found = this.find(searchQuery);
      // Awaiting an array as well would put off its result to a later turn.
      if (!Array.isArray(found)) {
        this.state.partialNext({ isLoading: true, searchQuery });
        found = await found;
      }
      // A newer search or a reset has raised the number meanwhile, so this answer is dropped.
      if (round !== this.round) return;
      this.found = found;
      this.show(PAGE_SIZE, searchQuery);
    } catch (error) {
      if (round === this.round) this.state.partialNext({ isLoading: false, lastQueryError: asError(error) });
    }
  }

  private show(count: number, searchQuery: string): void {
    // With 60 matches the counts 25, 50 and 75 show 25, 50 and 60 items, and only the last gives
    // false.
    const hasNext = this.found.length > count;
    this.state.next({ items: this.found.slice(0, count), hasNext, isLoading: false, searchQuery });
  }
}
