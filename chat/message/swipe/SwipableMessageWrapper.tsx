/*
 * Lets a row be pushed aside by a growing holder, and runs an action with a haptic tick when it is
 * let go far enough. `SwipeArea` recognises the drag and passes a shared distance through
 * `onMotion`. That value is kept as state, so React renders when a swipe begins and when it has
 * come to rest, while the animated style follows the distance in between.
 */
import { type PropsWithChildren, useState } from 'react';
import type { Insets } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useMessageOverlayRuntimeContext } from '../../root/contexts/MessageOverlayContexts';
import { NativeHandlers } from '../../root/native/NativeHandlers';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { SwipeArea } from './SwipeArea';
import { SWIPABLE_THRESHOLD } from './swipeMotion';

export interface SwipableMessageWrapperProps extends PropsWithChildren {
  /** How far beyond the row a finger may come down; by default across the screen. */
  messageSwipeToReplyHitSlop?: Insets;
  /**
   * Runs on a release at `SWIPABLE_THRESHOLD` or beyond, before the haptic tick.
   */
  onSwipe: () => void;
}

/** Grows with the swipe, and so pushes the message along. */
function IconHolder({ translateX }: { translateX: SharedValue<number> }) {
  const { MessageSwipeContent } = useComponentsContext();
  const styles = useStyles();
  // At a distance of 10 the icon has an opacity of 0.4; from 25 on it is opaque, while the width
  // keeps growing.
  const growth = useAnimatedStyle(() => ({
    opacity: Math.min(1, translateX.get() / SWIPABLE_THRESHOLD),
    width: translateX.get(),
  }));
  return (
    <Animated.View style={[styles.holder, growth]} testID="message-swipe-holder">
      {MessageSwipeContent && <MessageSwipeContent />}
    </Animated.View>
  );
}

/** Lets a message be drawn towards the end edge, which runs `onSwipe` when it is let go. */
export function SwipableMessageWrapper(props: SwipableMessageWrapperProps) {
  const { overlayActive } = useMessageOverlayRuntimeContext();
  const styles = useStyles();
  // Undefined at rest, so a row that nobody swipes mounts no holder.
  const [translateX, setTranslateX] = useState<SharedValue<number>>();
  // `SwipeArea` builds its motion around this callback, so its identity has to last across
  // renders.
  const onSwipe = useStableCallback(() => {
    props.onSwipe();
    NativeHandlers.triggerHaptic?.('impactMedium');
  });

  return (
    <SwipeArea
      enabled={!overlayActive}
      hitSlop={props.messageSwipeToReplyHitSlop}
      onMotion={setTranslateX}
      onSwipe={onSwipe}
      style={styles.row}
    >
      {translateX && <IconHolder translateX={translateX} />}
      {props.children}
    </SwipeArea>
  );
}

/**
 * The row direction turns the holder's width into a shift of the message towards the end edge.
 */
const useStyles = createStyles(({ messageItemView }) => ({
  holder: { ...messageItemView.swipeContentContainer },
  row: { alignItems: 'center', flexDirection: 'row', zIndex: 1, ...messageItemView.contentWrapper },
}));
