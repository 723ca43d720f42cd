import { useLayoutEffect, useReducer, useRef } from 'react';
import { type ModalProps, Modal as ToolkitModal } from 'react-native';
import { useRenewal } from './aim/useRenewal';
import { KeptRow } from './conversation-list/KeptRow';

/**
 * The toolkit's modal takes its element off the page when its effects end, and adds a new one only when it is drawn.
 * React also ends and starts effects of views that stay, as in strict mode, so here each new start draws it again.
 *
 * The row of a list that opened it stays mounted: it would take along what is half-written in it.
 */
export function Modal(props: ModalProps) {
  useRenewal(props.visible);
  const [, drawAgain] = useReducer((draws: number) => draws + 1, 0);
  const hasStarted = useRef(false);
  useLayoutEffect(() => {
    if (hasStarted.current) drawAgain();
    hasStarted.current = true;
  }, []);
  return (
    <>
      <ToolkitModal {...props} />
      {props.visible !== false && <KeptRow />}
    </>
  );
}
