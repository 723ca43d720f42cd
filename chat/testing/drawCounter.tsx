import { Profiler, type PropsWithChildren } from 'react';

/** Counts, for each id, the updates in which anything inside `<Counted id>` was drawn. */
export function createDrawCounter() {
  let counts: Record<string, number> = {};
  const note = (id: string) => {
    counts[id] = (counts[id] ?? 0) + 1;
  };

  return {
    Counted: ({ children, id }: PropsWithChildren<{ id: string }>) => (
      <Profiler id={id} onRender={note}>
        {children}
      </Profiler>
    ),
    /** The draws since the last call; an id that was not drawn is absent. */
    takeDraws() {
      const taken = counts;
      counts = {};
      return taken;
    },
  };
}
