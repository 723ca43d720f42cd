import type { SyntheticEvent } from 'react';

const stop = (event: SyntheticEvent) => event.stopPropagation();

/** React hands a modal's events on to the message that drew it, which would take them for a press, swipe or menu. */
export const keepsEvents: object = {
  onClick: stop,
  onContextMenu: stop,
  onKeyDown: stop,
  onPointerDown: stop,
};
