import { useEffect, useMemo } from 'react';
import {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedReaction,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { clamp } from '../../../../common';
import { useStableCallback } from '../../../root/useStableCallback';
import { stripOffset, type Zoom } from '../geometry';
import { useImageGalleryContext, useImageGalleryState } from '../ImageGalleryContext';
import type { ImageGalleryState } from '../ImageGalleryStateStore';

export const SETTLING = { duration: 250, easing: Easing.out(Easing.cubic) };
/** How much of a finger's way counts where there is nothing more to show. */
export const RESISTANCE = 0.3;

const selectCount = ({ assets }: ImageGalleryState) => assets.length;

interface PagingOptions extends Zoom {
  screenWidth: number;
  translationX: SharedValue<number>;
}

/** Moves the strip of slides, and keeps it and the store's index in step. Its functions are worklets. */
export function usePaging({
  offsetScale,
  scale,
  screenWidth,
  translateX,
  translateY,
  translationX,
}: PagingOptions) {
  const { imageGalleryStateStore: store } = useImageGalleryContext();
  const { currentIndexShared } = store;
  const lastIndex = useImageGalleryState(selectCount) - 1;
  /** The slide that the strip stands at or glides to. The store hears of it on arrival. */
  const page = useSharedValue(store.currentIndex);
  const isMoving = useSharedValue(false);
  const select = useStableCallback((index: number) => {
    store.currentIndex = index;
  });

  const paging = useMemo(() => {
    function resetZoom() {
      'worklet';
      scale.set(1);
      offsetScale.set(1);
      translateX.set(0);
      translateY.set(0);
    }
    function commit() {
      'worklet';
      if (page.get() === currentIndexShared.get()) return;
      resetZoom();
      scheduleOnRN(select, page.get());
    }
    function jumpTo(index: number) {
      'worklet';
      isMoving.set(false);
      page.set(index);
      translationX.set(stripOffset(index, screenWidth));
      resetZoom();
    }
    /** Stops a glide under the finger, and gives how far the strip is from its page. */
    function grab() {
      'worklet';
      cancelAnimation(translationX);
      isMoving.set(true);
      commit();
      return translationX.get() - stripOffset(page.get(), screenWidth);
    }
    function pull(distance: number) {
      'worklet';
      const isAtEnd = page.get() === (distance > 0 ? 0 : lastIndex);
      translationX.set(stripOffset(page.get(), screenWidth) + distance * (isAtEnd ? RESISTANCE : 1));
    }
    /** Glides to the next slide, to the one before, or with 0 back. */
    function release(step: number) {
      'worklet';
      page.set(clamp(page.get() + step, 0, Math.max(0, lastIndex)));
      translationX.set(
        withTiming(stripOffset(page.get(), screenWidth), SETTLING, (finished) => {
          'worklet';
          if (!finished) return;
          isMoving.set(false);
          commit();
        }),
      );
    }
    return { commit, grab, jumpTo, pull, release };
  }, [
    currentIndexShared,
    isMoving,
    lastIndex,
    offsetScale,
    page,
    scale,
    screenWidth,
    select,
    translateX,
    translateY,
    translationX,
  ]);

  const { jumpTo } = paging;
  useAnimatedReaction(
    () => currentIndexShared.get(),
    (index) => {
      // During a quick run of swipes the store is a page behind.
      if (index !== page.get() && !isMoving.get()) jumpTo(index);
    },
  );
  // The window was turned, or slides have gone.
  useEffect(() => scheduleOnUI(jumpTo, store.currentIndex), [jumpTo, store]);

  return paging;
}
