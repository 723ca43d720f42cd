import { type PropsWithChildren, useContext, useState } from 'react';
import { createScopedContext } from '../contexts/scopedContext';
import type { ComponentTable } from './ComponentTable';

export type ComponentOverrides = Partial<Omit<ComponentTable, 'icons'>> & {
  icons?: Partial<ComponentTable['icons']>;
};

let defaults: ComponentTable | undefined;

/** The default pieces read the registry themselves, so it cannot import them: they are handed in as the kit loads. */
export function registerDefaultComponents(table: ComponentTable) {
  defaults = table;
}

const ComponentsContext = createScopedContext<ComponentTable | null>('ComponentsContext', null);

/** The pieces that hold here. Every reader under one `WithComponents` shares one table, which never changes. */
export function useComponentsContext(): ComponentTable {
  const table = useContext(ComponentsContext) ?? defaults;
  if (!table) throw new Error('The default components are not loaded: import chat/index.ts or chat/testing');
  return table;
}

/** Replaces pieces and single icons for the views below it. `overrides` is read once, at the first draw. */
export function WithComponents({
  overrides,
  children,
}: PropsWithChildren<{ overrides: ComponentOverrides }>) {
  const above = useComponentsContext();
  const [table] = useState(() => ({ ...above, ...overrides, icons: { ...above.icons, ...overrides.icons } }));
  return <ComponentsContext value={table}>{children}</ComponentsContext>;
}
