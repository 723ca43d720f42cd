/*
 * Keeps the reactions to one message as a live, paged list. Pages come from the client's query,
 * events for new, updated and deleted reactions are worked in by the list rules, and rows from the
 * offline store can stand in until the first page arrives.
 */
import { type DravelChat, LiveList, type Reaction, type Unsubscribe } from '../../../clients/chat';
import {
  reconcileUpdatedReactionInList,
  removeReactionFromList,
  upsertReactionInList,
} from './reactionListRules';

export type ReactionSort = readonly { direction: -1 | 1; field: 'created_at' }[];

interface Query {
  id: string;
  limit: number;
  reactionType?: string;
  sort: ReactionSort;
}

const RULES = [
  ['reaction.new', upsertReactionInList],
  ['reaction.updated', reconcileUpdatedReactionInList],
  ['reaction.deleted', removeReactionFromList],
] as const;

/** The reactions to one message, or those of one type. */
export class ReactionList extends LiveList<Reaction> {
  constructor(
    private readonly client: DravelChat,
    private readonly asked: Query,
  ) {
    super();
  }

  registerSubscriptions(): Unsubscribe {
    const { id, reactionType } = this.asked;
    const live = RULES.map(([type, rule]) =>
      this.client.on(type, ({ reaction }) => {
        if (reaction.message_id !== id) return;
        this.change((prevReactions) => rule({ prevReactions, reaction, reactionType }));
      }),
    );
    const stored = this.client.on('offline_reactions.queried', ({ offlineReactions }) => {
      // Without a filter the type is compared with itself, so any type passes.
      const isAskedFor = ({ message_id, type }: Reaction) =>
        message_id === id && type === (reactionType ?? type);
      // One row of another message or type turns the whole batch away. An empty batch passes,
      // since every holds for no items, and it empties the list; an undefined one is ignored.
      if (!offlineReactions?.every(isAskedFor)) return;
      this.held = offlineReactions;
      this.distrust();
      this.state.partialNext({ items: offlineReactions });
    });
    return () => {
      for (const subscription of [...live, stored]) subscription.unsubscribe();
    };
  }

  protected async fetchPage(next?: string) {
    const { id, limit, reactionType, sort } = this.asked;
    const filter = reactionType === undefined ? undefined : { type: reactionType };
    const page = await this.client.queryReactionsAndHydrate({ id }, { filter, limit, next, sort });
    // The first page takes the place of what the offline store had.
    if (!next) this.held = [];
    return { items: page.reactions, next: page.next };
  }

  /**
   * One person can give several types, so both parts are needed: ben's like and sad are the two
   * items "ben like" and "ben sad".
   */
  protected idOf({ type, user_id }: Reaction) {
    return `${user_id} ${type}`;
  }
}
