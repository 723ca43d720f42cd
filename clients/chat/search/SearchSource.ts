import type { StateStore, Unsubscribe } from '../store/StateStore';

export interface SearchSourceState<Item> {
  /** Absent until the first page is there. */
  items?: Item[];
  isLoading: boolean;
  hasNext: boolean;
  lastQueryError?: Error;
  searchQuery: string;
}

export interface SearchSource<Item> {
  state: StateStore<SearchSourceState<Item>>;
  activate(): void;
  /** With a text, its first page; without one, the next page of the current query. Never rejects. */
  search(query?: string): Promise<void>;
  /** Clears the state, so that the next search loads a first page. */
  resetStateAndActivate(): void;
  /** Until the undo, what was found changes and goes as it does on the service. */
  registerSubscriptions?(): Unsubscribe;
}
