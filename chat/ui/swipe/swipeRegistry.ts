/** Keeps at most one row of a list open. It holds no drawn state: changing it redraws nothing. */
export interface SwipeRegistry {
  /** Closes every row, open or shut. */
  closeAll: () => void;
  hasOpen: () => boolean;
  /** Closes the other open rows and marks this one open. */
  notifyWillOpen: (id: string) => void;
  /** Returns its undo, which leaves a newer registration of the same id alone. */
  registerSwipeable: (id: string, close: () => void) => () => void;
  updateOpenTracker: (id: string, isOpen: boolean) => void;
}

export function createSwipeRegistry(): SwipeRegistry {
  const rows = new Map<string, () => void>();
  const open = new Set<string>();

  const updateOpenTracker = (id: string, isOpen: boolean) => {
    if (isOpen && rows.has(id)) open.add(id);
    else open.delete(id);
  };

  return {
    closeAll() {
      for (const close of rows.values()) close();
    },
    hasOpen: () => open.size > 0,
    notifyWillOpen(id) {
      for (const [otherId, close] of rows) if (otherId !== id && open.has(otherId)) close();
      updateOpenTracker(id, true);
    },
    registerSwipeable(id, close) {
      rows.set(id, close);
      return () => {
        if (rows.get(id) !== close) return;
        rows.delete(id);
        open.delete(id);
      };
    },
    updateOpenTracker,
  };
}
