import { useMemo } from 'react';
import { Gesture } from 'react-native-gesture-handler';
import {
  cancelAnimation,
  type SharedValue,
  useSharedValue,
  withDecay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { clamp } from '../../../../common';
import { aim, cancelPress } from '../../../../platform';
import { useOverlayContext } from '../../../root/contexts/OverlayContext';
import { MAX_ZOOM, overhang, type Zoom } from '../geometry';
import { RESISTANCE, SETTLING, usePaging } from './usePaging';

export const HasPinched = { FALSE: 0, TRUE: 1 } as const;
export const IsSwiping = { UNDETERMINED: 0, TRUE: 1, FALSE: 2 } as const;

const DOUBLE_TAP_ZOOM = 2;
/** A pinch goes this far below the resting size, and springs back. */
const MIN_ZOOM = 0.6;
/** How far a finger may stray in a tap. */
const SLOP = 8;
/** A release counts as if the finger had gone on for this long. */
const MOMENTUM_S = 0.2;
/** From here on a swipe turns the page, however short it is. */
const SWIPE = { distance: 24, speed: 300 };
/** The browser knows a speed only after some events, and takes the swipe before for a part of this one. */
const BRIEF_MS = 300;
const LEAVING = { duration: 150 };

export interface ImageGalleryGesturesOptions extends Zoom {
  currentImageHeight: SharedValue<number>;
  headerFooterVisible: SharedValue<number>;
  overlayOpacity: SharedValue<number>;
  screenHeight: number;
  screenWidth: number;
  translationX: SharedValue<number>;
}

type Options = ImageGalleryGesturesOptions;
type Finger = { absoluteX: number; absoluteY: number };
type Paging = ReturnType<typeof usePaging>;

/** How far the current picture can be moved each way at that zoom. */
function reachAt({ currentImageHeight, screenHeight, screenWidth }: Options, zoom: number) {
  'worklet';
  return {
    x: overhang(screenWidth * zoom, screenWidth),
    y: overhang(currentImageHeight.get() * zoom, screenHeight),
  };
}

/** Glides to a zoom, and as near to that place as leaves no edge inside the window. */
function settle(options: Options, zoom: number, x: number, y: number) {
  'worklet';
  const { offsetScale, scale, translateX, translateY } = options;
  const reach = reachAt(options, zoom);
  translateX.set(withTiming(clamp(x, -reach.x, reach.x), SETTLING));
  translateY.set(withTiming(clamp(y, -reach.y, reach.y), SETTLING));
  scale.set(
    withTiming(zoom, SETTLING, (finished) => {
      'worklet';
      if (finished) offsetScale.set(zoom);
    }),
  );
}

function useTaps(options: Options) {
  return useMemo(() => {
    const { headerFooterVisible, scale, screenHeight, screenWidth } = options;
    function turnBars() {
      // A second tap on the photo that opened the gallery would hide the way back.
      if (aim.isTrue) headerFooterVisible.set(withTiming(headerFooterVisible.get() > 0.5 ? 0 : 1, SETTLING));
    }
    const singleTap = Gesture.Tap()
      .maxDistance(SLOP)
      .onStart(() => {
        'worklet';
        scheduleOnRN(turnBars);
      });
    const doubleTap = Gesture.Tap()
      .numberOfTaps(2)
      .maxDelay(250)
      // Also between the two taps.
      .maxDistance(4 * SLOP)
      .onStart(({ x, y }) => {
        'worklet';
        const zoom = scale.get() > 1 ? 1 : DOUBLE_TAP_ZOOM;
        settle(options, zoom, (screenWidth / 2 - x) * (zoom - 1), (screenHeight / 2 - y) * (zoom - 1));
      });
    return { doubleTap, singleTap };
  }, [options]);
}

function usePinch(options: Options, hasPinched: SharedValue<number>, { commit }: Paging) {
  /** The point of the picture that stays between the fingers, and the zoom for each unit of their spread. */
  const grip = useSharedValue({ x: 0, y: 0, zoomPerSpread: 1 });

  return useMemo(() => {
    const { offsetScale, scale, screenHeight, screenWidth, translateX, translateY } = options;
    return Gesture.Pinch()
      .onStart(({ focalX, focalY, scale: spread }) => {
        'worklet';
        commit();
        hasPinched.set(HasPinched.TRUE);
        cancelAnimation(scale);
        offsetScale.set(scale.get());
        grip.set({
          x: (focalX - screenWidth / 2 - translateX.get()) / scale.get(),
          y: (focalY - screenHeight / 2 - translateY.get()) / scale.get(),
          zoomPerSpread: scale.get() / spread,
        });
      })
      .onUpdate(({ focalX, focalY, numberOfPointers, scale: spread }) => {
        'worklet';
        // The focus jumps to the finger that is lifted last.
        if (numberOfPointers < 2) return;
        const { x, y, zoomPerSpread } = grip.get();
        const zoom = clamp(spread * zoomPerSpread, MIN_ZOOM, MAX_ZOOM);
        scale.set(zoom);
        translateX.set(focalX - screenWidth / 2 - x * zoom);
        translateY.set(focalY - screenHeight / 2 - y * zoom);
      })
      .onEnd(() => {
        'worklet';
        hasPinched.set(HasPinched.FALSE);
        settle(options, Math.max(1, scale.get()), translateX.get(), translateY.get());
      });
  }, [commit, grip, hasPinched, options]);
}

/** A zoomed picture moves up to its edges, and what is left of a sideways drag pulls the strip. */
function usePan(options: Options, hasPinched: SharedValue<number>, { grab, pull, release }: Paging) {
  const { setOverlay } = useOverlayContext();
  const isSwiping = useSharedValue<number>(IsSwiping.UNDETERMINED);
  const landing = useSharedValue({ at: 0, x: 0, y: 0 });
  const start = useSharedValue({ x: 0, y: 0 });
  const pulled = useSharedValue(0);
  const caught = useSharedValue(0);

  return useMemo(() => {
    const { overlayOpacity, scale, screenHeight, screenWidth, translateX, translateY } = options;

    function dragSideways(x: number) {
      'worklet';
      const reach = reachAt(options, scale.get()).x;
      translateX.set(clamp(x, -reach, reach));
      pulled.set(x - translateX.get());
      pull(pulled.get());
    }
    function dragUpOrDown(y: number) {
      'worklet';
      const reach = reachAt(options, scale.get()).y;
      const within = clamp(y, -reach, reach);
      const isClosing = scale.get() === 1 && y > 0;
      translateY.set(isClosing ? y : within + (y - within) * RESISTANCE);
      if (isClosing) overlayOpacity.set(clamp(1 - y / (screenHeight / 2), 0, 1));
    }
    // The gesture's own translation begins at its recognition, which on a busy page is most of a swipe later.
    function wayOf({ absoluteX, absoluteY }: Finger) {
      'worklet';
      return { x: absoluteX - landing.get().x, y: absoluteY - landing.get().y };
    }
    function follow(finger: Finger) {
      'worklet';
      const { x, y } = wayOf(finger);
      if (isSwiping.get() === IsSwiping.UNDETERMINED && Math.hypot(x, y) > SLOP / 2)
        isSwiping.set(Math.abs(x) > Math.abs(y) ? IsSwiping.TRUE : IsSwiping.FALSE);
      const isFree = scale.get() > 1;
      if (isFree || isSwiping.get() === IsSwiping.TRUE) dragSideways(start.get().x + x);
      if (isFree || isSwiping.get() === IsSwiping.FALSE) dragUpOrDown(start.get().y + y);
    }
    function coast(offset: SharedValue<number>, reach: number, velocity: number) {
      'worklet';
      const within = clamp(offset.get(), -reach, reach);
      if (within !== offset.get()) offset.set(withTiming(within, SETTLING));
      else if (reach > 0) offset.set(withDecay({ clamp: [-reach, reach], velocity }));
    }
    /** A swipe turns one page, also when it has caught the strip on its way to the last one. */
    function pagesFor(velocityX: number) {
      'worklet';
      const way = pulled.get() - caught.get();
      const side = Math.sign(way);
      const ms = Date.now() - landing.get().at;
      const speed = side * (ms < BRIEF_MS ? (way / ms) * 1000 : velocityX);
      const isSwipe = speed > SWIPE.speed && side * way > SWIPE.distance;
      if (isSwipe || side * way > Math.min(screenWidth / 3, 160)) return -side;
      return Math.abs(pulled.get()) > screenWidth / 2 ? -Math.sign(pulled.get()) : 0;
    }
    function leave() {
      'worklet';
      translateY.set(
        withTiming(screenHeight, LEAVING, (finished) => {
          'worklet';
          if (finished) scheduleOnRN(setOverlay, 'none');
        }),
      );
    }

    return Gesture.Pan()
      .maxPointers(1)
      .minDistance(SLOP)
      .onBegin(({ absoluteX, absoluteY }) => {
        'worklet';
        landing.set({ at: Date.now(), x: absoluteX, y: absoluteY });
      })
      .onStart((event) => {
        'worklet';
        scheduleOnRN(cancelPress);
        caught.set(grab());
        pulled.set(caught.get());
        cancelAnimation(translateX);
        cancelAnimation(translateY);
        const { x, y } = wayOf(event);
        isSwiping.set(Math.abs(pulled.get()) > SLOP ? IsSwiping.TRUE : IsSwiping.UNDETERMINED);
        start.set({
          x: translateX.get() + pulled.get() - clamp(x, -SLOP, SLOP),
          y: translateY.get() - clamp(y, -SLOP, SLOP),
        });
        follow(event);
      })
      .onUpdate(follow)
      .onEnd((event, wasLifted) => {
        'worklet';
        release(wasLifted ? pagesFor(event.velocityX) : 0);
        const landsAt = translateY.get() + event.velocityY * MOMENTUM_S;
        const isPulledDown = scale.get() === 1 && translateY.get() > 0;
        if (wasLifted && isPulledDown && landsAt > screenHeight / 4) return leave();

        overlayOpacity.set(withTiming(1, SETTLING));
        if (hasPinched.get() === HasPinched.TRUE) return;
        const reach = reachAt(options, scale.get());
        coast(translateX, reach.x, pulled.get() === 0 ? event.velocityX : 0);
        coast(translateY, reach.y, event.velocityY);
      });
  }, [caught, grab, hasPinched, isSwiping, landing, options, pull, pulled, release, setOverlay, start]);
}

/** Paging, zooming, closing, and hiding the bars. `options` must keep its identity from draw to draw. */
export function useImageGalleryGestures(options: ImageGalleryGesturesOptions) {
  const paging = usePaging(options);
  const hasPinched = useSharedValue<number>(HasPinched.FALSE);
  return {
    ...useTaps(options),
    pan: usePan(options, hasPinched, paging),
    pinch: usePinch(options, hasPinched, paging),
  };
}
