/*
 * Adds pulling to refresh to a scroller in a browser. Touch listeners on the scroller turn a
 * downward drag from its top into a distance, which moves and fades in a disc with a spinner.
 * Letting go far enough down calls `onRefresh`, and from then on the `refreshing` prop holds the
 * disc in place.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { type RefreshControlProps, View } from 'react-native';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { Spinner } from '../../ui/indicators/Spinner';
import { round, square } from '../../ui/shapes';

const DISC_SIZE = 36;
const TRIGGER_DISTANCE = 56;
const MAX_DISTANCE = 80;
/**
 * The disc moves half as far as the finger: a drag of 112 reaches the trigger at 56, and from 160
 * on the disc stays at 80.
 */
const FRICTION = 2;

/** How far a finger has pulled the list down from its top. A mouse never pulls. */
function usePull(frame: RefObject<HTMLElement | null>, onRefresh?: () => void) {
  const [distance, setDistance] = useState(0);
  const refresh = useStableCallback(() => onRefresh?.());

  useEffect(() => {
    // The scroller must be the frame's first child, which is why the disc is rendered after
    // `children`.
    const scroller = frame.current?.firstElementChild;
    if (!(scroller instanceof HTMLElement)) return;
    let start: Touch | undefined;
    let pulled = 0;
    const follow = (event: TouchEvent) => {
      const [touch] = event.touches;
      // Must come before `pulled` is worked out anew, since lifting the last finger leaves no
      // touch and sets it to 0. A cancelled touch resets it in the same way but never refreshes.
      if (event.type === 'touchend' && pulled >= TRIGGER_DISTANCE) refresh();
      // A touch that begins further down the list has no start, so it cannot become a pull even if
      // it scrolls up to the top.
      if (event.type === 'touchstart') start = scroller.scrollTop <= 0 ? touch : undefined;
      const down = start && touch ? touch.clientY - start.clientY : 0;
      const sideways = start && touch ? Math.abs(touch.clientX - start.clientX) : 0;
      // A drag that goes more sideways than down counts as no pull, which leaves swipes on a row
      // alone.
      pulled = down > sideways ? Math.min(down / FRICTION, MAX_DISTANCE) : 0;
      setDistance(pulled);
    };
    // One signal removes all four listeners at cleanup.
    const listening = new AbortController();
    for (const type of ['touchstart', 'touchmove', 'touchend', 'touchcancel'] as const) {
      scroller.addEventListener(type, follow, { passive: true, signal: listening.signal });
    }
    // Or the browser would answer the same pull by loading the whole page again.
    scroller.style.overscrollBehaviorY = 'contain';
    return () => listening.abort();
  }, [frame, refresh]);

  return distance;
}

/** The toolkit's control is a plain view in a browser. The list hands this one its scroller as the child. */
export function PullToRefresh({ children, onRefresh, refreshing, style }: RefreshControlProps) {
  const styles = useStyles();
  const frame = useRef<View & HTMLElement>(null);
  const pulled = usePull(frame, onRefresh);
  // While refreshing, the disc rests at the trigger distance, whatever the finger does.
  const distance = refreshing ? TRIGGER_DISTANCE : pulled;
  const position = { opacity: distance / TRIGGER_DISTANCE, transform: [{ translateY: distance }] };
  return (
    <View ref={frame} style={[style, styles.frame]}>
      {children}
      {distance > 0 && (
        <View style={[styles.disc, position]} testID="channel-list-refresh-indicator">
          <Spinner height={20} width={20} />
        </View>
      )}
    </View>
  );
}

/**
 * The disc starts just above the frame, whose hidden overflow clips it until a pull moves it down.
 */
const useStyles = createStyles(({ semantics }) => ({
  disc: {
    ...round,
    ...square(DISC_SIZE),
    alignSelf: 'center',
    backgroundColor: semantics.backgroundCoreSurfaceDefault,
    pointerEvents: 'none',
    position: 'absolute',
    top: -DISC_SIZE,
  },
  frame: { overflow: 'hidden' },
}));
