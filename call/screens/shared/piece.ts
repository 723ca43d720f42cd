import type { ComponentType } from 'react';

/**
 * A view that a caller may replace. Left unset, it is the kit's own; `null` draws nothing in its place. `Given` are the
 * props that it is given there, where the kit's own view takes more.
 */
export type Piece<Props = object, Given extends keyof Props = keyof Props> = ComponentType<
  Pick<Props, Given>
> | null;
