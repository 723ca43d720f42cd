import { startTransition, useEffect, useState } from 'react';
import type { Suggestion, TextComposer, TextComposerState, Unsubscribe } from '../../../clients/chat';
import { textBox } from '../../../platform';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useAnnounceOnShow } from '../../root/accessibility/useAnnounceOnShow';
import { useMessageComposer } from '../../root/contexts/MessageComposerContext';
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

function readShown(textComposer: TextComposer): ShownSuggestions | undefined {
  const { suggestions } = textComposer.state.getLatestValue();
  const kind = suggestions && KINDS[suggestions.trigger];
  const items = suggestions?.searchSource.state.getLatestValue().items;
  if (!kind || !items?.length) return undefined;
  const index = highlightedIndex(highlightOf(textComposer).getLatestValue(), suggestions, items);
  return {
    highlighted: textBox.hasHardwareKeyboard() ? index : -1,
    items,
    kind,
    loadMore: () => void suggestions.searchSource.search(),
    query: suggestions.query,
  };
}

/** Calls `onChange` at once, and whenever the query, what was found or the highlight changes. */
function follow(textComposer: TextComposer, onChange: () => void): Unsubscribe {
  let leaveSource: Unsubscribe | undefined;
  const leaveText = textComposer.state.subscribeWithSelector(selectSuggestions, ({ suggestions }) => {
    leaveSource?.();
    leaveSource = suggestions?.searchSource.state.subscribe(onChange);
    onChange();
  });
  const leaveHighlight = highlightOf(textComposer).subscribe(onChange);
  return () => {
    leaveText();
    leaveSource?.();
    leaveHighlight();
  };
}

/**
 * What the list has to show, or nothing. It lags behind the text, so that drawing it never delays a letter: that is
 * why it does without `useStateStore`, which redraws in the same turn.
 */
export function useSuggestionList(): ShownSuggestions | undefined {
  const { textComposer } = useMessageComposer();
  const [shown, setShown] = useState(() => readShown(textComposer));

  useEffect(
    () =>
      follow(textComposer, () => {
        const latest = readShown(textComposer);
        if (latest) startTransition(() => setShown(latest));
        else setShown(undefined);
      }),
    [textComposer],
  );

  const label = useA11yLabel(
    shown && `autoCompleteInput.suggestions.${shown.kind}sAvailable.accessibilityLabel`,
  );
  useAnnounceOnShow(Boolean(shown), label);
  return shown;
}
