import { StateStore, type Suggestions, type TextComposer } from '../../../clients/chat';

/** The row that the arrow keys have reached. It holds for one query; the next starts at the top again. */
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

export const highlightedIndex = (highlight: Highlight, suggestions?: Suggestions) =>
  highlight.suggestions === suggestions ? highlight.index : 0;

/** Applies a key to the open suggestion list. False when no list is open. */
export function steerSuggestions(textComposer: TextComposer, key: string): boolean {
  const { suggestions } = textComposer.state.getLatestValue();
  const items = suggestions?.searchSource.state.getLatestValue().items ?? [];
  const store = highlightOf(textComposer);
  const index = highlightedIndex(store.getLatestValue(), suggestions);
  const item = items[index] ?? items[0];
  if (!item) return false;

  if (key === 'ArrowDown') store.next({ index: Math.min(index + 1, items.length - 1), suggestions });
  else if (key === 'ArrowUp') store.next({ index: Math.max(index - 1, 0), suggestions });
  else if (key === 'Escape') textComposer.closeSuggestions();
  else void textComposer.handleSelect(item);
  return true;
}
