/*
 * Draws a horizontal bar whose filled part takes the given share of the track's width, in colours
 * chosen by the caller.
 */
import type { ColorValue } from 'react-native';
import { clamp } from '../../../common';
import { createStyles } from '../../theme/createStyles';
import { primitives } from '../../theme/tokens/primitives';
import { Box } from '../../ui/box/Box';

interface ProgressBarProps {
  emptyColor: ColorValue;
  filledColor: ColorValue;
  /** From 0 to 1. */
  progress: number;
}

export function ProgressBar({ emptyColor, filledColor, progress }: ProgressBarProps) {
  const styles = useStyles();
  // Clamped, so a share out of range neither overflows the track nor turns negative: 0.25 gives
  // "25%", 1.2 gives "100%". `as const` keeps the type a percentage, which a plain string is not.
  const width = `${100 * clamp(progress, 0, 1)}%` as const;
  return (
    <Box style={[styles.track, { backgroundColor: emptyColor }]}>
      <Box style={[styles.filled, { backgroundColor: filledColor, width }]} testID="poll-progress" />
    </Box>
  );
}

const bar = { borderRadius: primitives.radiusMax, height: 8 };

const useStyles = createStyles(({ poll: { message } }) => ({
  track: { ...bar, flexDirection: 'row', ...message.option.progressBar },
  filled: bar,
}));
