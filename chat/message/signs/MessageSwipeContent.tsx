/*
 * Draws the round badge of the swipe gesture: a themed circle of 32 around an icon of 20, which
 * comes from the components context and not from a direct import.
 */
import { View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { round, square } from '../../ui/shapes';

/** The reply arrow that shows beside a message while it is swiped. */
export function MessageSwipeContent() {
  const styles = useStyles();
  const { icons } = useComponentsContext();
  const { semantics } = useTheme().theme;
  return (
    <View style={styles.circle}>
      <icons.ArrowShareLeft size={20} stroke={semantics.buttonSecondaryTextOnAccent} />
    </View>
  );
}

/**
 * The theme's own container style is spread last, so it wins over the shape, size and background
 * set here.
 */
const useStyles = createStyles(({ messageItemView: { swipeLeftContent }, semantics }) => ({
  circle: {
    ...round,
    ...square(32),
    backgroundColor: semantics.buttonSecondaryBg,
    ...swipeLeftContent.container,
  },
}));
