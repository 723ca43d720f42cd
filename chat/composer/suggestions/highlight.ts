import { StateStore, type Suggestion, type Suggestions, type TextComposer } from '../../../clients/chat';

/** The row that the arrow keys have reached. It holds for one query; the next starts afresh. */
interface Highlight {
  index: number;
  suggestions?: Suggestions;
}

const stores = new WeakMap<TextComposer, StateStore<Highlight>>();

export function highlightOf(textComposer: TextComposer): StateStore<Highlight> {
  const store = stores.get(textComposer) ?? new StateStore<Highlight>({ index: 0 });
  stores.set(textComposer, store);
  return store;
}

/** Unlike ":-1" or ":100", these can hardly be meant as they stand. */
const PLAIN_NAME = /^(?:[a-z]{2}|\+1$)/i;

/** The row that Enter chooses, or -1 for none: a smiley such as ":-P" finds emojis too, and must be sent as typed. */
export function highlightedIndex(
  highlight: Highlight,
  suggestions: Suggestions | undefined,
  items: Suggestion[] = [],
) {
  if (highlight.suggestions === suggestions) return highlight.index;
  if (suggestions?.trigger !== ':') return 0;
  const { query } = suggestions;
  return PLAIN_NAME.test(query)
    ? items.findIndex((item) => 'native' in item && item.name === query.toLowerCase())
    : -1;
}

/** Applies a key to the open suggestion list. False when no list is open, or it leaves the key to the text. */
export function steerSuggestions(textComposer: TextComposer, key: string): boolean {
  const { suggestions } = textComposer.state.getLatestValue();
  const items = suggestions?.searchSource.state.getLatestValue().items ?? [];
  const store = highlightOf(textComposer);
  const index = highlightedIndex(store.getLatestValue(), suggestions, items);
  const item = items[index] ?? items[0];
  if (!item || (key === 'Enter' && index < 0)) return false;

  if (key === 'ArrowDown') store.next({ index: Math.min(index + 1, items.length - 1), suggestions });
  else if (key === 'ArrowUp') store.next({ index: Math.max(index - 1, 0), suggestions });
  else if (key === 'Escape') textComposer.closeSuggestions();
  else void textComposer.handleSelect(item);
  return true;
}
