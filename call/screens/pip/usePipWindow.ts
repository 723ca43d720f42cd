/*
 * Keeps the open state and size of a picture-in-picture window and passes changes on to the app.
 * Window reports enter through reportOpen and reportSize; the effect watches the call and closes
 * the window when the call is over, when a dependency changes or when the view unmounts. These
 * paths consult one mutable record, so late reports and repeated closes have no effect.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { BehaviorSubject } from 'rxjs';
import { type Call, CallingState, videoLoggerSystem } from '../../../clients/call';
import { useStableCallback } from '../../../common';
import { isInPiPMode$ } from '../../providers/pip/pipState';
import type { Size } from '../shared/layout';
import { onCallOver } from '../shared/onCallOver';
import { type NativePip, type NativePipHandle, shouldDisableIOSLocalVideoOnBackgroundRef } from './nativePip';

/** The state of one call's window. It is closed once, by the call's end or its view's, and then hears nothing. */
export function usePipWindow(
  call: Call | undefined,
  native: NativePip,
  handle: RefObject<NativePipHandle | null>,
  onPiPChange?: (isActive: boolean) => void,
) {
  const [isOpen, setOpen] = useState(false);
  const [size$] = useState(() => new BehaviorSubject<Size | undefined>(undefined));
  // This record changes at once, unlike the state, so two equal reports before the next render
  // count as one.
  const known = useRef({ isClosed: false, isOpen: false }).current;

  const reportOpen = useStableCallback((isActive: boolean) => {
    if (known.isClosed || known.isOpen === isActive) return;
    known.isOpen = isActive;
    setOpen(isActive);
    isInPiPMode$.next(isActive);
    onPiPChange?.(isActive);
  });

  function reportSize(size: Size) {
    if (!known.isClosed) size$.next(size);
  }

  useEffect(() => {
    // The reference is empty by the time that the view has gone.
    const view = handle.current;
    // The effect may run again, for example with another call, and the window must then be heard
    // again.
    known.isClosed = false;
    function close() {
      if (known.isClosed) return;
      if (view) native.onNativeCallClosed(view);
      shouldDisableIOSLocalVideoOnBackgroundRef.current = true;
      size$.next(undefined);
      // Must come before isClosed is set, since reportOpen ignores what follows it; the other
      // order would leave isInPiPMode$ true. For a window that never opened this reports nothing,
      // as false equals the recorded value.
      reportOpen(false);
      known.isClosed = true;
    }
    function logAndClose(line: string) {
      videoLoggerSystem.getLogger('RTCViewPipIOS').debug(line);
      close();
    }
    const stopWatching =
      call &&
      onCallOver(call, {
        ended: () => logAndClose('onCallClosed due to call.ended event'),
        left: () => logAndClose(`onCallClosed due to callingState: ${CallingState.LEFT}`),
      });
    return () => {
      stopWatching?.();
      close();
    };
  }, [call, handle, known, native, reportOpen, size$]);

  return { isOpen, reportOpen, reportSize, size$ };
}
