import type { KeyboardEvent } from 'react';

/** The props with which a checkbox or radio button answers the space bar: the toolkit does that only for a button. */
export const spaceKeyProps = {
  onKeyDown(event: KeyboardEvent<HTMLElement>) {
    if (event.key !== ' ') return;
    event.preventDefault();
    if (!event.repeat) event.currentTarget.click();
  },
};
