/*
 * Draws a circle of 24 points that is filled and holds a checkmark when selected, and is a bare
 * outline otherwise.
 */
import { View } from 'react-native';
import { useComponentsContext } from '../../root/components/ComponentsContext';
import { createStyles } from '../../theme/createStyles';
import { useTheme } from '../../theme/ThemeContext';
import { round, square } from '../shapes';

export function SelectionCircle({ selected }: { selected: boolean }) {
  const styles = useStyles();
  const { semantics } = useTheme().theme;
  const { icons } = useComponentsContext();
  return (
    <View style={[styles.circle, selected ? styles.selected : styles.unselected]}>
      {selected && <icons.Checkmark pathFill={semantics.textOnAccent} size={14} />}
    </View>
  );
}

SelectionCircle.displayName = 'SelectionCircle{selectionCircle}';

/**
 * The theme's overrides come last in each state and so win over the colours here. The base border
 * is 1 in both states, so selecting does not change the size.
 */
const useStyles = createStyles(({ selectionCircle, semantics }) => ({
  circle: { ...round, ...square(24), borderWidth: 1 },
  selected: {
    backgroundColor: semantics.accentPrimary,
    borderColor: semantics.accentPrimary,
    ...selectionCircle.circleSelected,
  },
  unselected: { borderColor: semantics.borderCoreDefault, ...selectionCircle.circle },
}));
