/*
 * Draws a play icon centred on a round background, with both colours from the theme and the icon
 * from the components context.
 */
import { View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { useTheme } from '../../theme/ThemeContext';
import { round, square } from '../shapes';

/**
 * Pairs each icon with its circle, as their ratio differs: 16 in 40, but 10 in 20.
 */
const SIZES = { lg: { icon: 20, side: 48 }, md: { icon: 16, side: 40 }, sm: { icon: 10, side: 20 } };

export function VideoPlayIndicator({ size = 'md' }: { size?: keyof typeof SIZES }) {
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return (
    <View style={[round, square(SIZES[size].side), { backgroundColor: semantics.controlPlayButtonBg }]}>
      <icons.Play fill={semantics.controlPlayButtonIcon} size={SIZES[size].icon} />
    </View>
  );
}
