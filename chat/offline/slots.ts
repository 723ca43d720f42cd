import type { ComponentType } from 'react';

export interface OfflineSlots {
  /** Drawn in place of all that stands in `Chat` while the offline store is made ready. It has no default. */
  ChatLoadingIndicator?: ComponentType | null;
}
