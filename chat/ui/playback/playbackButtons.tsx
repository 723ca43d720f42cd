import { Pressable, type PressableProps, type StyleProp, Text, type ViewStyle } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { round, square } from '../shapes';
import { strongFinePrint } from '../textStyles';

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
      hitSlop={8}
      onPress={onPress}
      role="button"
      style={({ pressed }) => [styles.outline, styles.pill, pressed && styles.pressed, containerStyle]}
    >
      <Text style={styles.rate}>{`x${currentPlaybackRate.toFixed(1)}`}</Text>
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
