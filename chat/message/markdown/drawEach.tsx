import { Fragment, type ReactNode } from 'react';

/** Draws parsed pieces, which have no identity but their place. */
export const drawEach = <Item,>(items: Item[], draw: (item: Item, index: number) => ReactNode) =>
  // biome-ignore lint/suspicious/noArrayIndexKey: see above
  items.map((item, index) => <Fragment key={index}>{draw(item, index)}</Fragment>);
