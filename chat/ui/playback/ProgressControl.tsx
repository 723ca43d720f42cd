/*
 * Draws a track filled up to the playback's progress and, if the caller takes `onEndDrag`, a thumb
 * to drag. The shared value `shown` links the parts: an effect writes the caller's progress into
 * it, the drag writes the finger's position, and the animated styles read it, so the thumb follows
 * without a React render. The drag's callbacks run as worklets and reach the caller through
 * `scheduleOnRN`. The layout has to deliver the track's width before a position can become a
 * progress.
 */
import { useEffect, useMemo, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { cancelPress, isRightToLeft } from '../../../platform';
import { useA11yLabel } from '../../root/accessibility/useA11yLabel';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { shadowOf } from '../../theme/shadowOf';
import { primitives } from '../../theme/tokens/primitives';
import { ownColors } from '../ownColors';
import { clampProgress, ScrubArea, scrubGesture } from './ScrubArea';

export const PROGRESS_THUMB_WIDTH = 12;
export const PROGRESS_THUMB_HEIGHT = 12;
const TRACK_HEIGHT = 3;
const EXPANDED = { x: 0, y: 12 };
const TRACK_ONLY = { x: 0, y: 0 };

export interface ProgressControlProps {
  /** Lets a finger come down 12 points above and below the track. */
  expandedTouchArea?: boolean;
  isPlaying: boolean;
  /** Gets the progress under the finger. Without it the control has no thumb and cannot be dragged. */
  onEndDrag?: (progress: number) => void;
  /**
   * Gets the progress shown as the drag begins, before the finger's position replaces it.
   */
  onStartDrag?: (progress: number) => void;
  /** From 0 to 1. */
  progress: number;
  /** Of the drag gesture. */
  testID?: string;
}

/** A thin track of playback. Its thumb follows the finger, and the caller seeks when the drag has ended. */
export function ProgressControl(props: ProgressControlProps) {
  const { expandedTouchArea, isPlaying, progress, testID } = props;
  const styles = useStyles();
  const label = useA11yLabel('progressControl.accessibilityLabel');
  const [widthInNumbers, setWidthInNumbers] = useState(0);
  const shown = useSharedValue(progress);
  const isMirrored = isRightToLeft();
  const thumbDirectionMultiplier = isMirrored ? -1 : 1;
  // `onEndDrag` alone decides this: with only `onStartDrag` the control remains a plain progress
  // bar.
  const isDraggable = Boolean(props.onEndDrag);
  // Runs when `progress` changes and not on every render, so other renders do not throw back a
  // dragged thumb. After the drag the thumb stays where it was let go until the caller brings a
  // new progress.
  useEffect(() => shown.set(progress), [progress, shown]);

  // Stable, like `endDrag`, so that new functions from the caller do not rebuild the gesture.
  const startDrag = useStableCallback((from: number) => {
    cancelPress();
    props.onStartDrag?.(from);
  });
  const endDrag = useStableCallback((at: number) => props.onEndDrag?.(at));
  const gesture = useMemo(() => {
    const pan = scrubGesture()
      .enabled(isDraggable)
      .onStart(() => {
        'worklet';
        scheduleOnRN(startDrag, shown.get());
      })
      .onUpdate(({ x }) => {
        'worklet';
        // On a track 200 wide, x = 50 gives 0.25; mirrored, where playback starts at the right, it
        // gives 0.75. The clamp is there because a finger can run past either end.
        shown.set(clampProgress(isMirrored ? 1 - x / widthInNumbers : x / widthInNumbers));
      })
      .onEnd(() => {
        'worklet';
        // Takes the shared value instead of the event's x, so the caller gets exactly what is
        // shown, already mirrored and clamped.
        scheduleOnRN(endDrag, shown.get());
      });
    return testID ? pan.withTestId(testID) : pan;
  }, [endDrag, isDraggable, isMirrored, shown, startDrag, testID, widthInNumbers]);

  const filled = useAnimatedStyle(() => ({ width: shown.get() * widthInNumbers }));
  // At progress 1 on a track of 200 the thumb moves 194, which puts the middle of its 12 points on
  // the track's end. `translateX` does not turn with the layout as `start` does, hence the factor
  // of -1 from right to left.
  const shift = useAnimatedStyle(() => ({
    transform: [
      { translateX: shown.get() * (widthInNumbers - PROGRESS_THUMB_WIDTH / 2) * thumbDirectionMultiplier },
    ],
  }));

  // A screen reader gets the caller's progress in whole percent, 0.426 as 43, and not the position
  // during a drag.
  return (
    <ScrubArea gesture={gesture} reach={expandedTouchArea ? EXPANDED : TRACK_ONLY}>
      <View
        aria-label={label}
        aria-valuemax={100}
        aria-valuemin={0}
        aria-valuenow={Math.round(progress * 100)}
        accessibilityRole={isDraggable ? 'adjustable' : 'progressbar'}
        onLayout={({ nativeEvent }) => setWidthInNumbers(nativeEvent.layout.width)}
        style={styles.track}
      >
        <Animated.View style={[styles.filled, filled]} />
        <Animated.View style={[styles.thumbHolder, shift]}>
          {isDraggable && <ProgressControlThumb isPlaying={isPlaying} />}
        </Animated.View>
      </View>
    </ScrubArea>
  );
}

ProgressControl.displayName = 'ProgressControl';

export interface ProgressControlThumbProps {
  isPlaying?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** Whoever holds it means to wind: with the press, it keeps the long press from the message around it. */
const takePress = () => true;

export function ProgressControlThumb({ isPlaying, style }: ProgressControlThumbProps) {
  const styles = useStyles();
  return (
    <View
      hitSlop={20}
      onStartShouldSetResponder={takePress}
      style={[styles.thumb, isPlaying && styles.playingThumb, style]}
    >
      <View style={styles.reach} />
    </View>
  );
}

/**
 * The theme's parts are spread last and win. `thumbHolder` is taken out of the row so that the
 * thumb lies over the track and does not stand after the filled part.
 */
const useStyles = createStyles(({ progressControl, semantics }) => ({
  track: {
    ...ownColors,
    alignItems: 'center',
    backgroundColor: semantics.chatWaveformBar,
    borderRadius: primitives.radiusMax,
    flexDirection: 'row',
    height: TRACK_HEIGHT,
    ...progressControl.container,
  },
  filled: {
    backgroundColor: semantics.chatWaveformBarPlaying,
    borderRadius: primitives.radiusMax,
    height: TRACK_HEIGHT,
    ...progressControl.filledStyles,
  },
  thumbHolder: { position: 'absolute', start: 0, ...progressControl.thumb },
  thumb: {
    ...shadowOf(primitives.lightElevation4),
    backgroundColor: semantics.accentNeutral,
    borderColor: semantics.borderCoreOnAccent,
    borderRadius: primitives.radiusMax,
    borderWidth: 2,
    height: PROGRESS_THUMB_HEIGHT,
    width: PROGRESS_THUMB_WIDTH,
  },
  // A browser knows no hit slop.
  reach: { inset: -12, position: 'absolute' },
  playingThumb: { backgroundColor: semantics.accentPrimary },
}));
