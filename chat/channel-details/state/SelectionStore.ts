/*
 * Keeps a set of picked ids in a state store and lets components follow it through selectors. Each
 * change puts a new set in the store instead of altering the current one, and a call that would
 * change nothing leaves the state alone.
 */
import { useCallback } from 'react';
import { StateStore } from '../../../clients/chat';
import { useStateStore } from '../../root/useStateStore';

export interface SelectionState {
  /** In the order in which they were picked. */
  selectedIds: ReadonlySet<string>;
}

export class SelectionStore {
  readonly state = new StateStore<SelectionState>({ selectedIds: new Set() });

  select(id?: string) {
    if (id && !this.ids.has(id)) this.state.next({ selectedIds: new Set([...this.ids, id]) });
  }

  deselect(id?: string) {
    // Works on a copy, because the current set may still be held by readers.
    const selectedIds = new Set(this.ids);
    if (id && selectedIds.delete(id)) this.state.next({ selectedIds });
  }

  toggle(id?: string) {
    if (id && this.ids.has(id)) this.deselect(id);
    else this.select(id);
  }

  private get ids() {
    return this.state.getLatestValue().selectedIds;
  }
}

const isEmpty = ({ selectedIds }: SelectionState) => selectedIds.size === 0;

export const useIsSelectionEmpty = ({ state }: SelectionStore) => useStateStore(state, isEmpty);

export function useIsSelected({ state }: SelectionStore, id: string) {
  // Stays the same function until `id` changes, so that renders don't bring a new selector.
  const isSelected = useCallback(({ selectedIds }: SelectionState) => selectedIds.has(id), [id]);
  return useStateStore(state, isSelected);
}
