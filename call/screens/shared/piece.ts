import type { ComponentType } from 'react';

/** A view that a caller may replace. Left unset, it is the kit's own; `null` draws nothing in its place. */
export type Piece<Props = object> = ComponentType<Props> | null;
