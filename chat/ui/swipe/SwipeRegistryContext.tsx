import { createContext, type PropsWithChildren, useContext, useState } from 'react';
import { createSwipeRegistry, type SwipeRegistry } from './swipeRegistry';

const SwipeRegistryContext = createContext<SwipeRegistry | undefined>(undefined);

export function SwipeRegistryProvider({ children }: PropsWithChildren) {
  const [registry] = useState(createSwipeRegistry);
  return <SwipeRegistryContext value={registry}>{children}</SwipeRegistryContext>;
}

/** Nothing outside a provider: rows then swipe on their own. */
export const useSwipeRegistryContext = () => useContext(SwipeRegistryContext);
