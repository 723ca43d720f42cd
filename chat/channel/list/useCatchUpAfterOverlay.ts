import { type RefObject, useEffect } from 'react';
import { overlayStore } from '../../root/overlay/overlayStore';

/** A list this near to its newest end follows new rows. */
export const FOLLOW_WITHIN = 10;

/**
 * The list stands still while a message is lifted. If it was following before, it catches up afterwards:
 * what came meanwhile would lie just out of sight, and keep the list from following what comes next.
 */
export function useCatchUpAfterOverlay(offset: RefObject<number>, catchUp: () => void) {
  useEffect(() => {
    let wasFollowing = false;
    return overlayStore.subscribeWithSelector(
      ({ id }) => ({ isLifted: id !== undefined }),
      ({ isLifted }) => {
        const isAtEnd = offset.current <= FOLLOW_WITHIN;
        if (!isLifted && wasFollowing && !isAtEnd) catchUp();
        wasFollowing = isLifted && isAtEnd;
      },
    );
  }, [catchUp, offset]);
}
