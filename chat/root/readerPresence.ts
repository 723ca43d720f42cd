import { appState, deviceUse } from '../../platform';

const covers = new Set<object>();
const listeners = new Set<() => void>();

/** For as long as something hides the kit's screens, as a call does, nobody reads what arrives. Returns the undo. */
export function coverScreens(): () => void {
  const cover = {};
  const change = (work: () => void) => {
    work();
    for (const listener of [...listeners]) listener();
  };
  change(() => covers.add(cover));
  return () => change(() => covers.delete(cover));
}

/** Whether somebody is there who sees the kit's screens. */
export const readerPresence = {
  isThere: () => appState.isActive() && covers.size === 0 && !deviceUse.isLeftAlone(),

  /** Returns its undo. */
  onChange(listener: () => void): () => void {
    listeners.add(listener);
    const undos = [appState.onChange(listener), deviceUse.onReturn(listener)];
    return () => {
      listeners.delete(listener);
      for (const undo of undos) undo();
    };
  },
};
