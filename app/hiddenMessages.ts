import { createContext, useContext, useEffect, useState } from 'react';
import { server } from './circle/circle';
import { poll } from './poll';

const RELOAD_MS = 60_000;
const NO_IDS: ReadonlySet<string> = new Set();
const HiddenContext = createContext(NO_IDS);

export const HiddenProvider = HiddenContext.Provider;

export function useIsHidden(id?: string): boolean {
  const hidden = useContext(HiddenContext);
  return !!id && hidden.has(id);
}

const holdsExactly = (set: ReadonlySet<string>, ids: string[]) =>
  set.size === ids.length && ids.every((id) => set.has(id));

/** The ids of the messages that must no longer be shown; loaded while `enabled`, and kept when a load fails. */
export function useHiddenIds(enabled: boolean): ReadonlySet<string> {
  const [hidden, setHidden] = useState(NO_IDS);
  useEffect(() => {
    if (!enabled) return;
    const load = async () => {
      const ids = await server.hidden().catch(() => undefined);
      // Every message row reads the set, so an unchanged one stays the identical one.
      if (ids) setHidden((known) => (holdsExactly(known, ids) ? known : new Set(ids)));
    };
    return poll(load, { everyMs: RELOAD_MS, onComingToFront: true });
  }, [enabled]);
  return hidden;
}
