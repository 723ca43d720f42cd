import { memo, useEffect, useMemo, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { cancelPress, isRightToLeft } from '../../../platform';
import { resampleWaveformData } from '../../root/audio/resampleWaveformData';
import { useStableCallback } from '../../root/useStableCallback';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../box/Box';
import { ownColors } from '../ownColors';
import { ProgressControlThumb } from './ProgressControl';
import { clampProgress, ScrubArea, scrubGesture } from './ScrubArea';

const BAR_WIDTH = 2;
const BAR_STEP = 4;
const FULL_HEIGHT = 20;
const LEAST_HEIGHT = 2;
/** Until the first layout tells how many fit. */
const FIRST_BARS = 20;
const REACH = { x: 12, y: 12 };

export const barHeightOf = (amplitude: number) => Math.max(LEAST_HEIGHT, amplitude * FULL_HEIGHT);

export interface WaveformBarsProps {
  color: string;
  /** In points. */
  heights: number[];
  waveformStyle?: StyleProp<ViewStyle>;
}

export const WaveformBars = memo(function WaveformBars({ color, heights, waveformStyle }: WaveformBarsProps) {
  const styles = useStyles();
  return (
    <Box style={styles.bars}>
      {heights.map((height, position) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a bar is nothing but its place
        <Box key={position} style={[styles.bar, { backgroundColor: color, height }, waveformStyle]} />
      ))}
    </Box>
  );
});

WaveformBars.displayName = 'WaveformBars';

export interface WaveProgressBarProps {
  /** The number of bars; by default as many as fit. */
  amplitudesCount?: number;
  isPlaying?: boolean;
  onEndDrag?: (progress: number) => void;
  onProgressDrag?: (progress: number) => void;
  onStartDrag?: (progress: number) => void;
  /** From 0 to 1. */
  progress: number;
  /** Amplitudes from 0 to 1, in any number. */
  waveformData: number[];
}

/** The drag is relative: a finger moves the progress by its travel, wherever it came down. */
function useWaveDrag(props: WaveProgressBarProps, fullWidth: number, thumbDirectionMultiplier: number) {
  const { isPlaying, progress } = props;
  const visualProgress = useSharedValue(progress);
  const dragStartProgress = useSharedValue<number | null>(null);
  const [isHeld, setIsHeld] = useState(false);
  useEffect(() => {
    if (dragStartProgress.get() === null) visualProgress.set(progress);
  }, [dragStartProgress, progress, visualProgress]);

  const start = useStableCallback((from: number) => {
    cancelPress();
    setIsHeld(Boolean(props.onStartDrag));
    props.onStartDrag?.(from);
  });
  const move = useStableCallback((to: number) => props.onProgressDrag?.(to));
  const end = useStableCallback((at: number) => {
    props.onEndDrag?.(at);
    setIsHeld(false);
  });
  const reportsMoves = Boolean(props.onProgressDrag);

  const gesture = useMemo(
    () =>
      scrubGesture()
        .onStart(() => {
          'worklet';
          const from = clampProgress(visualProgress.get());
          dragStartProgress.set(from);
          scheduleOnRN(start, from);
        })
        .onUpdate(({ translationX }) => {
          'worklet';
          if (fullWidth <= 0) return;
          visualProgress.set(
            clampProgress(
              (dragStartProgress.get() ?? 0) + (translationX * thumbDirectionMultiplier) / fullWidth,
            ),
          );
          if (reportsMoves) scheduleOnRN(move, visualProgress.get());
        })
        .onEnd(() => {
          'worklet';
          dragStartProgress.set(null);
          scheduleOnRN(end, visualProgress.get());
        }),
    [thumbDirectionMultiplier, dragStartProgress, end, fullWidth, move, reportsMoves, visualProgress, start],
  );
  return { gesture, showsProgress: progress > 0 || isPlaying || isHeld, visualProgress };
}

/** A recording's waveform with its played part coloured. Playing moves a mask and the thumb, and draws no bar anew. */
export const WaveProgressBar = memo(function WaveProgressBar(props: WaveProgressBarProps) {
  const styles = useStyles();
  const { semantics, waveProgressBar: slots } = useTheme().theme;
  const [fittingCount, setFittingCount] = useState(FIRST_BARS);
  const { amplitudesCount = fittingCount, isPlaying, waveformData } = props;
  const heights = useMemo(
    () => resampleWaveformData(waveformData, amplitudesCount).map(barHeightOf),
    [amplitudesCount, waveformData],
  );
  const fullWidth = (amplitudesCount - 1) * BAR_STEP;
  const maxProgressWidth = fullWidth + BAR_WIDTH;
  const maxThumbTranslateX = Math.max(fullWidth - BAR_STEP, 0);
  const thumbDirectionMultiplier = isRightToLeft() ? -1 : 1;
  const { gesture, showsProgress, visualProgress } = useWaveDrag(props, fullWidth, thumbDirectionMultiplier);

  const played = useAnimatedStyle(() => ({ width: clampProgress(visualProgress.get()) * maxProgressWidth }));
  const shift = useAnimatedStyle(() => {
    const travel = Math.min(clampProgress(visualProgress.get()) * fullWidth, maxThumbTranslateX);
    return { transform: [{ translateX: showsProgress ? travel * thumbDirectionMultiplier : 0 }] };
  });

  return (
    <ScrubArea gesture={gesture} reach={REACH}>
      <View
        onLayout={({ nativeEvent: { layout } }) =>
          setFittingCount(Math.max(1, Math.floor(layout.width / BAR_STEP)))
        }
        style={styles.row}
        testID="wave-progress-bar"
      >
        <WaveformBars color={semantics.chatWaveformBar} heights={heights} waveformStyle={slots.waveform} />
        {showsProgress && (
          <Animated.View style={[styles.played, played]}>
            <WaveformBars
              color={semantics.chatWaveformBarPlaying}
              heights={heights}
              waveformStyle={slots.waveform}
            />
          </Animated.View>
        )}
        {(props.onEndDrag || props.onProgressDrag) && (
          <Animated.View style={[styles.thumb, shift]}>
            <ProgressControlThumb isPlaying={isPlaying} />
          </Animated.View>
        )}
      </View>
    </ScrubArea>
  );
});

WaveProgressBar.displayName = 'WaveProgressBar';

const useStyles = createStyles(({ waveProgressBar }) => ({
  row: { alignItems: 'center', flexDirection: 'row', height: FULL_HEIGHT, ...waveProgressBar.container },
  bars: {
    ...ownColors,
    alignItems: 'center',
    flexDirection: 'row',
    gap: BAR_STEP - BAR_WIDTH,
    height: FULL_HEIGHT,
  },
  bar: { borderRadius: primitives.radiusXxs, width: BAR_WIDTH },
  played: { overflow: 'hidden', pointerEvents: 'none', position: 'absolute', start: 0 },
  thumb: { position: 'absolute', start: 0, ...waveProgressBar.thumb },
}));
