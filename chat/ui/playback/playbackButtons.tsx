import { Pressable, type PressableProps, type StyleProp, Text, type ViewStyle } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { Reach } from '../Reach';
import { round, square } from '../shapes';
import { framedText, strongFinePrint } from '../textStyles';

export interface PlayPauseButtonProps extends Omit<PressableProps, 'children' | 'style'> {
  containerStyle?: StyleProp<ViewStyle>;
  isPlaying: boolean;
}

export function PlayPauseButton({ containerStyle, isPlaying, ...pressable }: PlayPauseButtonProps) {
  const styles = useStyles();
  const { textSecondary } = useTheme().theme.semantics;
  const { Pause, Play } = useComponentsContext().icons;
  const Icon = isPlaying ? Pause : Play;
  return (
    <Pressable
      role="button"
      style={({ pressed }) => [styles.outline, styles.circle, pressed && styles.pressed, containerStyle]}
      {...pressable}
    >
      <Icon fill={textSecondary} height={20} strokeWidth={1.5} width={20} />
    </Pressable>
  );
}

/** With the pill, 48 points each way. */
const REACH = { x: 4, y: 12 };

export interface SpeedSettingsButtonProps {
  containerStyle?: StyleProp<ViewStyle>;
  currentPlaybackRate: number;
  onPress: () => void;
}

export function SpeedSettingsButton({
  containerStyle,
  currentPlaybackRate,
  onPress,
}: SpeedSettingsButtonProps) {
  const styles = useStyles();
  return (
    <Pressable
      hitSlop={{ bottom: REACH.y, left: REACH.x, right: REACH.x, top: REACH.y }}
      onPress={onPress}
      role="button"
      style={({ pressed }) => [styles.outline, styles.pill, pressed && styles.pressed, containerStyle]}
    >
      <Reach {...REACH} />
      <Text {...framedText} style={styles.rate}>{`x${currentPlaybackRate.toFixed(1)}`}</Text>
    </Pressable>
  );
}

const useStyles = createStyles(({ semantics }) => ({
  outline: { ...round, borderColor: semantics.controlPlaybackToggleBorder, borderWidth: 1 },
  pressed: { backgroundColor: semantics.backgroundUtilityPressed },
  circle: square(40),
  pill: { height: 24, width: 40 },
  rate: { ...strongFinePrint, color: semantics.controlPlaybackToggleText },
}));
