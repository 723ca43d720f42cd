import { useLayoutEffect } from 'react';
import { aim } from './presses';

/**
 * For whatever takes another's place on the screen, such as the view that calls it: a second tap that was meant for
 * the other one does nothing. `what` tells one content from the next, and false stands for none.
 */
export function useRenewal(what: unknown = true) {
  useLayoutEffect(() => {
    if (what === false) return;
    aim.renew();
    return aim.renew;
  }, [what]);
}
