/*
 * Sets up one conversation for a list that recycles its row views. The outer component parts the
 * props that are this list's own from the shared ones, turns the shared ones into settings, and
 * mounts the conversation under a key. Inside, the list state comes first, since the jump logic
 * needs its paginator and messages. One list ref joins everything: the rows fill it, and the
 * state, the jumps and the layout handler scroll through it.
 */
import { useRef, useState } from 'react';
import type { Message } from '../../../clients/chat';
import { type RecyclingListHandle, recyclingList } from '../../../platform';
import { ListFrame } from '../list/ListFrame';
import type { MessageListSettings } from '../list/types';
import { useFloatingComposerHeight } from '../list/useFloatingComposerHeight';
import { useListItemContextValue } from '../list/useListItemContextValue';
import { useListState } from '../list/useListState';
import { keyOfConversation, useMessageListSettings } from '../list/useMessageListSettings';
import { RecyclingRows } from './RecyclingRows';
import type { MessageFlashListProps } from './types';
import { useKeptBottom } from './useKeptBottom';
import { useRecyclingFocus } from './useRecyclingFocus';

const NOT_INSTALLED =
  'The recycling-list package @shopify/flash-list is not installed. Installing it enables the recycling list.';

function Conversation({ own, settings }: { own: MessageFlashListProps; settings: MessageListSettings }) {
  const list = useRef<RecyclingListHandle<Message>>(null);
  const [scrollEnabled, setNativeScrollability] = useState(true);
  const state = useListState(settings, {
    given: own.additionalFlashListProps,
    isFlashList: true,
    // Wrapped in a function because isUnderWay is declared further down, from this hook's own
    // result. Read directly here, it would throw before it is initialised.
    isJumping: (): boolean => isUnderWay(),
    scrollToNewest: (animated) => list.current?.scrollToEnd({ animated }),
  });
  const { goToMessage, isFocused, isUnderWay } = useRecyclingFocus(list, state.paginator, state.messages);
  const itemContext = useListItemContextValue(settings, { goToMessage, setNativeScrollability });
  const covered = useFloatingComposerHeight(settings) ?? 0;
  const onLayout = useKeptBottom(list, state.followsNewRows, covered);

  const { List } = recyclingList;
  // While the state is loading, a missing package only leaves the frame without rows; the error
  // comes once loading has ended.
  if (!List && !state.loading) throw new Error(NOT_INSTALLED);
  return (
    <ListFrame itemContext={itemContext} onLayout={onLayout} settings={settings} state={state}>
      {List && (
        <RecyclingRows
          {...own}
          {...{ covered, isFocused, List, list, scrollEnabled, settings, state }}
          isJumping={isUnderWay}
        />
      )}
    </ListFrame>
  );
}

/** `MessageList` on a list that reuses the views of its rows, for apps that add the package of that list. */
export function MessageFlashList({
  additionalFlashListProps,
  FooterComponent,
  HeaderComponent,
  hasPendingInitialTargetLoad,
  setFlatListRef,
  ...shared
}: MessageFlashListProps) {
  const own = {
    additionalFlashListProps,
    FooterComponent,
    HeaderComponent,
    hasPendingInitialTargetLoad,
    setFlatListRef,
  };
  const settings = useMessageListSettings(shared);
  // A new key remounts the conversation, so its list ref, jump state and scroll switch don't carry
  // over to another one.
  return <Conversation key={keyOfConversation(settings)} own={own} settings={settings} />;
}
