import type { PropsWithChildren } from 'react';

/** Keeps the row that it stands in mounted, however far the list moves: a sheet would vanish with its row. */
export function KeptRow({ children }: PropsWithChildren) {
  return (
    <div data-keeps-row style={{ display: 'contents' }}>
      {children}
    </div>
  );
}
