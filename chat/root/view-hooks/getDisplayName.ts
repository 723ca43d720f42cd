/*
 * Finds a name to show for a component that is no plain tag.
 */
import type { ElementType } from 'react';

export const getDisplayName = ({ displayName, name }: Exclude<ElementType, string>): string =>
  displayName || name || 'Component';
