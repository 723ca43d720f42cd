import { asError, sameItems } from '../../shared';
import { publish } from './publish';
import { StateStore } from './StateStore';

export interface PagedState<Item> {
  /** Absent until the first page has arrived. */
  items?: Item[];
  hasMoreTail: boolean;
  isLoading: boolean;
  /** Stands until the next successful load. */
  lastQueryError?: Error;
}

/**
 * A list that is loaded page by page while events keep what is loaded true. So loading the first page again takes
 * nothing away, and paging goes on where it was.
 */
export abstract class PagedQuery<Item> {
  readonly state = new StateStore<PagedState<Item>>({ hasMoreTail: true, isLoading: false });
  /** Absent before the first page, and after a gap in the events. */
  protected reached?: { next?: string };
  private running?: Promise<void>;

  /** Takes a page into the client's records, and gives the cursor of the next one. */
  protected abstract loadPage(next?: string): Promise<string | undefined>;

  /** The held items that belong in the list, in order. */
  protected abstract collect(): Item[];

  get isLoading(): boolean {
    return this.state.getLatestValue().isLoading;
  }

  get isInitialized(): boolean {
    return this.state.getLatestValue().items !== undefined;
  }

  /** The cursor: absent before the first page, null after the last. */
  get next(): string | null | undefined {
    return this.reached && (this.reached.next || null);
  }

  reload(): Promise<void> {
    return this.query(undefined);
  }

  /** With `reset` it loads the first page again. */
  toTail(options?: { keepPreviousItems?: boolean; reset?: 'yes' }): Promise<void> {
    if (options?.reset || !this.reached) return this.reload();
    return this.reached.next ? this.query(this.reached.next) : Promise.resolve();
  }

  /** Shows what events have changed. */
  follow(): void {
    if (this.isInitialized) publish(this.state, { items: this.currentItems() });
  }

  distrust(): void {
    this.reached = undefined;
  }

  /** After a reconnection, makes up for a load that failed or a gap in the events. */
  recover(): void {
    const hasFailed = this.state.getLatestValue().lastQueryError;
    // What went out over the lost connection may fail only now that there is a new one.
    if (this.running) this.running.catch(() => this.recover());
    // A failure stands in `lastQueryError`.
    else if (hasFailed || (this.isInitialized && !this.reached)) this.reload().catch(() => {});
  }

  /** Also forgets a page that is under way: the next load does not join it, nor does its end show. */
  clear(): void {
    this.distrust();
    this.running = undefined;
    publish(this.state, { items: undefined, hasMoreTail: true, isLoading: false, lastQueryError: undefined });
  }

  protected showLoaded(): void {
    const hasMoreTail = Boolean(this.reached?.next);
    this.state.partialNext({
      items: this.currentItems(),
      hasMoreTail,
      isLoading: false,
      lastQueryError: undefined,
    });
  }

  private currentItems(): Item[] | undefined {
    const { items } = this.state.getLatestValue();
    const collected = this.collect();
    return sameItems(items, collected) ? items : collected;
  }

  private query(cursor?: string): Promise<void> {
    if (this.running) return this.running;
    const running: Promise<void> = this.loadPage(cursor).then(
      (next) => {
        if (this.running !== running) return;
        this.running = undefined;
        // What a gap in the events brought may stand ahead of this page, so paging begins anew.
        if (cursor && !this.reached) return this.reload();
        if (cursor || !next || !this.reached) this.reached = { next };
        this.showLoaded();
      },
      (error) => {
        if (this.running !== running) throw error;
        this.running = undefined;
        this.state.partialNext({ isLoading: false, lastQueryError: asError(error) });
        throw error;
      },
    );
    this.running = running;
    this.state.partialNext({ isLoading: true });
    return running;
  }
}
