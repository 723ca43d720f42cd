import { PagedQuery } from './PagedQuery';

export interface ListPage<Item> {
  items: Item[];
  /** Absent on the last page. */
  next?: string;
}

/** What an event makes of a list. It may be asked again, of a list that it has changed already. */
export type ListChange<Item> = (items: Item[]) => Item[];

/**
 * A paged query whose items the client keeps nowhere else. Each page goes behind what is held, without the items
 * that are held already, and what happened while it was under way is laid over it.
 */
export abstract class LiveList<Item> extends PagedQuery<Item> {
  protected held: Item[] = [];
  private overtaking: ListChange<Item>[] = [];

  protected abstract fetchPage(next?: string): Promise<ListPage<Item>>;
  protected abstract idOf(item: Item): unknown;

  change(change: ListChange<Item>): void {
    if (this.isLoading) this.overtaking.push(change);
    this.held = change(this.held);
    this.follow();
  }

  override clear(): void {
    this.held = [];
    this.overtaking = [];
    super.clear();
  }

  protected async loadPage(cursor?: string): Promise<string | undefined> {
    const overtaking: ListChange<Item>[] = [];
    this.overtaking = overtaking;
    const { items, next } = await this.fetchPage(cursor);
    const wasCleared = this.overtaking !== overtaking;
    if (wasCleared) return undefined;
    const known = new Set(this.held.map((item) => this.idOf(item)));
    const fresh = items.filter((item) => !known.has(this.idOf(item)));
    this.held = overtaking.reduce((list, change) => change(list), [...this.held, ...fresh]);
    return next;
  }

  protected collect(): Item[] {
    return this.held;
  }
}
