/*
 * Works out from the scroll offset which tiles are in view, reports changes to the call and
 * answers isOnScreen for the list. The offset and the ids last reported live in a ref, so
 * scrolling alone draws nothing; a redraw is asked for only when the set of ids has changed.
 */
import { useEffect, useLayoutEffect, useReducer, useRef } from 'react';
import { VisibilityState } from '../../../clients/call';
import { useCall } from '../../providers/bindings/contexts';

const SHARE_IN_VIEW = 0.6;
const REDRAW_AFTER_MS = 500;

/** Tiles of one size, measured along the direction in which they scroll. */
interface Lines {
  lineLength: number;
  sessionIds: string[];
  tilesPerLine: number;
  viewLength: number;
}

function inViewAt(offset: number, { lineLength, sessionIds, tilesPerLine, viewLength }: Lines) {
  return sessionIds.filter((_, index) => {
    const start = Math.floor(index / tilesPerLine) * lineLength - offset;
    const inView = Math.min(start + lineLength, viewLength) - Math.max(start, 0);
    // The first test matters before the list is measured: with all lengths 0, 0 >= 0 would put
    // every tile on screen.
    return inView > 0 && inView >= SHARE_IN_VIEW * lineLength;
  });
}

const change = (videoTrack: VisibilityState) => (sessionId: string) =>
  [
    sessionId,
    { viewportVisibilityState: { videoTrack, screenShareTrack: VisibilityState.UNKNOWN } },
  ] as const;

/** Tells the call which tiles of a list are on screen. After scrolling, the tiles learn it once it has paused. */
export function useTilesOnScreen(lines: Lines) {
  const call = useCall();
  const held = useRef({ offset: 0, onScreen: [] as string[] }).current;
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const [, redraw] = useReducer((count: number) => count + 1, 0);

  /** Says whether anything changed. */
  function report() {
    // An id that has left the list is in before but not in now, so it is reported as invisible.
    const [before, now] = [held.onScreen, inViewAt(held.offset, lines)];
    const changes = [
      ...now.filter((id) => !before.includes(id)).map(change(VisibilityState.VISIBLE)),
      ...before.filter((id) => !now.includes(id)).map(change(VisibilityState.INVISIBLE)),
    ];
    if (changes.length === 0) return false;
    held.onScreen = now;
    call?.state.updateParticipants(Object.fromEntries(changes));
    return true;
  }

  // Runs after every render, since participants or sizes may have changed. The redraw does not
  // loop: with the same lines the next report finds no change.
  useLayoutEffect(() => {
    if (report()) redraw();
  });
  useEffect(() => () => clearTimeout(timer.current), []);

  return {
    isOnScreen: (sessionId: string) => held.onScreen.includes(sessionId),
    scrolledTo(offset: number) {
      held.offset = offset;
      if (!report()) return;
      // Each further change starts the wait anew, so the redraw comes 500 ms after the last one.
      clearTimeout(timer.current);
      timer.current = setTimeout(redraw, REDRAW_AFTER_MS);
    },
  };
}
