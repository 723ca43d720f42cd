import { useDeferredValue, useMemo } from 'react';
import type { SearchSourceState, Suggestion, TextComposerState } from '../../../clients/chat';
import { textBox } from '../../../platform';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAnnounceOnShow } from '../../root/accessibility/useAnnounceOnShow';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
import { useStateStore } from '../../root/useStateStore';
import { highlightedIndex, highlightOf } from './highlight';

export type SuggestionKind = 'command' | 'emoji' | 'mention';

export interface ShownSuggestions {
  /** The row that Enter would choose; -1 for none, as without a real keyboard. */
  highlighted: number;
  items: Suggestion[];
  kind: SuggestionKind;
  loadMore: () => void;
  query: string;
}

const KINDS: Partial<Record<string, SuggestionKind>> = { '/': 'command', ':': 'emoji', '@': 'mention' };

const selectSuggestions = ({ suggestions }: TextComposerState) => ({ suggestions });
const selectItems = ({ items }: SearchSourceState<Suggestion>) => ({ items });
const selectAll = <Value>(value: Value) => value;

/** What the list has to show, or nothing. It lags behind the text, so that drawing it never delays a letter. */
export function useSuggestionList(): ShownSuggestions | undefined {
  const { textComposer } = useMessageComposer();
  const { suggestions } = useStateStore(textComposer.state, selectSuggestions);
  const items = useStateStore(suggestions?.searchSource.state, selectItems)?.items;
  const index = highlightedIndex(useStateStore(highlightOf(textComposer), selectAll), suggestions, items);

  const latest = useMemo(() => {
    const kind = suggestions && KINDS[suggestions.trigger];
    if (!kind || !items?.length) return undefined;
    const highlighted = textBox.hasHardwareKeyboard() ? index : -1;
    const loadMore = () => void suggestions.searchSource.search();
    return { highlighted, items, kind, loadMore, query: suggestions.query };
  }, [index, items, suggestions]);
  const deferred = useDeferredValue(latest);
  const shown = latest && deferred;

  const label = useA11yLabel(
    shown && `autoCompleteInput.suggestions.${shown.kind}sAvailable.accessibilityLabel`,
  );
  useAnnounceOnShow(Boolean(shown), label);
  return shown;
}
