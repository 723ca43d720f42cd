/*
 * Keeps one flag for each dialog that a poll can open, in a store that a provider creates and
 * shares through context. Components call the ready-made open and close functions, which write to
 * the store, and the `use…Open` hooks subscribe to a single flag each.
 */
import { type PropsWithChildren, useCallback, useState } from 'react';
import { StateStore } from '../../../clients/chat';
import { createScopedContext, useRequiredContext } from '../../root/contexts/scopedContext';
import { useStateStore } from '../../root/useStateStore';

/**
 * Both the starting state of each store and the source of the `Flags` type, so a new dialog begins
 * with an entry here.
 */
const ALL_CLOSED = {
  addCommentOpen: false,
  allCommentsOpen: false,
  allOptionsOpen: false,
  suggestOptionOpen: false,
  viewResultsOpen: false,
};

type Flags = typeof ALL_CLOSED;

function createValue() {
  const store = new StateStore(ALL_CLOSED);
  // Fixes the flag and its value now and writes when called, so the result can be passed directly
  // as a handler. It names just one flag, so opening a dialog does not close another.
  const setter = (flag: keyof Flags, isOpen: boolean) => () => store.partialNext({ [flag]: isOpen });
  return {
    closeAddComment: setter('addCommentOpen', false),
    closeAllComments: setter('allCommentsOpen', false),
    closeAllOptions: setter('allOptionsOpen', false),
    closeSuggestOption: setter('suggestOptionOpen', false),
    closeViewResults: setter('viewResultsOpen', false),
    openAddComment: setter('addCommentOpen', true),
    openAllComments: setter('allCommentsOpen', true),
    openAllOptions: setter('allOptionsOpen', true),
    openSuggestOption: setter('suggestOptionOpen', true),
    openViewResults: setter('viewResultsOpen', true),
    store,
  };
}

export type PollUIStateContextValue = ReturnType<typeof createValue>;

const PollUIStateContext = createScopedContext<PollUIStateContextValue>('PollUIStateContext');

/** Holds which dialogs of one poll card are open. */
export function PollUIStateProvider({ children }: PropsWithChildren) {
  // React calls `createValue` only for the first render, so the context value stays the same
  // object and a changed flag does not rerender its consumers through the context.
  const [value] = useState(createValue);
  return <PollUIStateContext value={value}>{children}</PollUIStateContext>;
}

export const usePollUIStateContext = () =>
  useRequiredContext(
    PollUIStateContext,
    'usePollUIStateContext must be used within a PollUIStateProvider. The provider is mounted by the Poll component automatically.',
  );

function useFlag(flag: keyof Flags): boolean {
  // Keeps the selector the same function between renders for as long as the flag is the same.
  const select = useCallback((flags: Flags) => flags[flag], [flag]);
  return useStateStore(usePollUIStateContext().store, select);
}

export const useAddCommentOpen = () => useFlag('addCommentOpen');
export const useAllCommentsOpen = () => useFlag('allCommentsOpen');
export const useAllOptionsOpen = () => useFlag('allOptionsOpen');
export const useSuggestOptionOpen = () => useFlag('suggestOptionOpen');
export const useViewResultsOpen = () => useFlag('viewResultsOpen');
