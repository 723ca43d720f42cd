import type { KeyboardEvent } from 'react';

/** The props with which a link answers the Enter key: a browser does that by itself only for an anchor. */
export const linkKeyProps = {
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== 'Enter') return;
    // The new tab takes the key's release, so the bubble would wait for it until that is a long press.
    event.stopPropagation();
    if (!event.repeat) event.currentTarget.click();
  },
};
