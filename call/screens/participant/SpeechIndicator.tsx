/*
 * Animates three bars by scaling each one vertically on a shared value, with its own duration and
 * turning point so that they move out of step. An effect starts or ends the movement whenever
 * isSpeaking changes.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { createStyles } from '../../providers/theme/createStyles';
import { square } from '../shared/layout';

const [LOW, MIDDLE, HIGH] = [0.3, 0.6, 1.1];

export interface SpeechIndicatorProps {
  isSpeaking: boolean;
}

/** Three bars that move while somebody speaks. */
export function SpeechIndicator({ isSpeaking }: SpeechIndicatorProps) {
  const styles = useStyles();
  return (
    <View style={styles.container}>
      <Bar duration={300} isSpeaking={isSpeaking} turnsAt={LOW} />
      <Bar duration={600} isSpeaking={isSpeaking} turnsAt={HIGH} />
      <Bar duration={900} isSpeaking={isSpeaking} turnsAt={LOW} />
    </View>
  );
}

function Bar({
  duration,
  isSpeaking,
  turnsAt,
}: SpeechIndicatorProps & { duration: number; turnsAt: number }) {
  const styles = useStyles();
  const scale = useSharedValue(MIDDLE);

  useEffect(() => {
    // Repeats without end and reverses each time, so it swings between MIDDLE and wherever the
    // sequence left the bar.
    const toAndFro = withRepeat(withTiming(MIDDLE, { duration }), -1, true);
    // The second bar first goes to 1.1 in 600 ms, then swings between 1.1 and 0.6. Assigning LOW
    // ends a running animation.
    scale.value = isSpeaking ? withSequence(withTiming(turnsAt, { duration }), toAndFro) : LOW;
  }, [duration, isSpeaking, scale, turnsAt]);

  // A silent bar is 30% high at scale 1, which equals full height at LOW, so speech starts from
  // the same height.
  const scaled = useAnimatedStyle(() => ({ transform: [{ scaleY: isSpeaking ? scale.value : 1 }] }));
  return <Animated.View style={[styles.bar, !isSpeaking && styles.silent, scaled]} />;
}

const useStyles = createStyles(({ colors, variants }) => ({
  container: {
    ...square(variants.roundButtonSizes.sm),
    alignItems: 'center',
    backgroundColor: colors.sheetOverlay,
    borderRadius: 5,
    flexDirection: 'row',
    gap: 1,
    justifyContent: 'space-between',
    padding: 5,
  },
  bar: { backgroundColor: colors.iconSecondary, borderRadius: 2, height: '100%', width: 3 },
  silent: { height: '30%' },
}));
